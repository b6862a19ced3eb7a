using System.Numerics;

namespace Game;

/// <summary>
/// Lowers walls that hide the hero or the ground around him, and raises them again afterward. Only their appearance changes, not their colliders.
/// </summary>
/// <param name="level">The level. Its tiles must be added with <see cref="Add"/>.</param>
public sealed class LabyrinthWalls(LabyrinthController.ActiveLabyrinth level)
{
    private const float StumpHeight = 0.5f, SinkSeconds = 0.22f, MinCutSpeed = 12, CutSpeedFactor = 7;

    /// <summary>
    /// Height at which walls are cut off above the feet of a climbing hero. Lower down, he would seem to hang in the air behind the wall that he climbs.
    /// </summary>
    private const float ChestHeight = 1;

    /// <summary>Seconds until a lowered wall rises again after it has last been in the way.</summary>
    private const float RiseDelay = 0.5f;

    private readonly Dictionary<(int X, int Y), Column> columns = [];
    private readonly List<Column> moved = [];
    private readonly Queue<(int X, int Y)> open = [];
    private readonly HashSet<(int X, int Y)> visited = [];

    /// <summary>`floor` is the height of the ground below the hero. Walls in the way are currently cut off at `cut`, which approaches `wantedCut`.</summary>
    private float floor, cut, wantedCut;
    private float maxTop = float.MinValue;
    private Vector3 hero, eye, right, forward;
    private bool isClimbing;

    private sealed class Column
    {
        /// <summary>Tiles of the column, from bottom to top.</summary>
        public readonly List<LabyrinthTile> Tiles = [];
        public double LoweredUntil;

        /// <summary>How far the wall has been lowered, from 0 to 1.</summary>
        public float Sunk;
        public float Top;
        public MeshRenderer? Lid;
    }

    /// <summary>Adds a tile. Tiles of the same column must be added from bottom to top.</summary>
    public void Add(LabyrinthTile tile)
    {
        var cell = level.CellAt(tile.Transform.Position);
        if (!columns.TryGetValue(cell, out var column))
            columns[cell] = column = new();
        column.Tiles.Add(tile);
        column.Top = tile.Transform.Position.Y;
        maxTop = MathF.Max(maxTop, column.Top);
    }

    /// <summary>Returns the highest tile at a position.</summary>
    public LabyrinthTile TileAt(Vector3 position) => columns[level.CellAt(position)].Tiles[^1];

    /// <summary>Finds the walls that hide the hero or the ground around him.</summary>
    /// <param name="isClimbing">Whether the hero is climbing. Walls then stay visible up to his chest, including the one that he climbs.</param>
    /// <param name="covering">Tiles between the camera and the hero.</param>
    public void Look(Transform camera, Vector3 hero, bool isClimbing, IEnumerable<LabyrinthTile> covering)
    {
        // The lowest blocks end at `minFloor`. If the hero has fallen below them, walls are hidden completely.
        const float gripDepth = 0.4f, kneeHeight = 0.5f, headHeight = 1.7f, minFloor = -4, maxDepthInTile = 1;
        this.hero = hero;
        this.isClimbing = isClimbing;
        eye = camera.Position;
        right = camera.Right.Flat().Unit();
        forward = camera.Forward.Flat().Unit();
        floor = !isClimbing && columns.TryGetValue(level.CellAt(hero), out var heroColumn) && hero.Y > heroColumn.Top - maxDepthInTile
            ? heroColumn.Top
            : MathF.Max(hero.Y - gripDepth, minFloor);
        wantedCut = floor + StumpHeight;
        foreach (var tile in covering)
            Lower(columns[level.CellAt(tile.Transform.Position)]);
        ClearSight(hero + new Vector3(0, kneeHeight, 0));
        ClearSight(hero + new Vector3(0, headHeight, 0));
        ClearFloor();
        ClearForeground();
    }

    /// <summary>Returns how far a cell is from the hero on the screen: to either side, and upward.</summary>
    private (float Sideways, float Up) DistanceOnScreen((int X, int Y) cell)
    {
        var from = new Vector3(cell.X, 0, cell.Y) * level.tileSize - hero;
        return (MathF.Abs(Vector3.Dot(from, right)), Vector3.Dot(from, forward));
    }

    /// <summary>Lowers walls that hide ground to which the hero can walk.</summary>
    private void ClearFloor()
    {
        const float maxSideways = 9, maxUp = 18, minUp = -9, cornerOffset = 1.3f, sightHeight = 0.4f, maxStep = 0.1f;
        visited.Clear();
        Visit(level.CellAt(hero));
        while (open.TryDequeue(out var cell))
        {
            var middle = new Vector3(cell.X * level.tileSize, floor + sightHeight, cell.Y * level.tileSize);
            ClearSight(middle + new Vector3(cornerOffset, 0, cornerOffset));
            ClearSight(middle + new Vector3(cornerOffset, 0, -cornerOffset));
            ClearSight(middle + new Vector3(-cornerOffset, 0, cornerOffset));
            ClearSight(middle + new Vector3(-cornerOffset, 0, -cornerOffset));
            foreach (var direction in LabyrinthController.directions)
                Visit(LabyrinthController.GetNeighbor(cell, direction));
        }

        void Visit((int X, int Y) cell)
        {
            if (columns.TryGetValue(cell, out var column) && MathF.Abs(column.Top - floor) < maxStep
                && DistanceOnScreen(cell) is { Sideways: <= maxSideways, Up: >= minUp and <= maxUp } && visited.Add(cell))
                open.Enqueue(cell);
        }
    }

    private void ClearSight(Vector3 position)
    {
        var step = (eye - position).Unit();
        for (int remaining = (int)Vector3.Distance(eye, position); remaining > 0 && position.Y < maxTop; remaining--)
            if (columns.TryGetValue(level.CellAt(position += step), out var column) && column.Top > position.Y)
                Lower(column);
    }

    /// <summary>Lowers high walls near the camera. Otherwise they would fill the lower half of the screen.</summary>
    private void ClearForeground()
    {
        const int searchRadius = 7;
        const float maxUp = -2, maxSideways = 12, clearShare = 0.45f;
        var (x, y) = level.CellAt(hero);
        float slope = (eye.Y - floor) / MathF.Max(1, (eye - hero).Flat().Length());
        for (int i = x - searchRadius; i <= x + searchRadius; i++)
            for (int k = y - searchRadius; k <= y + searchRadius; k++)
                if (DistanceOnScreen((i, k)) is { Sideways: < maxSideways, Up: <= maxUp and var up } && columns.TryGetValue((i, k), out var column)
                    && column.Top > floor - clearShare * up * slope)
                    Lower(column);
    }

    private void Lower(Column column)
    {
        const float maxUnloweredHeight = 1;
        if (column.Top <= floor + maxUnloweredHeight)
            return;
        if (column is { Sunk: 0, LoweredUntil: 0 })
            moved.Add(column);
        column.LoweredUntil = Time.Now + RiseDelay;
    }

    /// <summary>Moves the walls. Call this once per frame.</summary>
    public void Move(Vector3 hero)
    {
        this.hero = hero;
        if (isClimbing)
            wantedCut = hero.Y + ChestHeight;
        // Cut faster over long distances. Otherwise a falling hero would disappear behind walls that were low enough before.
        float step = MathF.Max(MinCutSpeed, MathF.Abs(wantedCut - cut) * CutSpeedFactor) * Time.Step;
        cut = moved.Count == 0 ? wantedCut : cut + Math.Clamp(wantedCut - cut, -step, step);
        for (int i = moved.Count - 1; i >= 0; i--)
        {
            var column = moved[i];
            column.Sunk = Maths.Clamp01(column.Sunk + (column.LoweredUntil > Time.Now ? Time.Step : -Time.Step) / SinkSeconds);
            Show(column);
            if (column.Sunk > 0 || column.LoweredUntil > Time.Now)
                continue;
            column.LoweredUntil = 0;
            moved.RemoveAt(i);
        }
    }

    private void Show(Column column)
    {
        float height = float.Lerp(column.Top, MathF.Min(cut, column.Top), column.Sunk * column.Sunk * (3 - 2 * column.Sunk));
        foreach (var tile in column.Tiles)
            tile.ShowUpTo(height);
        // If the whole column floats above the cut, nothing of it remains visible. A lid would then hang in the air.
        bool isCut = height < column.Top && height > column.Tiles[0].Transform.Position.Y - level.tileSize;
        if (column.Lid is null && isCut)
            column.Lid = Templates.Get("LabyrinthLid")!.Instantiate(column.Tiles[0].Transform).Get<MeshRenderer>();
        if (column.Lid is not { } lid)
            return;
        lid.Object.Active = isCut;
        lid.Transform.Position = column.Tiles[0].Transform.Position.WithY(height);
        lid.Tint = column.Tiles[^1].blockPart.Tint;
    }

    /// <summary>
    /// Returns whether an object must be hidden because the wall below it has been lowered. Otherwise it would float in front of the camera. Objects near the
    /// hero are never hidden, because he may be climbing this wall.
    /// </summary>
    public bool Hides(Vector3 foot)
    {
        const float minSunk = 0.5f, minHeight = 1, heroRadius = 1.4f;
        return moved.Count > 0 && columns.TryGetValue(level.CellAt(foot), out var column) && column.Sunk > minSunk && foot.Y > cut + minHeight
            && (foot - hero).Flat().LengthSquared() > heroRadius * heroRadius;
    }
}
