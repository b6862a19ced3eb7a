using System.Numerics;

namespace Engine;

/// <summary>Scatters models over an area around its object. Their positions are the same every time, and never on paths.</summary>
public sealed class Scatter : Component
{
    private const int MaxTries = 12;

    /// <summary>Names of models in <c>content/models</c>. A model that is listed twice appears twice as often.</summary>
    public string[] Models { get; set; } = [];

    public int Count { get; set; } = 20;

    /// <summary>Width and length of the area.</summary>
    public Vector2 Area { get; set; } = new(50, 50);

    /// <summary>Radius around the object in which no models are placed.</summary>
    public float Clearing { get; set; }

    public int Seed { get; set; } = 1;

    public Spread Scale { get; set; } = new(0.8f, 1.25f);

    /// <summary>Minimum distance in units to paths.</summary>
    public float BesidePaths { get; set; } = 1;

    /// <summary>Maximum distance in units to the edge of a path or clearing, for models that line them. 0 for no limit.</summary>
    public float Within { get; set; }

    /// <summary>Minimum height of the ground. Keeps trees out of the water, for example.</summary>
    public float Lowest { get; set; } = float.MinValue;

    /// <summary>Whether the models can also appear in clearings and on overgrown paths.</summary>
    public bool InClearings { get; set; }

    /// <summary>Minimum distance in units between two models.</summary>
    public float Apart { get; set; } = 1;

    /// <summary>Radius of the upright collider at scale 1, or 0 for no collider.</summary>
    public float Solid { get; set; }

    public float Sink { get; set; } = 0.08f;

    /// <summary>Key of the only land on which models may appear, or an empty string for all lands.</summary>
    public string Land { get; set; } = "";

    protected override void Created()
    {
        // A copy of an existing object already has its models.
        if (Models.Length == 0 || Transform.ChildCount > 0)
            return;
        var random = new Random(Seed);
        var places = new Places(Apart);
        int found = 0;
        for (int i = 0; i < Count; i++)
            if (FindPosition(random, places) is { } position)
            {
                found++;
                Add(Models[random.Next(Models.Length)], position, random);
            }
        if (found == 0 && Count > 0)
            Log.Warning($"{Name} can't place any models, because there is no free space in its area.");
    }

    private Vector3? FindPosition(Random random, Places places)
    {
        for (int i = 0; i < MaxTries; i++)
        {
            var at = Transform.Point(new((random.NextSingle() - 0.5f) * Area.X, 0, (random.NextSingle() - 0.5f) * Area.Y));
            if (Within > 0)
                at = Terrain.BesidePath(at, float.Lerp(BesidePaths, Within, random.NextSingle()), !InClearings);
            if (IsGood(at) && places.Take(at))
                return at;
        }
        return null;
    }

    private bool IsGood(Vector3 at)
    {
        var local = Transform.InversePoint(at);
        float pathDistance = Terrain.DistanceToPath(at, !InClearings);
        return MathF.Abs(local.X) <= Area.X / 2 && MathF.Abs(local.Z) <= Area.Y / 2 && local.Length() >= Clearing
            && pathDistance >= BesidePaths && (Within <= 0 || pathDistance <= Within) && (Lowest == float.MinValue || Terrain.HeightAt(at) >= Lowest);
    }

    private void Add(string model, Vector3 at, Random random)
    {
        float scale = Scale.Min + (Scale.Max - Scale.Min) * random.NextSingle(), angle = random.NextSingle() * 360;
        if (Land.Length == 0 || Terrain.At(at)?.ShareOf(Land, at) > 0.5f)
            Scenery.Put(Transform, model, at.WithY(Terrain.HeightAt(at) - Sink * scale), angle, scale, Solid);
    }

    /// <summary>
    /// A set of positions with a minimum distance. It is divided into cells that are too small for more than one position, so only a few neighbors have to be
    /// checked.
    /// </summary>
    private sealed class Places(float minDistance)
    {
        private readonly float cell = MathF.Max(minDistance, 0.01f) / 1.4143f;
        private readonly Dictionary<(int, int), Vector2> positions = [];

        /// <summary>Adds a position. Returns false if another one is too close.</summary>
        public bool Take(Vector3 world)
        {
            var at = new Vector2(world.X, world.Z);
            int x = (int)MathF.Floor(at.X / cell), z = (int)MathF.Floor(at.Y / cell);
            for (int i = -2; i <= 2; i++)
                for (int k = -2; k <= 2; k++)
                    if (positions.TryGetValue((x + i, z + k), out var other) && Vector2.DistanceSquared(other, at) < minDistance * minDistance)
                        return false;
            positions[(x, z)] = at;
            return true;
        }
    }
}
