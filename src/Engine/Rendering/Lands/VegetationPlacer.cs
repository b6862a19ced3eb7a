using System.Numerics;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>One thing that grows or lies in a land.</summary>
/// <param name="Up">What lies flat leans with the land; all others stand upright.</param>
/// <param name="Solid">Radius of its collider at scale 1, or none.</param>
/// <param name="Lamp">Its sort, if it shines.</param>
internal readonly record struct Plant(Vector3 At, Vector3 Up, float Turn, float Scale, string Model, float Solid, VegetationKind? Lamp)
{
    public Vector2 Place => new(At.X, At.Z);
}

/// <summary>Finds the places of a <see cref="Vegetation"/>: first for what lies together, then for all that grows around it.</summary>
internal sealed class VegetationPlacer(Vegetation growth, Terrain terrain, HashSet<(int, int)> taken)
{
    /// <summary>Units to each side over which the slope of the land is measured.</summary>
    private const float Around = 3;

    /// <summary>What is taller hides what lies behind it.</summary>
    private const float Tall = 1.8f;

    /// <summary>From a group towards the camera.</summary>
    private static readonly Vector2 beforeGroup = new(2.4f, -2.4f);

    private readonly record struct Circle(Vector2 Middle, float Radius);

    /// <param name="Radius">Half the footprint's width, more or less.</param>
    private readonly record struct Body(Footprint? Foot, float Radius, float Height)
    {
        private const float Flat = 0.35f, Low = 0.5f, Wide = 0.8f, SoftCarpet = 0.6f;

        public bool IsFlat => Height < Flat || Height < Radius * Low;

        /// <summary>A blanket, a bed of flowers with its hedge: nothing stands on it. Grass does not mind.</summary>
        public bool IsWide => Radius > Wide && !(Foot is { IsLow: true } && Height < SoftCarpet);

        public static Body Of(string model)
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

        /// <summary>Under single things that are so wide that others would stand on them.</summary>
        public readonly List<Circle> Wide = [];
    }

    private readonly Dictionary<string, Body> bodies =
        growth.Sorts.SelectMany(static sort => sort.AllModels).Distinct().ToDictionary(static model => model, Body.Of);
    private Cell?[] cells = [];
    private int across;
    private float cellSize;

    /// <summary>The squares of one unit on which things stand.</summary>
    public static HashSet<(int, int)> TakenBy(List<GroundMap.Stamp> stands)
    {
        var taken = new HashSet<(int, int)>();
        foreach (var stand in stands.Where(static stand => stand.Shade > 0.3f))
        {
            var half = Vector2.Abs(stand.Across) + Vector2.Abs(stand.Along) + new Vector2(0.3f);
            for (float x = stand.Middle.X - half.X; x <= stand.Middle.X + half.X + 1; x++)
                for (float z = stand.Middle.Y - half.Y; z <= stand.Middle.Y + half.Y + 1; z++)
                    taken.Add(((int)MathF.Floor(x), (int)MathF.Floor(z)));
        }
        return taken;
    }

    /// <param name="size">Width of the squares that are sown on their own, on all cores.</param>
    /// <param name="stamps">Gets the shade of all that grows.</param>
    public IEnumerable<(Vector2 Middle, Plant[] Plants)> Sow(float size, List<GroundMap.Stamp> stamps)
    {
        cellSize = size;
        across = (int)MathF.Ceiling(terrain.Size.X / size);
        int along = (int)MathF.Ceiling(terrain.Size.Y / size);
        var corner = terrain.Middle - terrain.Size / 2;
        cells = new Cell?[across * along];
        Parallel.For(0, cells.Length, i =>
        {
            var low = corner + new Vector2(i % across, i / across) * size;
            if (!terrain.MayHave(growth.Land, low, low + new Vector2(size)))
                return;
            var cell = cells[i] = new(low);
            foreach (var sort in growth.Sorts)
                if (sort.groups.Count > 0)
                    SowGroups(sort, cell);
        });
        var shades = new List<GroundMap.Stamp>[cells.Length];
        Parallel.For(0, cells.Length, i =>
        {
            if (cells[i] is not { } cell)
                return;
            var groups = GroupsAround(i);
            foreach (var sort in growth.Sorts)
                if (sort.groups.Count == 0)
                    SowSingly(sort, cell, groups);
            shades[i] = [];
            foreach (var plant in cell.Plants)
                if (bodies[plant.Model].Foot is { } foot)
                    shades[i].Add(foot.Stamp(plant.Place, plant.Turn, plant.Scale));
        });
        foreach (var list in shades)
            if (list is not null)
                stamps.AddRange(list);
        return cells.OfType<Cell>().Where(static cell => cell.Plants.Count > 0)
            .Select(cell => (cell.Low + new Vector2(size / 2), cell.Plants.ToArray()));
    }

    private Circle[] GroupsAround(int index)
    {
        int x = index % across, z = index / across;
        var found = new List<Circle>();
        for (int i = Math.Max(0, z - 1); i <= Math.Min(cells.Length / across - 1, z + 1); i++)
            for (int k = Math.Max(0, x - 1); k <= Math.Min(across - 1, x + 1); k++)
                if (cells[i * across + k] is { } cell)
                    found.AddRange(cell.Groups);
        return [.. found];
    }

    private int SaltOf(VegetationKind sort) => growth.Seed * 31 + growth.Sorts.IndexOf(sort) * 7;

    private bool IsTaken(Vector2 at) => taken.Contains(((int)MathF.Floor(at.X), (int)MathF.Floor(at.Y)));

    /// <summary>The place of a square's only thing; none where there is none.</summary>
    private Vector2? FindPlace(VegetationKind sort, int x, int z, int salt, ref Chance random, out float rarity)
    {
        rarity = 0;
        if (random.Next() >= sort.share)
            return null;
        float loose = sort.inRows ? 0 : 0.7f;
        var at = new Vector2(x + (random.Next() - 0.5f) * loose, z + (random.Next() - 0.5f) * loose) * sort.apart;
        if (!terrain.Holds(at))
            return null;
        rarity = random.Next();
        return sort.groves < 1 && GroundMapBuilder.Noise(at / sort.groveSize, salt) > sort.groves * (0.7f + 0.6f * random.Next()) ? null : at;
    }

    /// <summary>Beside ways, between the sort's heights, and neither too steep nor too level.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private bool Suits(VegetationKind sort, Vector2 at, float rarity)
    {
        var map = terrain.Map;
        float beside = map.DistanceToWay(at, !sort.inClearings), height = map.HeightAt(at);
        if (beside < sort.besidePaths || sort.within > 0 && beside > sort.within || height < sort.lowest || height > sort.highest)
            return false;
        float east = map.HeightAt(at + new Vector2(Around, 0)), west = map.HeightAt(at - new Vector2(Around, 0));
        float north = map.HeightAt(at + new Vector2(0, Around)), south = map.HeightAt(at - new Vector2(0, Around));
        float rise = MathF.Max(MathF.Max(east, west), MathF.Max(north, south))
            - MathF.Min(height, MathF.Min(MathF.Min(east, west), MathF.Min(north, south)));
        // The shares of all regions come last, for they take longest.
        return rise >= sort.rise.Min && rise <= sort.rise.Max && terrain.ShareOf(growth.Land, at) > rarity;
    }

    /// <summary>Stands a thing on the land. None of its corners hangs in the air, as far as that does not bury it.</summary>
    private Plant Stand(
        string model, Vector2 at, float turn, float scale, float sink, float lift = 0, float solid = 0, VegetationKind? lamp = null)
    {
        const float mostBuried = 0.25f;
        var (map, body) = (terrain.Map, bodies[model]);
        float height = map.HeightAt(at), around = body.Radius * scale;
        if (body.IsFlat)
        {
            var up = map.NormalAt(at);
            // A blanket lies on what bulges below it.
            lift += body.IsWide ? Bulge(at, up, around) + sink * scale : 0;
            return new(new(at.X, height + lift - sink * scale, at.Y), up, turn, scale, model, solid, lamp);
        }
        float lowest = MathF.Min(
            MathF.Min(map.HeightAt(at + new Vector2(around, 0)), map.HeightAt(at - new Vector2(around, 0))),
            MathF.Min(map.HeightAt(at + new Vector2(0, around)), map.HeightAt(at - new Vector2(0, around))));
        height = Math.Clamp(lowest, height - mostBuried * body.Height * scale, height);
        return new(new(at.X, height + lift - sink * scale, at.Y), Vector3.UnitY, turn, scale, model, solid, lamp);
    }

    /// <summary>How far the land stands out of a plane that touches it.</summary>
    private float Bulge(Vector2 at, Vector3 up, float around)
    {
        const float most = 0.3f, leastReach = 1.2f;
        float height = terrain.Map.HeightAt(at), highest = 0, reach = MathF.Max(around, leastReach);
        for (int i = 0; i < 8; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 8);
            var way = new Vector2(cos, sin) * reach;
            highest = MathF.Max(highest, terrain.Map.HeightAt(at + way) - height + (up.X * way.X + up.Z * way.Y) / up.Y);
        }
        return MathF.Min(highest, most);
    }

    private void SowGroups(VegetationKind sort, Cell cell)
    {
        const float mostTurn = 35, toCamera = 135;
        const int mostThings = 16;
        int salt = SaltOf(sort);
        Span<Vector2> places = stackalloc Vector2[mostThings];
        for (int x = (int)MathF.Ceiling(cell.Low.X / sort.apart); x * sort.apart < cell.Low.X + cellSize; x++)
            for (int z = (int)MathF.Ceiling(cell.Low.Y / sort.apart); z * sort.apart < cell.Low.Y + cellSize; z++)
            {
                var random = new Chance(x, z, salt);
                if (FindPlace(sort, x, z, salt, ref random, out float rarity) is not { } wanted)
                    continue;
                int count = sort.groups.Count;
                var group = sort.groups[((x + 2 * z) % count + count) % count];
                float reach = group.Reach;
                // Its circle stays within the square, for the neighbours are sown at the same time.
                var at = Vector2.Clamp(wanted, cell.Low + new Vector2(reach), cell.Low + new Vector2(cellSize - reach));
                if (!Suits(sort, at, rarity) || cell.Groups.Exists(other => Vector2.Distance(other.Middle, at) < other.Radius + reach))
                    continue;
                float turn = (2 * random.Next() - 1) * mostTurn;
                if (!FindPlaces(sort, group, at, turn, places))
                    continue;
                cell.Groups.Add(new(at, reach));
                for (int i = 0; i < group.things.Length; i++)
                {
                    var thing = group.things[i];
                    float solid = bodies[thing.Model].Height * thing.Size > 0.7f ? sort.solid : 0, facing = toCamera + turn + thing.Turn;
                    var lamp = i == 0 && sort.light > 0 ? sort : null;
                    cell.Plants.Add(Stand(thing.Model, places[i], facing, thing.Size, sort.sink, thing.Height, solid, lamp));
                }
            }
    }

    /// <summary>All or nothing: false when one of the things has no room, or would stand higher or lower than the others.</summary>
    private bool FindPlaces(VegetationKind sort, VegetationGroup group, Vector2 middle, float turn, Span<Vector2> places)
    {
        const float mostStep = 0.45f;
        var (sin, cos) = MathF.SinCos(turn * MathF.PI / 180);
        float level = terrain.Map.HeightAt(middle);
        for (int i = 0; i < group.things.Length; i++)
        {
            var seen = group.things[i].At;
            var (right, near) = (seen.X * cos - seen.Y * sin, seen.X * sin + seen.Y * cos);
            var at = places[i] = middle + new Vector2(right + near, right - near) * 0.7071f;
            if (IsTaken(at) || terrain.Map.DistanceToWay(at, !sort.inClearings) < sort.besidePaths
                || MathF.Abs(terrain.Map.HeightAt(at) - level) > mostStep)
                return false;
        }
        return true;
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private void SowSingly(VegetationKind sort, Cell cell, Circle[] groups)
    {
        int salt = SaltOf(sort), firstOfSort = cell.Plants.Count, wideBefore = cell.Wide.Count;
        for (int x = (int)MathF.Ceiling(cell.Low.X / sort.apart); x * sort.apart < cell.Low.X + cellSize; x++)
            for (int z = (int)MathF.Ceiling(cell.Low.Y / sort.apart); z * sort.apart < cell.Low.Y + cellSize; z++)
            {
                var random = new Chance(x, z, salt);
                if (FindPlace(sort, x, z, salt, ref random, out float rarity) is not { } at || IsTaken(at) || !Suits(sort, at, rarity))
                    continue;
                float scale = float.Lerp(sort.scale.Min, sort.scale.Max, random.Next());
                // Trees and rocks leave room for those that were there before them.
                if (sort.solid > 0 && IsCrowded(cell.Plants, firstOfSort, at, sort.solid))
                    continue;
                float turn = sort.inRows ? 135 : random.Next() * 360;
                string model = sort.models[(int)(random.Next() * sort.models.Length)];
                var body = bodies[model];
                if (!sort.inClearings && Disturbs(groups, at, body.Radius * scale, body.Height * scale) || IsOnWide(cell, wideBefore, at))
                    continue;
                if (body.IsWide)
                    cell.Wide.Add(new(at, body.Radius * scale));
                cell.Plants.Add(Stand(model, at, turn, scale, sort.sink, 0, sort.solid, sort.light > 0 ? sort : null));
                if (sort.foot.Length > 0)
                    SowFoot(sort, cell, at, body.Radius * scale, ref random);
            }
    }

    private static bool IsCrowded(List<Plant> plants, int count, Vector2 at, float solid)
    {
        for (int i = 0; i < count; i++)
            if (plants[i].Solid > 0 && Vector2.Distance(plants[i].Place, at) < (plants[i].Solid + solid) * 2)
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

    /// <summary>Stands among things that lie together, or hides them.</summary>
    private static bool Disturbs(Circle[] groups, Vector2 at, float radius, float height)
    {
        foreach (var group in groups)
            if (Vector2.Distance(at, group.Middle) < group.Radius + radius
                || height > Tall && Vector2.Distance(at, group.Middle + beforeGroup) < group.Radius + radius)
                return true;
        return false;
    }

    /// <summary>What gathers at the foot of a thing, on the side where it has shade.</summary>
    private void SowFoot(VegetationKind sort, Cell cell, Vector2 middle, float radius, ref Chance random)
    {
        const float besidePaths = 0.2f, spread = 1.7f, least = 0.1f, most = 1;
        float side = random.Next() * MathF.Tau;
        int count = (int)MathF.Round(float.Lerp(sort.footCount.Min, sort.footCount.Max, random.Next()));
        for (int i = 0; i < count; i++)
        {
            var (sin, cos) = MathF.SinCos(side + (2 * random.Next() - 1) * spread);
            var at = middle + new Vector2(cos, sin) * (radius + float.Lerp(least, most, random.Next()));
            string model = sort.foot[(int)(random.Next() * sort.foot.Length)];
            float scale = float.Lerp(sort.footScale.Min, sort.footScale.Max, random.Next()), turn = random.Next() * 360;
            if (terrain.Holds(at) && !IsTaken(at) && !IsOnWide(cell, cell.Wide.Count, at)
                && terrain.Map.DistanceToWay(at, false) > besidePaths)
                cell.Plants.Add(Stand(model, at, turn, scale, sort.sink));
        }
    }

    /// <summary>Chances that belong to a place.</summary>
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
