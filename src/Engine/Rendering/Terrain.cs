using System.Numerics;

namespace Engine;

/// <summary>A trodden way over the land, through points (x z) in the terrain's space.</summary>
[Authored]
public sealed class TerrainPath
{
    public Vector2[] points = [];
    public float width = 3;

    /// <summary>Trodden earth unless said otherwise.</summary>
    public Color? color;

    /// <summary>A clearing rather than a way: it looks like the land around it, and low plants may grow on it.</summary>
    public bool overgrown;

    private static readonly Color earth = Color.Parse("#b3935f");

    internal Color? Shown => color ?? (overgrown ? null : earth);

    private Vector2 least, most;

    internal void Measure() => (least, most) = (points.Aggregate(Vector2.Min), points.Aggregate(Vector2.Max));

    /// <summary>Whether a place is surely further from the middle of the way: most places are far from most ways.</summary>
    internal bool IsBeyond(Vector2 at, float distance) =>
        at.X < least.X - distance || at.X > most.X + distance || at.Y < least.Y - distance || at.Y > most.Y + distance;

    internal float DistanceTo(Vector2 at)
    {
        float nearest = float.MaxValue;
        for (int i = 0; i + 1 < points.Length; i++)
        {
            Vector2 a = points[i], way = points[i + 1] - a;
            float along = Math.Clamp(Vector2.Dot(at - a, way) / MathF.Max(way.LengthSquared(), 0.0001f), 0, 1);
            nearest = MathF.Min(nearest, Vector2.Distance(at, a + way * along));
        }
        return nearest;
    }
}

/// <summary>A hill, a plateau with steep sides, or a hollow (with a negative height).</summary>
[Authored]
public sealed class TerrainMound
{
    /// <summary>x z in the terrain's space.</summary>
    public Vector2 at;
    public float radius = 8;
    public float height = 2;

    /// <summary>Share of the radius that is level on top: near 1 the sides are cliffs.</summary>
    public float level = 0.2f;

    /// <summary>Colour of its top; none keeps that of the land.</summary>
    public Color? color;

    internal float HeightAt(Vector2 place)
    {
        float squared = Vector2.DistanceSquared(place, at);
        if (squared >= radius * radius)
            return 0;
        float part = MathF.Sqrt(squared) / radius;
        float down = part <= level ? 0 : (part - level) / (1 - level);
        return height * (1 - down * down * (3 - 2 * down));
    }
}

/// <summary>
/// A piece of land: flat-shaded ground with soft hills, paths and mounds, on layer Ground with a collider. Everything is found from the settings and the seed.
/// <code>
/// &lt;Terrain size="120 120" hills="1"&gt;
///   &lt;Paths&gt;&lt;Path width="3" points="0 -60, 4 -20, 0 0, -10 40"/&gt;&lt;/Paths&gt;
///   &lt;Mounds&gt;&lt;Mound at="25 18" radius="10" height="4" level="0.7"/&gt;&lt;/Mounds&gt;
/// &lt;/Terrain&gt;
/// </code>
/// </summary>
public sealed class Terrain : Component
{
    /// <summary>Width of the pieces that are drawn or left out as a whole.</summary>
    private const float PieceSize = 18;

    private static readonly List<Terrain> active = [];
    private bool isMade;

    /// <summary>Width and length in units.</summary>
    public Vector2 Size { get; set; } = new(60, 60);

    /// <summary>x z of the land's middle in the terrain's space: lets paths and mounds of a lopsided land keep the places that they have in the world.</summary>
    public Vector2 Middle { get; set; }

    /// <summary>Width of a face.</summary>
    public float Face { get; set; } = 1.5f;

    /// <summary>Height of the soft hills; paths run level through them.</summary>
    public float Hills { get; set; } = 0.8f;

    public int Seed { get; set; } = 1;

    public Color Color { get; set; } = Color.Parse("#6c9c49");

    /// <summary>Patches of another shade.</summary>
    public Color PatchColor { get; set; } = Color.Parse("#86a955");

    /// <summary>Of what is too steep for grass.</summary>
    public Color SteepColor { get; set; } = Color.Parse("#8a8079");

    public List<TerrainPath> Paths { get; set; } = [];

    public List<TerrainMound> Mounds { get; set; } = [];

    /// <summary>There is some terrain at all.</summary>
    internal static bool IsThere => active.Count > 0;

    /// <summary>The ground's height at a place of the world; the place's own where there is no terrain.</summary>
    public static float HeightAt(Vector3 world)
    {
        foreach (var terrain in active)
        {
            var local = terrain.Transform.InversePoint(world);
            if (MathF.Abs(local.X - terrain.Middle.X) <= terrain.Size.X / 2 && MathF.Abs(local.Z - terrain.Middle.Y) <= terrain.Size.Y / 2)
                return terrain.Transform.Point(new(local.X, terrain.LocalHeight(new(local.X, local.Z)), local.Z)).Y;
        }
        return world.Y;
    }

    /// <summary>Distance from a place of the world to the edge of the nearest path; negative on it.</summary>
    /// <param name="withOvergrown">Clearings count too.</param>
    public static float DistanceToPath(Vector3 world, bool withOvergrown = true)
    {
        float nearest = float.MaxValue;
        foreach (var terrain in active)
        {
            var local = terrain.Transform.InversePoint(world);
            foreach (var path in terrain.Paths)
                if ((withOvergrown || !path.overgrown) && !path.IsBeyond(new(local.X, local.Z), nearest + path.width / 2))
                    nearest = MathF.Min(nearest, path.DistanceTo(new(local.X, local.Z)) - path.width / 2);
        }
        return nearest;
    }

    protected override void Created()
    {
        active.Add(this);
        foreach (var path in Paths)
            path.Measure();
        if (isMade)
            return;
        isMade = true;
        int across = Math.Max(1, (int)MathF.Round(Size.X / PieceSize)), along = Math.Max(1, (int)MathF.Round(Size.Y / PieceSize));
        int faces = Math.Max(1, (int)MathF.Round(Size.X / across / Face)), facesAlong = Math.Max(1, (int)MathF.Round(Size.Y / along / Face));
        // Only numbers go into a mesh, so that all cores can make them.
        var pieces = new Mesh[across * along];
        Parallel.For(0, pieces.Length, i => pieces[i] = MakePiece(i / along * faces, i % along * facesAlong, faces, facesAlong, new(across * faces, along * facesAlong)));
        foreach (var piece in pieces)
            AddPiece(piece);
    }

    protected override void Destroyed() => active.Remove(this);

    internal static void Reset() => active.Clear();

    private Mesh MakePiece(int firstX, int firstZ, int faces, int facesAlong, Vector2 all)
    {
        var builder = new MeshBuilder { Variety = 0.06f };
        builder.Ground(faces, facesAlong, (x, z) => Corner(firstX + x, firstZ + z, all), ColorOf);
        var mesh = builder.Build(Name);
        // The collider asks for it at once.
        MeshShape.Of(mesh.Positions);
        return mesh;
    }

    private void AddPiece(Mesh mesh)
    {
        var piece = SceneObject.Create("Ground", Transform);
        piece.Layer = Layer.Ground;
        var renderer = piece.Add<MeshRenderer>();
        // Soft hills throw no shadow worth its price, cliffs do.
        (renderer.Mesh, renderer.IsStatic, renderer.CastsShadow) = (mesh, true, mesh.Bounds.Size.Y > 2.5f);
        piece.Add<MeshCollider>().Mesh = mesh;
    }

    /// <summary>Corners stand a little beside their places, except on the rim.</summary>
    private Vector3 Corner(int x, int z, Vector2 all)
    {
        var place = Middle + new Vector2(x / all.X - 0.5f, z / all.Y - 0.5f) * Size;
        if (x > 0 && z > 0 && x < all.X && z < all.Y)
            place += new Vector2(MathF.Sin(x * 7.1f + z * 3.3f), MathF.Cos(x * 2.7f + z * 9.1f)) * (Face * 0.25f);
        return new(place.X, LocalHeight(place), place.Y);
    }

    private float LocalHeight(Vector2 at)
    {
        float level = 1;
        foreach (var path in Paths)
            if (!path.IsBeyond(at, path.width / 2 + 6))
                level = MathF.Min(level, Maths.Clamp01((path.DistanceTo(at) - path.width / 2) / 6));
        float height = Hills == 0 ? 0 : Hills * level * (2 * Noise(at * 0.07f) - 1 + 0.35f * (2 * Noise(at * 0.21f + new Vector2(40)) - 1));
        foreach (var mound in Mounds)
            height += mound.HeightAt(at);
        return height;
    }

    private Color ColorOf(Vector3 middle, Vector3 normal)
    {
        var at = new Vector2(middle.X, middle.Z);
        if (normal.Y < 0.72f)
            return SteepColor;
        foreach (var path in Paths)
            if (path.Shown is { } shown && !path.IsBeyond(at, path.width) && path.DistanceTo(at) < path.width / 2 * (0.8f + 0.4f * Noise(at * 0.5f)))
                return shown;
        var color = Color.Lerp(Color, PatchColor, Maths.Clamp01((Noise(at * 0.12f + new Vector2(9)) - 0.45f) * 3));
        foreach (var mound in Mounds)
            if (mound.color is { } own && mound.HeightAt(at) / mound.height > 0.6f)
                color = own;
        return color;
    }

    /// <summary>0 to 1, soft, the same for the same seed.</summary>
    private float Noise(Vector2 at)
    {
        float x = MathF.Floor(at.X), y = MathF.Floor(at.Y), u = at.X - x, v = at.Y - y;
        (u, v) = (u * u * (3 - 2 * u), v * v * (3 - 2 * v));
        return float.Lerp(float.Lerp(Speck(x, y), Speck(x + 1, y), u), float.Lerp(Speck(x, y + 1), Speck(x + 1, y + 1), u), v);
    }

    private float Speck(float x, float y)
    {
        uint n = (uint)((int)x * 374761393 + (int)y * 668265263 + Seed * 1274126177);
        n = (n ^ n >> 13) * 1274126177;
        return (n ^ n >> 16) / (float)uint.MaxValue;
    }
}

/// <summary>Stands its object on the terrain when it is made, whatever height was written.</summary>
public sealed class Grounded : Component
{
    /// <summary>How deep it stands in the ground.</summary>
    public float Sink { get; set; }

    protected override void Created()
    {
        var at = Transform.Position;
        Transform.Position = at.WithY(Terrain.HeightAt(at) - Sink);
    }
}

/// <summary>Strews scenery over an area around its object: the same at every start, never on paths.</summary>
public sealed class Scatter : Component
{
    private const int MostTries = 12;

    /// <summary>Height in units below which a thing throws no shadow: grass, flowers.</summary>
    private const float SmallestShadow = 0.55f;

    /// <summary>Models below <c>content/models</c>; one named twice comes twice as often.</summary>
    public string[] Models { get; set; } = [];

    public int Count { get; set; } = 20;

    /// <summary>Width and length of the area.</summary>
    public Vector2 Area { get; set; } = new(50, 50);

    /// <summary>Radius around the object that stays free.</summary>
    public float Clearing { get; set; }

    public int Seed { get; set; } = 1;

    public Spread Scale { get; set; } = new(0.8f, 1.25f);

    /// <summary>Room kept beside paths.</summary>
    public float BesidePaths { get; set; } = 1;

    /// <summary>Nothing stands lower: keeps trees out of the water.</summary>
    public float Lowest { get; set; } = float.MinValue;

    /// <summary>Low plants also grow on paths that are overgrown.</summary>
    public bool InClearings { get; set; }

    /// <summary>Least distance between two.</summary>
    public float Apart { get; set; } = 1;

    /// <summary>Radius of an upright collider at scale 1; 0 can be walked through.</summary>
    public float Solid { get; set; }

    public float Sink { get; set; } = 0.08f;

    protected override void Created()
    {
        // A copy of a live one has its things already.
        if (Models.Length == 0 || Transform.ChildCount > 0)
            return;
        var random = new Random(Seed);
        var places = new List<Vector3>(Count);
        for (int i = 0; i < Count; i++)
            if (FindPlace(random, places) is { } place)
            {
                places.Add(place);
                Add(Models[random.Next(Models.Length)], place, random);
            }
    }

    private Vector3? FindPlace(Random random, List<Vector3> taken)
    {
        for (int i = 0; i < MostTries; i++)
        {
            var local = new Vector3((random.NextSingle() - 0.5f) * Area.X, 0, (random.NextSingle() - 0.5f) * Area.Y);
            var at = Transform.Point(local);
            if (local.Length() >= Clearing && Terrain.DistanceToPath(at, !InClearings) >= BesidePaths
                && (Lowest == float.MinValue || Terrain.HeightAt(at) >= Lowest) && IsApart(at, taken))
                return at;
        }
        return null;
    }

    private bool IsApart(Vector3 at, List<Vector3> taken)
    {
        foreach (var other in taken)
            if (MathF.Abs(other.X - at.X) < Apart && Vector3.Distance(other, at) < Apart)
                return false;
        return true;
    }

    private void Add(string model, Vector3 at, Random random)
    {
        float scale = Scale.Min + (Scale.Max - Scale.Min) * random.NextSingle();
        var thing = SceneObject.Create(model, Transform);
        thing.Transform.SetPose(at.WithY(Terrain.HeightAt(at) - Sink * scale), Rotations.Yaw(random.NextSingle() * 360));
        thing.Transform.LocalScale = new(scale);
        var renderer = thing.Add<MeshRenderer>();
        (renderer.Model, renderer.IsStatic) = (model, true);
        renderer.CastsShadow = renderer.LocalBounds.Size.Y * scale > SmallestShadow;
        if (Solid <= 0)
            return;
        thing.Layer = Layer.Obstacle;
        var collider = thing.Add<CapsuleCollider>();
        (collider.Center, collider.Radius, collider.Height) = (new(0, 1.2f, 0), Solid, 2.8f);
    }
}
