using System.Numerics;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// Ground with gentle hills, paths and mounds, in the colors of its <see cref="Land"/>. It has a collider and is on layer <c>Ground</c>.
/// The same settings and the same seed always create the same terrain.
/// <code>
/// &lt;Terrain size="120 120" hills="1" land="Gloomwood"&gt;
///   &lt;Paths&gt;&lt;Path width="3" points="0 -60, 4 -20, 0 0, -10 40"/&gt;&lt;/Paths&gt;
///   &lt;Mounds&gt;&lt;Mound at="25 18" radius="10" height="4" level="0.7"/&gt;&lt;/Mounds&gt;
/// &lt;/Terrain&gt;
/// </code>
/// </summary>
public sealed class Terrain : Component
{
    /// <summary>Approximate width in units of the pieces into which the mesh is divided. Each piece is drawn or skipped as a whole.</summary>
    private const float PieceSize = 18;

    private static readonly List<Terrain> active = [];
    private GroundMap? map;

    /// <summary>Number of pieces in both directions, and number of squares in each piece.</summary>
    private (int Across, int Along) pieces, faces;

    /// <summary>Destroyed terrains whose <see cref="DrawData"/> must still be freed.</summary>
    internal static readonly List<Terrain> Removed = [];

    /// <summary>Data that Engine.Desktop keeps to draw this terrain.</summary>
    internal object? DrawData;

    /// <summary>Width and length in units. 0 if the ground consists of tiles (see <see cref="TileGround"/>).</summary>
    public Vector2 Size { get; set; } = new(60, 60);

    /// <summary>
    /// Center of the ground (x and z), relative to the terrain's object. Offset it to extend the ground farther to one side.
    /// </summary>
    public Vector2 Middle { get; set; }

    /// <summary>Approximate width in units of the squares that make up the mesh.</summary>
    public float Face { get; set; } = 1.5f;

    /// <summary>Height in units of the gentle hills. Paths run through them on level ground.</summary>
    public float Hills { get; set; } = 0.8f;

    public int Seed { get; set; } = 1;

    /// <summary>Colors of the ground and, if the land defines it, the light.</summary>
    public Land Land { get; set; } = Land.Parse(Land.Usual);

    /// <summary>Default height of the ground.</summary>
    public float Level { get; set; }

    public List<TerrainShelf> Shelves { get; set; } = [];

    public List<TerrainPath> Paths { get; set; } = [];

    public List<TerrainMound> Mounds { get; set; } = [];

    public List<TerrainRegion> Regions { get; set; } = [];

    /// <summary>Paving slabs in rings: x and z of the center, the outer radius, and the width of each ring.</summary>
    public Vector4 Laid { get; set; }

    /// <summary>
    /// An area with calmer colors, for places with many enemies: x and z of the center, the radius, and how strongly (0 to 1) the contrast of the brushstrokes
    /// is reduced.
    /// </summary>
    public Vector4 Calm { get; set; }

    /// <summary>Returns whether to hide an object on the terrain, given the position of its base in the world. Null hides nothing.</summary>
    public Func<Vector3, bool>? IsHidden { get; set; }

    /// <summary>Returns whether a terrain hides the objects at a position in the world.</summary>
    public static bool Hides(Vector3 world)
    {
        foreach (var terrain in active)
            if (terrain.IsHidden?.Invoke(world) == true)
                return true;
        return false;
    }

    /// <summary>Returns the light and the haze at a position in the world, or null if the land uses those of the scene.</summary>
    internal Atmosphere? AirAt(Vector3 world)
    {
        if (Land.Atmosphere is not { } air)
            return null;
        Span<float> shares = stackalloc float[Regions.Count + 1];
        FindShares(PositionOf(world), shares);
        float sum = shares[0];
        for (int i = 0; i < Regions.Count; i++)
            if (shares[i + 1] > 0 && Regions[i].land.Atmosphere is { } other)
                air = Atmosphere.Lerp(air, other, shares[i + 1] / (sum += shares[i + 1]));
        return air;
    }

    /// <summary>Calculates the share of each land at a position: first that of the land around all regions, then that of each region. Their sum is 1.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    internal void FindShares(Vector2 position, Span<float> shares)
    {
        shares[0] = 1;
        for (int i = 0; i < Regions.Count; i++)
        {
            float share = shares[i + 1] = Regions[i].ShareAt(position);
            if (share <= 0)
                continue;
            // Reduce the share of the surrounding land first. This way neighboring regions blend, and a region inside another one replaces it.
            float fromAround = MathF.Min(shares[0], share), others = 1 - shares[0];
            shares[0] -= fromAround;
            if (others > 0)
                for (int k = 1; k <= i; k++)
                    shares[k] *= 1 - (share - fromAround) / others;
        }
    }

    /// <summary>Returns how deep in the woods a position in the world is, from 0 to 1. Individual trees hardly count.</summary>
    internal float WoodsAt(Vector3 world)
    {
        const float sampleDistance = 5;
        float sum = 0;
        for (int x = -1; x <= 1; x++)
            for (int z = -1; z <= 1; z++)
                sum += Map.WoodsAt(PositionOf(world + new Vector3(x, 0, z) * sampleDistance));
        return Maths.Clamp01(sum / 9 * 2.4f - 0.35f);
    }

    /// <summary>Whether the scene has any terrain.</summary>
    internal static bool IsThere => active.Count > 0;

    internal static IReadOnlyList<Terrain> All => active;

    /// <summary>Returns a single color that represents the ground at a position.</summary>
    internal Color WashAt(Vector2 position)
    {
        var color = Of(Land);
        foreach (var region in Regions)
            if (region.ShareAt(position) is > 0 and var share)
                color = Vector4.Lerp(color, Of(region.land), share);
        return new(color.X, color.Y, color.Z);

        static Vector4 Of(Land land) => (land[Tone.Warm] * 2 + land[Tone.Cool]) / 3;
    }

    internal GroundMap Map => map!;

    /// <summary>Incremented whenever the colors change.</summary>
    internal int PaintVersion { get; private set; }

    internal bool IsPaved { get; private set; }

    /// <summary>Whether the ground consists of tiles instead of the terrain's own mesh.</summary>
    internal bool IsTiled { get; private set; }

    /// <summary>
    /// Returns the terrain at a position in the world. Outside all terrains, returns the one that was created last, or null if there is none.
    /// </summary>
    internal static Terrain? At(Vector3 world)
    {
        for (int i = active.Count - 1; i >= 0; i--)
            if (active[i].Holds(active[i].PositionOf(world)))
                return active[i];
        return active.Count > 0 ? active[^1] : null;
    }

    /// <summary>Returns the height of the ground at a position in the world. Where there is no terrain, returns the height of the position itself.</summary>
    public static float HeightAt(Vector3 world)
    {
        foreach (var terrain in active)
            if (terrain.PositionOf(world) is var position && terrain.Holds(position))
                return terrain.Transform.Point(new(position.X, terrain.Map.HeightAt(position), position.Y)).Y;
        return world.Y;
    }

    /// <summary>Returns the points (x and z) of the path with the given name. If there is none, logs an error and returns an empty array.</summary>
    public static Vector2[] RoadOf(string name)
    {
        foreach (var terrain in active)
            if (terrain.Paths.Find(path => path.name == name) is { } path)
                return path.route.Length > 0 ? [.. path.route.Select(static point => new Vector2(point.X, point.Y))] : path.points;
        Log.Error($"No terrain has a path named \"{name}\".");
        return [];
    }

    /// <summary>Returns the kind of ground at a position in the world, for the sound of footsteps.</summary>
    public static FootstepSurface FootingAt(Vector3 world)
    {
        if (At(world) is not { } terrain)
            return FootstepSurface.Stone;
        var position = terrain.PositionOf(world);
        if (!terrain.IsTiled && terrain.Map.IsPavedAt(position))
            return FootstepSurface.Stone;
        var land = terrain.Regions.FindLast(region => region.ShareAt(position) > 0.5f)?.land ?? terrain.Land;
        return land.Steps ?? FootstepSurface.Grass;
    }

    /// <summary>Returns the distance from a position in the world to the edge of the nearest path. It is negative on the path, and never more than 8.</summary>
    /// <param name="withOvergrown">Whether clearings and overgrown paths count as well.</param>
    public static float DistanceToPath(Vector3 world, bool withOvergrown = true)
    {
        float nearest = GroundMap.Farthest;
        foreach (var terrain in active)
            if (terrain.PositionOf(world) is var position && terrain.Holds(position))
                nearest = MathF.Min(nearest, terrain.Map.DistanceToPath(position, withOvergrown));
        return nearest;
    }

    /// <summary>Returns the position moved to the given distance from the edge of the nearest path. If no path is near, returns it unchanged.</summary>
    internal static Vector3 BesidePath(Vector3 world, float distance, bool withOvergrown)
    {
        const float step = 0.5f;
        for (int i = 0; i < 2; i++)
        {
            float currentDistance = DistanceToPath(world, withOvergrown);
            if (currentDistance >= GroundMap.Farthest)
                return world;
            var direction = new Vector3(
                DistanceToPath(world + new Vector3(step, 0, 0), withOvergrown) - DistanceToPath(world - new Vector3(step, 0, 0), withOvergrown), 0,
                DistanceToPath(world + new Vector3(0, 0, step), withOvergrown) - DistanceToPath(world - new Vector3(0, 0, step), withOvergrown)).Unit();
            world += direction * (distance - currentDistance);
        }
        return world;
    }

    internal static float DistanceTo(Vector2 at, Vector2 a, Vector2 b)
    {
        var line = b - a;
        return Vector2.Distance(at, a + line * Math.Clamp(Vector2.Dot(at - a, line) / MathF.Max(line.LengthSquared(), 0.0001f), 0, 1));
    }

    private Vector2 PositionOf(Vector3 world)
    {
        var local = Transform.InversePoint(world);
        return new(local.X, local.Z);
    }

    internal bool Holds(Vector2 position) => MathF.Abs(position.X - Middle.X) <= Size.X / 2 && MathF.Abs(position.Y - Middle.Y) <= Size.Y / 2;

    protected override void Created()
    {
        active.Add(this);
        if (map is not null)
            return;
        if (Size.X <= 0)
        {
            map = new(Middle, new(2, 2), static (_, _, _, _, _) => { });
            return;
        }
        IsPaved = Paths.Exists(static path => path.paved);
        map = new(Middle - Size / 2, Size, new GroundMapBuilder(this, Clearings()).Fill, IsPaved);
        pieces = (Count(Size.X, PieceSize), Count(Size.Y, PieceSize));
        faces = (Count(Size.X / pieces.Across, Face), Count(Size.Y / pieces.Along, Face));
        // This only calculates the meshes and doesn't change the scene, so it can run on all cores.
        var created = new (Mesh Mesh, Land? Land)[pieces.Across * pieces.Along];
        Parallel.For(0, created.Length, i =>
        {
            var mesh = MakePiece(i);
            created[i] = (mesh, LandOf(mesh.Bounds));
        });
        var materials = new Dictionary<string, Material>();
        foreach (var (mesh, land) in created)
        {
            if (!materials.TryGetValue(land?.Key ?? "", out var material))
                materials[land?.Key ?? ""] = material = new() { Name = "Ground", Surface = Surface.Ground, Land = land };
            AddPiece(mesh, material);
        }

        static int Count(float length, float width) => Math.Max(1, (int)MathF.Round(length / width));
    }

    /// <summary>
    /// Returns the heights of the visible ground, for drawing water. In some places the mesh is higher than the map, and the water must end there.
    /// </summary>
    internal Half[] HeightsToPaint()
    {
        var heights = Map.CopyHeights();
        Parallel.For(0, pieces.Across * pieces.Along, i =>
        {
            var corners = FillPiece(i).Positions;
            for (int face = 0; face < corners.Length; face += 3)
                Map.Raise(heights, corners[face], corners[face + 1], corners[face + 2]);
        });
        return heights;
    }

    private IEnumerable<(Vector2, float)> Clearings() => Scene.FindAll<INeedsClearing>(includeInactive: true)
        .SelectMany(static each => each.Clearings).Select(each => (PositionOf(each.Position), each.Width)).Where(each => Holds(each.Item1));

    /// <summary>Uses tiles with the material <c>LandTile</c> as the ground. Their paths, shade and worn edges depend on the neighboring tiles.</summary>
    /// <param name="tops">Centers of the upper sides of the tiles, in the world. If several are above each other, the highest counts.</param>
    public void Lay(IReadOnlyCollection<Vector3> tops, float tileSize)
    {
        var builder = new TileGroundMapBuilder(tops.Select(Transform.InversePoint), tileSize);
        Middle = builder.Middle;
        Size = builder.Size;
        IsTiled = true;
        map = new(Middle - Size / 2, Size, builder.Fill);
    }

    /// <summary>Replaces a land everywhere on the terrain, which changes the colors and the light.</summary>
    public void Repaint(Land from, Land to)
    {
        if (Land == from)
            Land = to;
        foreach (var region in Regions.Where(region => region.land == from))
            region.land = to;
        foreach (var piece in Transform.Children)
            if (piece.Get<MeshRenderer>() is { Material: { Land: { } land } material } && land == from)
                material.Land = to;
        PaintVersion++;
    }

    // Not in `Created`, because other objects of the scene may not exist yet.
    protected override void FirstFrame()
    {
        var (stamps, ground) = (FindStamps(), Map);
        var growing = new List<GroundMap.Stamp>();
        var takenCells = Vegetation.Active.Count > 0 ? VegetationPlacer.TakenBy([.. stamps, .. BarePlaces()]) : [];
        foreach (var growth in Vegetation.Active)
            if (At(growth.Transform.Position) == this)
                growth.Sow(this, takenCells, growing);
        stamps.AddRange(growing);
        Task.Run(() => ground.Add(stamps)).Forget();
    }

    protected override void Destroyed()
    {
        active.Remove(this);
        if (DrawData is not null)
            Removed.Add(this);
    }

    private Mesh MakePiece(int piece)
    {
        Vector3 min = new(float.MaxValue), max = new(float.MinValue);
        for (int z = 0; z <= faces.Along; z++)
            for (int x = 0; x <= faces.Across; x++)
            {
                var corner = Corner(piece, x, z);
                (min, max) = (Vector3.Min(min, corner), Vector3.Max(max, corner));
            }
        return new(Name, faces.Across * faces.Along * 6, Bounds.Between(min, max), () => FillPiece(piece));
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private Mesh FillPiece(int piece)
    {
        var (across, along) = faces;
        var corners = new (Vector3 At, Vector3 Normal)[(across + 1) * (along + 1)];
        for (int z = 0; z <= along; z++)
            for (int x = 0; x <= across; x++)
            {
                var corner = Corner(piece, x, z);
                corners[z * (across + 1) + x] = (corner, Map.NormalAt(new(corner.X, corner.Z)));
            }
        var positions = new Vector3[across * along * 6];
        var normals = new MeshNormal[positions.Length];
        int count = 0;
        for (int z = 0; z < along; z++)
            for (int x = 0; x < across; x++)
            {
                int a = z * (across + 1) + x, b = a + 1, c = a + across + 1, d = c + 1;
                // Alternate the direction of the diagonals. Otherwise they would be visible as rows.
                foreach (int corner in (x + z) % 2 == 0 ? [a, c, b, b, c, d] : (ReadOnlySpan<int>)[a, c, d, a, d, b])
                    (positions[count], normals[count++]) = corners[corner];
            }
        return new(Name) { Positions = positions, Normals = normals };
    }

    /// <summary>Returns the position of a corner of the mesh. Except at the edges of the terrain, corners are slightly displaced to hide the grid.</summary>
    private Vector3 Corner(int piece, int x, int z)
    {
        var all = new Vector2(pieces.Across * faces.Across, pieces.Along * faces.Along);
        (x, z) = (piece / pieces.Along * faces.Across + x, piece % pieces.Along * faces.Along + z);
        var position = Middle + new Vector2(x / all.X - 0.5f, z / all.Y - 0.5f) * Size;
        if (x > 0 && z > 0 && x < all.X && z < all.Y)
            position += new Vector2(MathF.Sin(x * 7.1f + z * 3.3f), MathF.Cos(x * 2.7f + z * 9.1f)) * (Face * 0.25f);
        return new(position.X, Map.HeightAt(position), position.Y);
    }

    /// <summary>Returns the land that covers a whole piece, or null if several meet on it.</summary>
    private Land? LandOf(Bounds piece)
    {
        const int steps = 4;
        var found = Land;
        foreach (var region in Regions)
        {
            float min = 1, max = 0;
            for (int i = 0; i <= steps * steps + 2 * steps; i++)
            {
                var position = new Vector2(piece.Min.X, piece.Min.Z)
                    + new Vector2(i % (steps + 1), i / (steps + 1)) / steps * new Vector2(piece.Size.X, piece.Size.Z);
                float share = region.ShareAt(position);
                (min, max) = (MathF.Min(min, share), MathF.Max(max, share));
            }
            if (min >= 1)
                found = region.land;
            else if (max > 0)
                return null;
        }
        return found;
    }

    private void AddPiece(Mesh mesh, Material material)
    {
        var piece = SceneObject.Create("Ground", Transform);
        piece.Layer = Layer.Ground;
        var renderer = piece.Add<MeshRenderer>();
        // Only cliffs cast shadows. Those of gentle hills aren't worth the cost.
        renderer.Mesh = mesh;
        renderer.Material = material;
        renderer.IsStatic = true;
        renderer.CastsShadow = mesh.Bounds.Size.Y > 2.5f;
        piece.Add<MeshCollider>().Mesh = mesh;
    }

    private IEnumerable<GroundMap.Stamp> BarePlaces() => Scene.FindAll<INeedsBareLand>(includeInactive: true).SelectMany(static each => each.BarePlaces)
        .Select(free => new GroundMap.Stamp(PositionOf(free.Position), new(free.Width / 2, 0), new(0, free.Width / 2), 1, 0, IsTree: false));

    private List<GroundMap.Stamp> FindStamps()
    {
        var feet = new Dictionary<Mesh, Footprint?>();
        var found = new List<GroundMap.Stamp>();
        foreach (var renderer in Renderer.Active)
        {
            if (renderer is not MeshRenderer { Mesh: { Count: > 0 } mesh } || renderer.Object.Layer == Layer.Ground
                || renderer.Material.Blend != Blend.Opaque)
                continue;
            if (!feet.TryGetValue(mesh, out var footprint))
                feet[mesh] = footprint = Footprint.Of(mesh);
            var transform = renderer.Transform;
            if (footprint is not { } foot || !Holds(PositionOf(transform.Position)))
                continue;
            Vector3 position = transform.Position, scale = transform.Scale;
            if (MathF.Abs(position.Y - HeightAt(position)) > Footprint.Touching)
                continue;
            Vector2 middle = (foot.Min + foot.Max) / 2, half = (foot.Max - foot.Min) / 2;
            found.Add(foot.Stamp(
                PositionOf(transform.Point(new(middle.X, 0, middle.Y))),
                Flat(transform.Direction(Vector3.UnitX) * (half.X * scale.X)),
                Flat(transform.Direction(Vector3.UnitZ) * (half.Y * scale.Z)), foot.Height * scale.Y));
        }
        return found;

        Vector2 Flat(Vector3 direction) => PositionOf(Transform.Position + direction) - PositionOf(Transform.Position);
    }

    /// <summary>Returns how much of the ground at a position in the world belongs to a land (0 to 1).</summary>
    internal float ShareOf(string land, Vector3 world) => ShareOf(land, PositionOf(world));

    /// <summary>Returns how much of the ground at a position belongs to a land (0 to 1).</summary>
    internal float ShareOf(string land, Vector2 position)
    {
        Span<float> shares = stackalloc float[Regions.Count + 1];
        FindShares(position, shares);
        float sum = Land.Key == land ? shares[0] : 0;
        for (int i = 0; i < Regions.Count; i++)
            if (Regions[i].land.Key == land)
                sum += shares[i + 1];
        return sum;
    }

    /// <summary>Returns whether a land may occur in the rectangle between two corners. A quick estimate: false is certain, true isn't.</summary>
    internal bool MayHave(string land, Vector2 low, Vector2 high)
    {
        Vector2 middle = (low + high) / 2;
        float radius = Vector2.Distance(low, high) / 2 + TerrainRegion.Border;
        if (Land.Key == land && !Regions.Exists(region => Polygon.DistanceTo(region.outline, middle) < -radius))
            return true;
        return Regions.Exists(region => region.land.Key == land && Polygon.DistanceTo(region.outline, middle) < radius);
    }
}
