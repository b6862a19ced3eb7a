using System.Diagnostics;
using System.Numerics;

namespace Engine;

/// <summary>
/// Everything that grows in one land of the terrain. The positions are the same every time, and avoid paths and other objects.
/// Objects are only created near the camera's view.
/// <code>
/// &lt;Vegetation land="Gloomwood"&gt;
///   &lt;sorts&gt;
///     &lt;Trees models="GloomPine, GloomTree" apart="4.5" share="0.8" besidePaths="2.4" solid="0.4"/&gt;
///     &lt;Rocks models="Boulder, MossyRock" apart="3" rise="3..16"/&gt;
///   &lt;/sorts&gt;
/// &lt;/Vegetation&gt;
/// </code>
/// </summary>
public sealed class Vegetation : Component
{
    /// <summary>Width in units of the squares whose plants are created and removed together.</summary>
    private const float CellSize = 20;

    /// <summary>
    /// In units: distance from the hero to the center of the visible area, radius in which plants are created, and additional distance after which they are
    /// removed.
    /// </summary>
    private const float ForwardOffset = 34, Range = 92, ExtraRange = 24;

    private const double MillisecondsAFrame = 2;

    internal static readonly List<Vegetation> Active = [];

    private sealed class Cell(Vector2 middle, Plant[] plants)
    {
        public Vector2 Middle => middle;
        public Plant[] Plants => plants;
        public SceneObject? Shown;
    }

    private Cell[] cells = [];

    /// <summary>All plants, shown or not: the center of each square and the plants in it.</summary>
    internal IEnumerable<(Vector2 Middle, Plant[] Plants)> Sown => cells.Select(static cell => (cell.Middle, cell.Plants));
    private Vector2 seenFrom = new(float.MaxValue);
    private bool isComplete;

    /// <summary>Key of the land. The plants grow wherever the ground belongs to it.</summary>
    public string Land { get; set; } = "";

    public List<VegetationKind> Sorts { get; set; } = [];

    public int Seed { get; set; } = 1;

    protected override void Created()
    {
        Active.Add(this);
        foreach (string model in Sorts.SelectMany(static sort => sort.AllModels).Distinct())
            Models.ReadAhead(model);
    }

    protected override void Destroyed() => Active.Remove(this);

    /// <summary>Finds the positions of all plants. Call this after everything else has been placed.</summary>
    /// <param name="takenCells">Squares that are already occupied (see <see cref="VegetationPlacer.TakenBy"/>).</param>
    /// <param name="stamps">Receives the shade of all plants.</param>
    internal void Sow(Terrain terrain, HashSet<(int, int)> takenCells, List<GroundMap.Stamp> stamps)
    {
        cells = [.. new VegetationPlacer(this, terrain, takenCells).Sow(CellSize, stamps).Select(static cell => new Cell(cell.Middle, cell.Plants))];
        if (cells.Length == 0)
            Log.Warning($"{Name} can't place any plants, because the terrain has no suitable ground of the land \"{Land}\".");
        seenFrom = new(float.MaxValue);
        isComplete = false;
    }

    protected override void Frame()
    {
        const float minMovement = 4, teleportDistance = 30;
        if (cells.Length == 0 || FindFocus() is not { } focus)
            return;
        float movedDistance = Vector2.Distance(focus, seenFrom);
        if (isComplete && movedDistance < minMovement)
            return;
        long begin = Stopwatch.GetTimestamp();
        isComplete = true;
        foreach (var cell in cells)
        {
            float distance = Vector2.Distance(cell.Middle, focus);
            if (cell.Shown is not null && distance > Range + ExtraRange)
            {
                cell.Shown.Destroy();
                cell.Shown = null;
            }
            else if (cell.Shown is null && distance < Range)
            {
                // Continue in the next frame if this takes too long, except after a teleport.
                if (movedDistance < teleportDistance && Stopwatch.GetElapsedTime(begin).TotalMilliseconds > MillisecondsAFrame)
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
        var hero = (CameraRig.Hero.OrNull() ?? CameraRig.Shown?.Follow.OrNull())?.Position
            ?? camera.Transform.Position + camera.Transform.Forward * camera.Focus;
        var position = Transform.InversePoint(hero + camera.Transform.Forward.Flat().Unit() * ForwardOffset);
        return new(position.X, position.Z);
    }

    private SceneObject Show(Cell cell)
    {
        var root = SceneObject.Create("Growth", Transform);
        foreach (var plant in cell.Plants)
        {
            var thing = Scenery.Put(root.Transform, plant.Model, Transform.Point(plant.At), plant.Turn, plant.Scale, plant.Solid);
            if (plant.Up != Vector3.UnitY)
                thing.Transform.Rotation = Rotations.Between(Vector3.UnitY, plant.Up) * thing.Transform.Rotation;
            if (plant.Lamp is { } shining)
            {
                var lamp = SceneObject.Create("Light", thing.Transform);
                lamp.Transform.LocalPosition = new(0, 1.2f, 0);
                var light = lamp.Add<PointLight>();
                light.Range = shining.light;
                light.Intensity = 2.4f;
                light.Color = shining.lightColor;
            }
        }
        return root;
    }
}
