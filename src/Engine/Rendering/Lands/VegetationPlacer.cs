using System.Numerics;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>A plant or object that has been placed in a land.</summary>
/// <param name="Up">Direction of the object's upper side. Flat objects follow the slope; all others are upright.</param>
/// <param name="Solid">Radius of the collider at scale 1, or 0 for none.</param>
/// <param name="Lamp">The kind of plant that defines the light, or null if the object has none.</param>
internal readonly record struct Plant(Vector3 At, Vector3 Up, float Turn, float Scale, string Model, float Solid, VegetationKind? Lamp)
{
    public Vector2 Position => new(At.X, At.Z);
}

/// <summary>Finds the positions for a <see cref="Vegetation"/>: first for groups, then for everything that grows around them.</summary>
internal sealed class VegetationPlacer(Vegetation growth, Terrain terrain, HashSet<(int, int)> takenCells)
{
    /// <summary>The slope of the ground is measured between points that are this many units to each side of a position.</summary>
    private const float SlopeOffset = 3;

    /// <summary>Height in units above which an object hides what is behind it.</summary>
    private const float MinHidingHeight = 1.8f;

    /// <summary>Offset from a group toward the camera.</summary>
    private static readonly Vector2 cameraOffset = new(2.4f, -2.4f);

    private readonly record struct Circle(Vector2 Middle, float Radius);

    /// <param name="Radius">Approximately half the width of the footprint.</param>
    private readonly record struct ModelSize(Footprint? Foot, float Radius, float Height)
    {
        private const float MaxFlatHeight = 0.35f, MaxFlatRatio = 0.5f, MinWideRadius = 0.8f, MaxCarpetHeight = 0.6f;

        public bool IsFlat => Height < MaxFlatHeight || Height < Radius * MaxFlatRatio;

        /// <summary>Whether the model is so wide that nothing may be placed on it, such as a blanket or a flower bed. Low grass doesn't count.</summary>
        public bool IsWide => Radius > MinWideRadius && !(Foot is { IsLow: true } && Height < MaxCarpetHeight);

        public static ModelSize Of(string model)
        {
            if (RestingMeshes.Get(model) is not { } mesh)
                return default;
            var foot = Footprint.Of(mesh);
            return new(foot, foot is { } touching ? (touching.Max - touching.Min).Length() / 2.83f : 0, mesh.Bounds.Max.Y);
        }
    }

    private sealed class Cell(Vector2 low)
    {
        public Vector2 Low => low;
        public readonly List<Plant> Plants = [];
        public readonly List<Circle> Groups = [];

        /// <summary>Areas covered by wide objects that don't belong to a group. No other kind of object may be placed there.</summary>
        public readonly List<Circle> Wide = [];
    }

    private readonly Dictionary<string, ModelSize> modelSizes =
        growth.Sorts.SelectMany(static kind => kind.AllModels).Distinct().ToDictionary(static model => model, ModelSize.Of);
    private Cell?[] cells = [];
    private int columns;
    private float cellSize;

    /// <summary>Returns all squares, one unit wide, that are occupied by objects.</summary>
    public static HashSet<(int, int)> TakenBy(List<GroundMap.Stamp> stands)
    {
        var takenCells = new HashSet<(int, int)>();
        foreach (var stand in stands.Where(static stand => stand.Shade > 0.3f))
        {
            var half = Vector2.Abs(stand.Across) + Vector2.Abs(stand.Along) + new Vector2(0.3f);
            for (float x = stand.Middle.X - half.X; x <= stand.Middle.X + half.X + 1; x++)
                for (float z = stand.Middle.Y - half.Y; z <= stand.Middle.Y + half.Y + 1; z++)
                    takenCells.Add(((int)MathF.Floor(x), (int)MathF.Floor(z)));
        }
        return takenCells;
    }

    /// <param name="size">Width of the squares that are filled in parallel, on all cores.</param>
    /// <param name="stamps">Receives the shade of all plants.</param>
    public IEnumerable<(Vector2 Middle, Plant[] Plants)> Sow(float size, List<GroundMap.Stamp> stamps)
    {
        cellSize = size;
        columns = (int)MathF.Ceiling(terrain.Size.X / size);
        int rows = (int)MathF.Ceiling(terrain.Size.Y / size);
        var corner = terrain.Middle - terrain.Size / 2;
        cells = new Cell?[columns * rows];
        Parallel.For(0, cells.Length, i =>
        {
            var low = corner + new Vector2(i % columns, i / columns) * size;
            if (!terrain.MayHave(growth.Land, low, low + new Vector2(size)))
                return;
            var cell = cells[i] = new(low);
            foreach (var kind in growth.Sorts)
                if (kind.groups.Count > 0)
                    SowGroups(kind, cell);
        });
        var shades = new List<GroundMap.Stamp>[cells.Length];
        Parallel.For(0, cells.Length, i =>
        {
            if (cells[i] is not { } cell)
                return;
            var groups = GroupsAround(i);
            foreach (var kind in growth.Sorts)
                if (kind.groups.Count == 0)
                    SowSingly(kind, cell, groups);
            shades[i] = [];
            foreach (var plant in cell.Plants)
                if (modelSizes[plant.Model].Foot is { } foot)
                    shades[i].Add(foot.Stamp(plant.Position, plant.Turn, plant.Scale));
        });
        foreach (var list in shades)
            if (list is not null)
                stamps.AddRange(list);
        return cells.OfType<Cell>().Where(static cell => cell.Plants.Count > 0)
            .Select(cell => (cell.Low + new Vector2(size / 2), cell.Plants.ToArray()));
    }

    private Circle[] GroupsAround(int index)
    {
        int x = index % columns, z = index / columns;
        var found = new List<Circle>();
        for (int i = Math.Max(0, z - 1); i <= Math.Min(cells.Length / columns - 1, z + 1); i++)
            for (int k = Math.Max(0, x - 1); k <= Math.Min(columns - 1, x + 1); k++)
                if (cells[i * columns + k] is { } cell)
                    found.AddRange(cell.Groups);
        return [.. found];
    }

    private int SaltOf(VegetationKind kind) => growth.Seed * 31 + growth.Sorts.IndexOf(kind) * 7;

    private bool IsTaken(Vector2 at) => takenCells.Contains(((int)MathF.Floor(at.X), (int)MathF.Floor(at.Y)));

    /// <summary>Returns whether any part of a square area is occupied.</summary>
    /// <param name="radius">Half the width of the area.</param>
    private bool IsTaken(Vector2 middle, float radius)
    {
        for (int x = (int)MathF.Floor(middle.X - radius); x <= middle.X + radius; x++)
            for (int z = (int)MathF.Floor(middle.Y - radius); z <= middle.Y + radius; z++)
                if (takenCells.Contains((x, z)))
                    return true;
        return false;
    }

    /// <summary>Returns the position of the plant in a square, or null if the square stays empty.</summary>
    private Vector2? FindPosition(VegetationKind kind, int x, int z, int salt, ref Chance random, out float rarity)
    {
        rarity = 0;
        if (random.Next() >= kind.share)
            return null;
        float jitter = kind.inRows ? 0 : 0.7f;
        var at = new Vector2(x + (random.Next() - 0.5f) * jitter, z + (random.Next() - 0.5f) * jitter) * kind.apart;
        if (!terrain.Holds(at))
            return null;
        rarity = random.Next();
        return kind.groves < 1 && GroundMapBuilder.Noise(at / kind.groveSize, salt) > kind.groves * (0.7f + 0.6f * random.Next()) ? null : at;
    }

    /// <summary>Returns whether a kind of plant can grow at a position, considering paths, height, slope and land.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private bool IsSuitable(VegetationKind kind, Vector2 at, float rarity)
    {
        var map = terrain.Map;
        float pathDistance = map.DistanceToPath(at, !kind.inClearings), height = map.HeightAt(at);
        if (pathDistance < kind.besidePaths || kind.within > 0 && pathDistance > kind.within || height < kind.lowest)
            return false;
        float east = map.HeightAt(at + new Vector2(SlopeOffset, 0)), west = map.HeightAt(at - new Vector2(SlopeOffset, 0));
        float north = map.HeightAt(at + new Vector2(0, SlopeOffset)), south = map.HeightAt(at - new Vector2(0, SlopeOffset));
        float rise = MathF.Max(MathF.Max(east, west), MathF.Max(north, south))
            - MathF.Min(height, MathF.Min(MathF.Min(east, west), MathF.Min(north, south)));
        // Check the shares of the regions last, because that takes the most time.
        return rise >= kind.rise.Min && rise <= kind.rise.Max && terrain.ShareOf(growth.Land, at) > rarity;
    }

    /// <summary>Places an object on the ground. On a slope it is sunk so that no corner hangs in the air, but never so deep that it is buried.</summary>
    private Plant PlaceOnGround(
        string model, Vector2 at, float angle, float scale, float sink, float lift = 0, float solid = 0, VegetationKind? lamp = null)
    {
        const float maxBuried = 0.25f;
        var (map, size) = (terrain.Map, modelSizes[model]);
        float height = map.HeightAt(at), radius = size.Radius * scale;
        if (size.IsFlat)
        {
            var normal = map.NormalAt(at);
            // A wide, flat object such as a blanket lies on top of any bulge below it.
            lift += size.IsWide ? Bulge(at, normal, radius) + sink * scale : 0;
            return new(new(at.X, height + lift - sink * scale, at.Y), normal, angle, scale, model, solid, lamp);
        }
        float lowest = MathF.Min(
            MathF.Min(map.HeightAt(at + new Vector2(radius, 0)), map.HeightAt(at - new Vector2(radius, 0))),
            MathF.Min(map.HeightAt(at + new Vector2(0, radius)), map.HeightAt(at - new Vector2(0, radius))));
        height = Math.Clamp(lowest, height - maxBuried * size.Height * scale, height);
        return new(new(at.X, height + lift - sink * scale, at.Y), Vector3.UnitY, angle, scale, model, solid, lamp);
    }

    /// <summary>Returns how far the ground around a position rises above the tangent plane.</summary>
    private float Bulge(Vector2 at, Vector3 normal, float objectRadius)
    {
        const float maxBulge = 0.3f, minRadius = 1.2f;
        float height = terrain.Map.HeightAt(at), highest = 0, radius = MathF.Max(objectRadius, minRadius);
        for (int i = 0; i < 8; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 8);
            var offset = new Vector2(cos, sin) * radius;
            highest = MathF.Max(highest, terrain.Map.HeightAt(at + offset) - height + (normal.X * offset.X + normal.Z * offset.Y) / normal.Y);
        }
        return MathF.Min(highest, maxBulge);
    }

    private void SowGroups(VegetationKind kind, Cell cell)
    {
        const float maxTurn = 35, cameraAngle = 135;
        const int maxThings = 16;
        int salt = SaltOf(kind);
        Span<Vector2> positions = stackalloc Vector2[maxThings];
        for (int x = (int)MathF.Ceiling(cell.Low.X / kind.apart); x * kind.apart < cell.Low.X + cellSize; x++)
            for (int z = (int)MathF.Ceiling(cell.Low.Y / kind.apart); z * kind.apart < cell.Low.Y + cellSize; z++)
            {
                var random = new Chance(x, z, salt);
                if (FindPosition(kind, x, z, salt, ref random, out float rarity) is not { } position)
                    continue;
                int count = kind.groups.Count;
                var group = kind.groups[((x + 2 * z) % count + count) % count];
                float radius = group.Reach;
                // The group must stay within its square, because the neighboring squares are filled at the same time.
                var at = Vector2.Clamp(position, cell.Low + new Vector2(radius), cell.Low + new Vector2(cellSize - radius));
                if (!IsSuitable(kind, at, rarity) || cell.Groups.Exists(other => Vector2.Distance(other.Middle, at) < other.Radius + radius))
                    continue;
                float angle = (2 * random.Next() - 1) * maxTurn;
                if (!FindPlaces(kind, group, at, angle, positions))
                    continue;
                cell.Groups.Add(new(at, radius));
                for (int i = 0; i < group.things.Length; i++)
                {
                    var thing = group.things[i];
                    float solid = modelSizes[thing.Model].Height * thing.Size > 0.7f ? kind.solid : 0, facing = cameraAngle + angle + thing.Turn;
                    var lamp = i == 0 && kind.light > 0 ? kind : null;
                    cell.Plants.Add(PlaceOnGround(thing.Model, positions[i], facing, thing.Size, kind.sink, thing.Height, solid, lamp));
                }
            }
    }

    /// <summary>
    /// Finds the positions for all objects of a group. Returns false if one of them has no space, or would be much higher or lower than the others.
    /// </summary>
    private bool FindPlaces(VegetationKind kind, VegetationGroup group, Vector2 middle, float angle, Span<Vector2> positions)
    {
        const float maxStep = 0.45f;
        var (sin, cos) = MathF.SinCos(angle * MathF.PI / 180);
        float level = terrain.Map.HeightAt(middle);
        for (int i = 0; i < group.things.Length; i++)
        {
            var position = group.things[i].At;
            var (toRight, toCamera) = (position.X * cos - position.Y * sin, position.X * sin + position.Y * cos);
            var at = positions[i] = middle + new Vector2(toRight + toCamera, toRight - toCamera) * 0.7071f;
            if (IsTaken(at) || terrain.Map.DistanceToPath(at, !kind.inClearings) < kind.besidePaths
                || MathF.Abs(terrain.Map.HeightAt(at) - level) > maxStep)
                return false;
        }
        return true;
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private void SowSingly(VegetationKind kind, Cell cell, Circle[] groups)
    {
        int salt = SaltOf(kind), firstOfKind = cell.Plants.Count, wideBefore = cell.Wide.Count;
        for (int x = (int)MathF.Ceiling(cell.Low.X / kind.apart); x * kind.apart < cell.Low.X + cellSize; x++)
            for (int z = (int)MathF.Ceiling(cell.Low.Y / kind.apart); z * kind.apart < cell.Low.Y + cellSize; z++)
            {
                var random = new Chance(x, z, salt);
                if (FindPosition(kind, x, z, salt, ref random, out float rarity) is not { } at || IsTaken(at) || !IsSuitable(kind, at, rarity))
                    continue;
                float scale = float.Lerp(kind.scale.Min, kind.scale.Max, random.Next());
                // Trees and rocks must leave space for the solid objects that were placed before them.
                if (kind.solid > 0 && IsCrowded(cell.Plants, firstOfKind, at, kind.solid))
                    continue;
                float angle = kind.inRows ? 135 : random.Next() * 360;
                string model = kind.models[(int)(random.Next() * kind.models.Length)];
                var size = modelSizes[model];
                if (!kind.inClearings && DisturbsGroup(groups, at, size.Radius * scale, size.Height * scale) || IsOnWide(cell, wideBefore, at))
                    continue;
                // Otherwise lamps and ropes would stand in flower beds.
                if (kind.inRows && size.IsWide && IsTaken(at, size.Radius * scale))
                    continue;
                if (size.IsWide)
                    cell.Wide.Add(new(at, size.Radius * scale));
                cell.Plants.Add(PlaceOnGround(model, at, angle, scale, kind.sink, 0, kind.solid, kind.light > 0 ? kind : null));
                if (kind.foot.Length > 0)
                    SowFoot(kind, cell, at, size.Radius * scale, ref random);
            }
    }

    private static bool IsCrowded(List<Plant> plants, int count, Vector2 at, float solid)
    {
        for (int i = 0; i < count; i++)
            if (plants[i].Solid > 0 && Vector2.Distance(plants[i].Position, at) < (plants[i].Solid + solid) * 2)
                return true;
        return false;
    }

    private static bool IsOnWide(Cell cell, int count, Vector2 at)
    {
        for (int i = 0; i < count; i++)
            if (Vector2.Distance(cell.Wide[i].Middle, at) < cell.Wide[i].Radius)
                return true;
        return false;
    }

    /// <summary>Returns whether an object would be inside a group, or hide it from the camera.</summary>
    private static bool DisturbsGroup(Circle[] groups, Vector2 at, float radius, float height)
    {
        foreach (var group in groups)
            if (Vector2.Distance(at, group.Middle) < group.Radius + radius
                || height > MinHidingHeight && Vector2.Distance(at, group.Middle + cameraOffset) < group.Radius + radius)
                return true;
        return false;
    }

    /// <summary>Places small objects at the foot of a plant, all on the same side.</summary>
    private void SowFoot(VegetationKind kind, Cell cell, Vector2 middle, float radius, ref Chance random)
    {
        const float minPathDistance = 0.2f, maxAngle = 1.7f, minDistance = 0.1f, maxDistance = 1;
        float side = random.Next() * MathF.Tau;
        int count = (int)MathF.Round(float.Lerp(kind.footCount.Min, kind.footCount.Max, random.Next()));
        for (int i = 0; i < count; i++)
        {
            var (sin, cos) = MathF.SinCos(side + (2 * random.Next() - 1) * maxAngle);
            var at = middle + new Vector2(cos, sin) * (radius + float.Lerp(minDistance, maxDistance, random.Next()));
            string model = kind.foot[(int)(random.Next() * kind.foot.Length)];
            float scale = float.Lerp(kind.footScale.Min, kind.footScale.Max, random.Next()), angle = random.Next() * 360;
            if (terrain.Holds(at) && !IsTaken(at) && !IsOnWide(cell, cell.Wide.Count, at)
                && terrain.Map.DistanceToPath(at, withClearings: false) > minPathDistance)
                cell.Plants.Add(PlaceOnGround(model, at, angle, scale, kind.sink));
        }
    }

    /// <summary>A random number generator that always returns the same numbers for the same square.</summary>
    private struct Chance(int x, int z, int salt)
    {
        private uint state = (uint)(x * 374761393 + z * 668265263 + salt * 1274126177) | 1;

        public float Next()
        {
            state = (state ^ state >> 15) * 2246822519 + 374761393;
            uint mixed = (state ^ state >> 13) * 3266489917;
            return (mixed ^ mixed >> 16) / (uint.MaxValue + 1f);
        }
    }
}
