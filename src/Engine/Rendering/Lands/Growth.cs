using System.Diagnostics;
using System.Numerics;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>One sort of things that grow or lie in a land: trees, rocks below cliffs, grass, what lines the ways.</summary>
[Authored]
public sealed class GrowthSort
{
    /// <summary>Models below <c>content/models</c>; one named twice comes twice as often.</summary>
    public string[] models = [];

    /// <summary>Width of the squares of which each holds one at most.</summary>
    public float apart = 4;

    /// <summary>How many of the squares hold one, 0 to 1.</summary>
    public float share = 1;

    /// <summary>Less than 1 gathers them in groves: so much of the land has any.</summary>
    public float groves = 1;

    /// <summary>Room kept beside ways and clearings.</summary>
    public float besidePaths = 1;

    /// <summary>Not farther from the edge of a way or clearing than this; 0 grows everywhere.</summary>
    public float within;

    /// <summary>Planted, not grown: they stand in rows and all look south-east, where the camera is.</summary>
    public bool inRows;

    /// <summary>They shine so far, in this colour; the nearest few light the ground.</summary>
    public float light;
    public Color lightColor = new(1, 0.7f, 0.3f);

    /// <summary>Low plants also grow in clearings.</summary>
    public bool inClearings;

    /// <summary>Nothing grows lower: keeps trees out of the water.</summary>
    public float lowest = float.MinValue;

    /// <summary>Nor higher: rocks on a cliff stay below its edge.</summary>
    public float highest = float.MaxValue;

    /// <summary>How much the land rises over six units. From 3 on it is too steep for trees.</summary>
    public Spread rise = new(0, 3);

    public Spread scale = new(0.8f, 1.25f);

    /// <summary>Radius of an upright collider at scale 1; 0 can be walked through.</summary>
    public float solid;

    public float sink = 0.08f;
}

/// <summary>
/// Everything that grows by itself in one land of the terrain, however large that is: at the same places at every start, never on ways, and not on what stands there.
/// Only what the camera may see is there.
/// <code>
/// &lt;Growth land="Gloomwood"&gt;
///   &lt;sorts&gt;
///     &lt;Trees models="GloomPine, GloomTree" apart="4.5" share="0.8" besidePaths="2.4" solid="0.4"/&gt;
///     &lt;Rocks models="Boulder, MossyRock" apart="3" rise="3..16"/&gt;
///   &lt;/sorts&gt;
/// &lt;/Growth&gt;
/// </code>
/// </summary>
public sealed class Growth : Component
{
    /// <summary>Width of the squares that come and go as a whole.</summary>
    private const float CellSize = 20;

    /// <summary>The camera looks this far past the hero, and what lies so far from there is shown.</summary>
    private const float Ahead = 34, Reach = 92, Slack = 24;

    private const double MillisecondsAFrame = 2;

    internal static readonly List<Growth> Active = [];

    private readonly record struct Plant(Vector3 At, float Turn, float Scale, string Model, GrowthSort Sort);

    private sealed class Cell(Vector2 middle, Plant[] plants)
    {
        public Vector2 Middle => middle;
        public Plant[] Plants => plants;
        public SceneObject? Shown;
    }

    private Cell[] cells = [];
    private Vector2 seenFrom = new(float.MaxValue);
    private bool isComplete;

    /// <summary>The land's file; it grows wherever the terrain is painted in it.</summary>
    public string Land { get; set; } = "";

    public List<GrowthSort> Sorts { get; set; } = [];

    public int Seed { get; set; } = 1;

    protected override void Created()
    {
        Active.Add(this);
        foreach (string model in Sorts.SelectMany(static sort => sort.models).Distinct())
            Models.ReadAhead(model);
    }

    protected override void Destroyed() => Active.Remove(this);

    internal static void Reset() => Active.Clear();

    /// <summary>The squares of one unit on which things stand.</summary>
    internal static HashSet<(int, int)> TakenBy(List<GroundMap.Stamp> stands)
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

    /// <summary>Finds all places. By now everything else stands.</summary>
    /// <param name="taken">Where something stands already (<see cref="TakenBy"/>).</param>
    /// <param name="stamps">Gets the shade of all that grows.</param>
    internal void Sow(Terrain terrain, HashSet<(int, int)> taken, List<GroundMap.Stamp> stamps)
    {
        var feet = Sorts.SelectMany(static sort => sort.models).Distinct().ToDictionary(static model => model, static model => RestingMeshes.Get(model) is { } mesh ? Footprint.Of(mesh) : null);
        int across = (int)MathF.Ceiling(terrain.Size.X / CellSize), along = (int)MathF.Ceiling(terrain.Size.Y / CellSize);
        var corner = terrain.Middle - terrain.Size / 2;
        var found = new (Cell? Cell, List<GroundMap.Stamp> Stamps)[across * along];
        Parallel.For(0, found.Length, i =>
        {
            var low = corner + new Vector2(i % across, i / across) * CellSize;
            if (!terrain.MayHave(Land, low, low + new Vector2(CellSize)))
                return;
            var plants = new List<Plant>();
            var shades = new List<GroundMap.Stamp>();
            foreach (var sort in Sorts)
                Sow(terrain, sort, low, taken, plants);
            foreach (var plant in plants)
                if (feet[plant.Model] is { } foot)
                    shades.Add(foot.Stamp(new(plant.At.X, plant.At.Z), plant.Turn, plant.Scale));
            if (plants.Count > 0)
                found[i] = (new(low + new Vector2(CellSize / 2), [.. plants]), shades);
        });
        cells = [.. found.Select(static each => each.Cell).OfType<Cell>()];
        foreach (var (cell, shades) in found)
            if (cell is not null)
                stamps.AddRange(shades);
        if (cells.Length == 0)
            Log.Warning($"{Name} finds no place in the land \"{Land}\".");
        (seenFrom, isComplete) = (new(float.MaxValue), false);
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private void Sow(Terrain terrain, GrowthSort sort, Vector2 low, HashSet<(int, int)> taken, List<Plant> plants)
    {
        const float around = 3, groveSize = 17;
        int salt = Seed * 31 + Sorts.IndexOf(sort) * 7, firstOfSort = plants.Count;
        int left = (int)MathF.Ceiling(low.X / sort.apart), bottom = (int)MathF.Ceiling(low.Y / sort.apart);
        for (int x = left; x * sort.apart < low.X + CellSize; x++)
            for (int z = bottom; z * sort.apart < low.Y + CellSize; z++)
            {
                var random = new Chance(x, z, salt);
                if (random.Next() >= sort.share)
                    continue;
                float loose = sort.inRows ? 0 : 0.7f;
                var at = new Vector2(x + (random.Next() - 0.5f) * loose, z + (random.Next() - 0.5f) * loose) * sort.apart;
                if (!terrain.Holds(at))
                    continue;
                float rarity = random.Next();
                if (taken.Contains(((int)MathF.Floor(at.X), (int)MathF.Floor(at.Y))))
                    continue;
                if (sort.groves < 1 && Surveyor.Noise(at / groveSize, salt) > sort.groves * (0.7f + 0.6f * random.Next()))
                    continue;
                float beside = terrain.Map.DistanceToWay(at, !sort.inClearings), height = terrain.Map.HeightAt(at);
                if (beside < sort.besidePaths || sort.within > 0 && beside > sort.within || height < sort.lowest || height > sort.highest)
                    continue;
                float east = terrain.Map.HeightAt(at + new Vector2(around, 0)), west = terrain.Map.HeightAt(at - new Vector2(around, 0));
                float north = terrain.Map.HeightAt(at + new Vector2(0, around)), south = terrain.Map.HeightAt(at - new Vector2(0, around));
                float rise = MathF.Max(MathF.Max(east, west), MathF.Max(north, south)) - MathF.Min(height, MathF.Min(MathF.Min(east, west), MathF.Min(north, south)));
                // The shares of all regions come last, for they take longest.
                if (rise < sort.rise.Min || rise > sort.rise.Max || terrain.ShareOf(Land, at) <= rarity)
                    continue;
                float scale = float.Lerp(sort.scale.Min, sort.scale.Max, random.Next());
                // Trees and rocks leave room for those that were there before them.
                if (sort.solid > 0 && plants.Take(firstOfSort).Any(other => other.Sort.solid > 0 && Vector2.Distance(new(other.At.X, other.At.Z), at) < (other.Sort.solid + sort.solid) * 2))
                    continue;
                plants.Add(new(new(at.X, height - sort.sink * scale, at.Y), sort.inRows ? 135 : random.Next() * 360, scale, sort.models[(int)(random.Next() * sort.models.Length)], sort));
            }
    }

    protected override void Frame()
    {
        const float step = 4, jump = 30;
        if (cells.Length == 0 || FindFocus() is not { } focus)
            return;
        float moved = Vector2.Distance(focus, seenFrom);
        if (isComplete && moved < step)
            return;
        long begin = Stopwatch.GetTimestamp();
        isComplete = true;
        foreach (var cell in cells)
        {
            float far = Vector2.Distance(cell.Middle, focus);
            if (cell.Shown is not null && far > Reach + Slack)
            {
                cell.Shown.Destroy();
                cell.Shown = null;
            }
            else if (cell.Shown is null && far < Reach)
            {
                // Who has jumped sees everything at once.
                if (moved < jump && Stopwatch.GetElapsedTime(begin).TotalMilliseconds > MillisecondsAFrame)
                    isComplete = false;
                else
                    cell.Shown = Show(cell);
            }
        }
        if (isComplete)
            seenFrom = focus;
    }

    private Vector2? FindFocus()
    {
        if (GameCamera.World.OrNull() is not { } camera)
            return null;
        var hero = (CameraRig.Hero.OrNull() ?? CameraRig.Shown?.Follow.OrNull())?.Position ?? camera.Transform.Position + camera.Transform.Forward * camera.Focus;
        var place = Transform.InversePoint(hero + camera.Transform.Forward.Flat().Unit() * Ahead);
        return new(place.X, place.Z);
    }

    private SceneObject Show(Cell cell)
    {
        var root = SceneObject.Create("Growth", Transform);
        foreach (var plant in cell.Plants)
        {
            var thing = Scenery.Put(root.Transform, plant.Model, Transform.Point(plant.At), plant.Turn, plant.Scale, plant.Sort.solid);
            if (plant.Sort.light > 0)
            {
                var lamp = SceneObject.Create("Light", thing.Transform);
                lamp.Transform.LocalPosition = new(0, 1.2f, 0);
                var light = lamp.Add<PointLight>();
                (light.Range, light.Intensity, light.Color) = (plant.Sort.light, 2.4f, plant.Sort.lightColor);
            }
        }
        return root;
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
