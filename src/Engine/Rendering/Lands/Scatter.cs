using System.Numerics;

namespace Engine;

/// <summary>Strews scenery over an area around its object: the same at every start, never on paths.</summary>
public sealed class Scatter : Component
{
    private const int MostTries = 12;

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

    /// <summary>Not farther from the edge of a path or clearing than this: what lines them. 0 strews everywhere.</summary>
    public float Within { get; set; }

    /// <summary>Nothing stands lower: keeps trees out of the water.</summary>
    public float Lowest { get; set; } = float.MinValue;

    /// <summary>Low plants also grow on paths that are overgrown.</summary>
    public bool InClearings { get; set; }

    /// <summary>Least distance between two.</summary>
    public float Apart { get; set; } = 1;

    /// <summary>Radius of an upright collider at scale 1; 0 can be walked through.</summary>
    public float Solid { get; set; }

    public float Sink { get; set; } = 0.08f;

    /// <summary>Only what lies where the terrain is painted in this land is there; the rest of the area grows by itself.</summary>
    public string Land { get; set; } = "";

    protected override void Created()
    {
        // A copy of a live one has its things already.
        if (Models.Length == 0 || Transform.ChildCount > 0)
            return;
        var random = new Random(Seed);
        var taken = new Places(Apart);
        int found = 0;
        for (int i = 0; i < Count; i++)
            if (FindPlace(random, taken) is { } place)
            {
                found++;
                Add(Models[random.Next(Models.Length)], place, random);
            }
        if (found == 0 && Count > 0)
            Log.Warning($"{Name} strews nothing: there is no free place in its area.");
    }

    private Vector3? FindPlace(Random random, Places taken)
    {
        for (int i = 0; i < MostTries; i++)
        {
            var at = Transform.Point(new((random.NextSingle() - 0.5f) * Area.X, 0, (random.NextSingle() - 0.5f) * Area.Y));
            if (Within > 0)
                at = Terrain.BesidePath(at, float.Lerp(BesidePaths, Within, random.NextSingle()), !InClearings);
            if (IsGood(at) && taken.Take(at))
                return at;
        }
        return null;
    }

    private bool IsGood(Vector3 at)
    {
        var local = Transform.InversePoint(at);
        float beside = Terrain.DistanceToPath(at, !InClearings);
        return MathF.Abs(local.X) <= Area.X / 2 && MathF.Abs(local.Z) <= Area.Y / 2 && local.Length() >= Clearing
            && beside >= BesidePaths && (Within <= 0 || beside <= Within) && (Lowest == float.MinValue || Terrain.HeightAt(at) >= Lowest);
    }

    private void Add(string model, Vector3 at, Random random)
    {
        float scale = Scale.Min + (Scale.Max - Scale.Min) * random.NextSingle(), turn = random.NextSingle() * 360;
        if (Land.Length == 0 || Terrain.At(at)?.ShareOf(Land, at) > 0.5f)
            Scenery.Put(Transform, model, at.WithY(Terrain.HeightAt(at) - Sink * scale), turn, scale, Solid);
    }

    /// <summary>Places that keep their distance. A cell is so small that it holds only one, so that few neighbours have to be asked.</summary>
    private sealed class Places(float apart)
    {
        private readonly float cell = MathF.Max(apart, 0.01f) / 1.4143f;
        private readonly Dictionary<(int, int), Vector2> taken = [];

        /// <summary>False when another is too near.</summary>
        public bool Take(Vector3 world)
        {
            var at = new Vector2(world.X, world.Z);
            int x = (int)MathF.Floor(at.X / cell), z = (int)MathF.Floor(at.Y / cell);
            for (int i = -2; i <= 2; i++)
                for (int k = -2; k <= 2; k++)
                    if (taken.TryGetValue((x + i, z + k), out var other) && Vector2.DistanceSquared(other, at) < apart * apart)
                        return false;
            taken[(x, z)] = at;
            return true;
        }
    }
}
