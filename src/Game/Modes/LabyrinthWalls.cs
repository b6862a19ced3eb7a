using System.Numerics;

namespace Game;

/// <summary>
/// Walls that hide the ground on which the hero can go sink to a stump, and rise again behind him. Only what is seen moves, never what he runs into.
/// </summary>
/// <param name="level">Its columns are told tile by tile.</param>
public sealed class LabyrinthWalls(LabyrinthController.ActiveLabyrinth level)
{
    private const float Stump = 0.5f, SinkSeconds = 0.22f, FloorPace = 12, FallPace = 7;

    /// <summary>Seconds after nobody has asked for it any more.</summary>
    private const float RiseDelay = 0.5f;

    private readonly Dictionary<(int X, int Y), Column> columns = [];
    private readonly List<Column> moved = [];
    private readonly Queue<(int X, int Y)> open = [];
    private readonly HashSet<(int X, int Y)> visited = [];

    /// <summary>Where he stands, up to where walls sink now, and up to where they shall.</summary>
    private float floor, cut, wantedCut;
    private float highest = float.MinValue;
    private Vector3 hero, eye, right, ahead;

    private sealed class Column
    {
        /// <summary>From below to above.</summary>
        public readonly List<LabyrinthTile> Tiles = [];
        public double AskedUntil;

        /// <summary>From 0 to 1.</summary>
        public float Sunk;
        public float Top;
        public MeshRenderer? Lid;
    }

    /// <summary>Tiles of one column are told from below to above.</summary>
    public void Add(LabyrinthTile tile)
    {
        var cell = level.CellAt(tile.Transform.Position);
        if (!columns.TryGetValue(cell, out var column))
            columns[cell] = column = new();
        column.Tiles.Add(tile);
        column.Top = tile.Transform.Position.Y;
        highest = MathF.Max(highest, column.Top);
    }

    /// <summary>The tile on which one stands at a place.</summary>
    public LabyrinthTile TileAt(Vector3 place) => columns[level.CellAt(place)].Tiles[^1];

    /// <summary>Finds out which walls are in the way.</summary>
    /// <param name="isClimbing">Then the wall before him grows with him.</param>
    /// <param name="covering">Tiles between the eye and him.</param>
    public void Look(Transform camera, Vector3 hero, bool isClimbing, IEnumerable<LabyrinthTile> covering)
    {
        // Whoever has fallen floats below the blocks; there nothing is left of a wall.
        const float handhold = 0.4f, knee = 0.5f, head = 1.7f, deepest = -4, below = 1;
        (this.hero, eye, right, ahead) = (hero, camera.Position, camera.Right.Flat().Unit(), camera.Forward.Flat().Unit());
        floor = !isClimbing && columns.TryGetValue(level.CellAt(hero), out var own) && hero.Y > own.Top - below
            ? own.Top
            : MathF.Max(hero.Y - handhold, deepest);
        wantedCut = floor + Stump;
        foreach (var tile in covering)
            Ask(columns[level.CellAt(tile.Transform.Position)]);
        ClearSight(hero + new Vector3(0, knee, 0));
        ClearSight(hero + new Vector3(0, head, 0));
        ClearFloor();
        ClearForeground();
    }

    /// <summary>Beside him and before him in the picture.</summary>
    private (float Aside, float Up) InPicture((int X, int Y) cell)
    {
        var from = new Vector3(cell.X, 0, cell.Y) * level.tileSize - hero;
        return (MathF.Abs(Vector3.Dot(from, right)), Vector3.Dot(from, ahead));
    }

    /// <summary>All that he can reach on foot, as far as the picture shows it.</summary>
    private void ClearFloor()
    {
        const float aside = 9, up = 18, down = -9, corner = 1.3f, above = 0.4f, even = 0.1f;
        visited.Clear();
        Visit(level.CellAt(hero));
        while (open.TryDequeue(out var cell))
        {
            var middle = new Vector3(cell.X * level.tileSize, floor + above, cell.Y * level.tileSize);
            ClearSight(middle + new Vector3(corner, 0, corner));
            ClearSight(middle + new Vector3(corner, 0, -corner));
            ClearSight(middle + new Vector3(-corner, 0, corner));
            ClearSight(middle + new Vector3(-corner, 0, -corner));
            foreach (var direction in LabyrinthController.directions)
                Visit(LabyrinthController.GetNeighbor(cell, direction));
        }

        void Visit((int X, int Y) cell)
        {
            if (columns.TryGetValue(cell, out var column) && MathF.Abs(column.Top - floor) < even
                && InPicture(cell) is { Aside: <= aside, Up: >= down and <= up } && visited.Add(cell))
                open.Enqueue(cell);
        }
    }

    private void ClearSight(Vector3 place)
    {
        var step = (eye - place).Unit();
        for (int left = (int)Vector3.Distance(eye, place); left > 0 && place.Y < highest; left--)
            if (columns.TryGetValue(level.CellAt(place += step), out var column) && column.Top > place.Y)
                Ask(column);
    }

    /// <summary>High tops near the eye would fill the lower half of the picture.</summary>
    private void ClearForeground()
    {
        const int cells = 7;
        const float nearest = -2, aside = 12, share = 0.45f;
        var (x, y) = level.CellAt(hero);
        float slope = (eye.Y - floor) / MathF.Max(1, (eye - hero).Flat().Length());
        for (int i = x - cells; i <= x + cells; i++)
            for (int k = y - cells; k <= y + cells; k++)
                if (InPicture((i, k)) is { Aside: < aside, Up: <= nearest and var up } && columns.TryGetValue((i, k), out var column)
                    && column.Top > floor - share * up * slope)
                    Ask(column);
    }

    private void Ask(Column column)
    {
        const float step = 1;
        if (column.Top <= floor + step)
            return;
        if (column is { Sunk: 0, AskedUntil: 0 })
            moved.Add(column);
        column.AskedUntil = Time.Now + RiseDelay;
    }

    /// <summary>Once a frame.</summary>
    public void Move(Vector3 hero)
    {
        this.hero = hero;
        // Whoever falls far is not to vanish behind what was low enough before.
        float pace = MathF.Max(FloorPace, MathF.Abs(wantedCut - cut) * FallPace) * Time.Step;
        cut = moved.Count == 0 ? wantedCut : cut + Math.Clamp(wantedCut - cut, -pace, pace);
        for (int i = moved.Count - 1; i >= 0; i--)
        {
            var column = moved[i];
            column.Sunk = Maths.Clamp01(column.Sunk + (column.AskedUntil > Time.Now ? Time.Step : -Time.Step) / SinkSeconds);
            Show(column);
            if (column.Sunk > 0 || column.AskedUntil > Time.Now)
                continue;
            column.AskedUntil = 0;
            moved.RemoveAt(i);
        }
    }

    private void Show(Column column)
    {
        float height = float.Lerp(column.Top, MathF.Min(cut, column.Top), column.Sunk * column.Sunk * (3 - 2 * column.Sunk));
        foreach (var tile in column.Tiles)
            tile.ShowUpTo(height);
        bool isCut = height < column.Top;
        if (column.Lid is null && isCut)
            column.Lid = Templates.Get("LabyrinthLid")!.Instantiate(column.Tiles[0].Transform).Get<MeshRenderer>();
        if (column.Lid is not { } lid)
            return;
        lid.Object.Active = isCut;
        lid.Transform.Position = column.Tiles[0].Transform.Position.WithY(height);
        lid.Tint = column.Tiles[^1].blockPart.Tint;
    }

    /// <summary>Things on a wall that has made room would hang before the lens. The hero himself may be just climbing it.</summary>
    public bool Hides(Vector3 foot)
    {
        const float mostlySunk = 0.5f, above = 1, near = 1.4f;
        return moved.Count > 0 && columns.TryGetValue(level.CellAt(foot), out var column) && column.Sunk > mostlySunk && foot.Y > cut + above
            && (foot - hero).Flat().LengthSquared() > near * near;
    }
}
