using System.Numerics;

namespace Game;

public partial class LabyrinthController
{
    public enum Direction
    {
        North = 0,
        South = 1,
        East = 2,
        West = 3,
    }

    public sealed class LabyrinthNode
    {
        public bool isWalkable;
    }

    public sealed class LabyrinthGrid
    {
        public readonly int width, height;
        public readonly LabyrinthNode[,] nodes;

        public LabyrinthGrid(int width, int height)
        {
            this.width = width;
            this.height = height;
            nodes = new LabyrinthNode[width, height];
            for (int x = 0; x < width; x++)
                for (int y = 0; y < height; y++)
                    nodes[x, y] = new();
        }

        /// <summary>Returns the walkable cells, column by column.</summary>
        public IEnumerable<(int X, int Y)> WalkableCells()
        {
            for (int x = 0; x < width; x++)
                for (int y = 0; y < height; y++)
                    if (nodes[x, y].isWalkable)
                        yield return (x, y);
        }

        public bool IsInBounds((int X, int Y) cell) => cell.X >= 0 && cell.Y >= 0 && cell.X < width && cell.Y < height;

        /// <summary>Returns how many of the four neighboring cells are walkable, and how many aren't. Cells outside the grid count as neither.</summary>
        private (int Walkable, int Blocked) CountNeighbors(int x, int y)
        {
            int walkable = 0, blocked = 0;
            foreach (var direction in directions)
                if (GetNeighbor((x, y), direction) is var next && IsInBounds(next))
                    (walkable, blocked) = nodes[next.X, next.Y].isWalkable ? (walkable + 1, blocked) : (walkable, blocked + 1);
            return (walkable, blocked);
        }

        public bool IsEndOfPath(int x, int y) => CountNeighbors(x, y).Walkable == 1;

        public bool IsSpecialRewardPosition(int x, int y) =>
            CountNeighbors(x, y) is var (walkable, blocked) && (walkable > 1 || walkable == 1 && blocked >= 2 || blocked == 2);
    }

    public sealed class LabyrinthFloor(int width, int height)
    {
        public readonly LabyrinthGrid grid = new(width, height);
    }

    internal static readonly Direction[] directions = Enum.GetValues<Direction>();

    public static (int X, int Y) GetNeighbor((int X, int Y) cell, Direction direction) => direction switch
    {
        Direction.North => (cell.X, cell.Y + 1),
        Direction.South => (cell.X, cell.Y - 1),
        Direction.East => (cell.X + 1, cell.Y),
        _ => (cell.X - 1, cell.Y),
    };

    /// <summary>
    /// Layout of a level: its tiles, the hero's starting point, the boss's platform, and places for chests. It doesn't need a scene. The floors are stacked
    /// like terraces, so the hero can only walk on the highest tile of each cell.
    /// </summary>
    public sealed class ActiveLabyrinth
    {
        private const int MinCells = 300, BossAreaRadius = 8;
        private const float TurnChance = 0.35f, PlatformRadius = 7.5f, PlatformRing = 7, StartClearance = 3;

        public readonly float tileSize;
        public readonly int width, height, floorCount;
        public readonly LabyrinthEnvironment environment;

        /// <summary>The floors, from bottom to top.</summary>
        public readonly LabyrinthFloor[] floors;

        /// <summary>Lowest and highest floor with a tile, for each cell that has any. All floors between them are filled with tiles as well.</summary>
        public readonly Dictionary<(int X, int Y), (int Low, int High)> columns = [];

        /// <summary>Number of cells on all floors, including those that are covered by a higher floor.</summary>
        public int maxWalkableNodes;

        public Vector3 playerStartPos, bossPosition;

        /// <summary>Where the path to the boss begins.</summary>
        public Vector3 bossCheckpointPos;

        public readonly List<Vector3> treasureChestPositions = [], rewardPositions = [];

        /// <summary>Cells between <see cref="bossCheckpointPos"/> and the platform.</summary>
        public readonly List<(int X, int Y)> wayToBoss = [];

        /// <summary>
        /// Tells arrows where the hero can go. He can climb blocks of any height, but he can't cross gaps or reach blocks that float above him.
        /// </summary>
        public readonly RouteMap ways;

        public ActiveLabyrinth(float tileSize, int width, int height, int floorCount, LabyrinthEnvironment environment, int walkSteps)
        {
            this.tileSize = tileSize;
            this.width = width;
            this.height = height;
            this.floorCount = floorCount;
            this.environment = environment;
            floors = new LabyrinthFloor[floorCount];
            (int, int)? last = null;
            for (int floor = 0; floor < floorCount; floor++)
            {
                floors[floor] = new(width, height);
                GenerateWalkableLayout(floors[floor].grid, walkSteps, last);
                foreach (var cell in floors[floor].grid.WalkableCells())
                {
                    AddTile(cell, floor);
                    maxWalkableNodes++;
                    // The next floor starts at the last cell of this one.
                    last = cell;
                    for (int lowerFloor = 0; lowerFloor < floor; lowerFloor++)
                        floors[lowerFloor].grid.nodes[cell.X, cell.Y].isWalkable = false;
                }
            }
            AddBossArea();
            playerStartPos = FindStart();
            DecideRewardAndTreasurePositions();
            ways = MapWays();
        }

        private RouteMap MapWays()
        {
            int perCell = (int)(tileSize / RouteMap.Square), left = columns.Keys.Min(static cell => cell.X), bottom = columns.Keys.Min(static cell => cell.Y);
            var sheet = new Texture(
                (columns.Keys.Max(static cell => cell.X) - left + 1) * perCell, (columns.Keys.Max(static cell => cell.Y) - bottom + 1) * perCell, gray: true);
            for (int i = 0; i < sheet.Pixels.Length; i++)
            {
                int x = i % sheet.Width, y = i / sheet.Width;
                if (ColumnAt(x, y) is not { } here)
                    continue;
                int toRight = IsStep(here, ColumnAt(x + 1, y)) ? RouteMap.ToRight : 0;
                int toAbove = IsStep(here, ColumnAt(x, y + 1)) ? RouteMap.ToAbove : 0;
                sheet.Pixels[i] = (byte)(toRight + toAbove);
            }
            return new(sheet, (new Vector2(left, bottom) - new Vector2(0.5f)) * tileSize);

            (int Low, int High)? ColumnAt(int x, int y) => columns.TryGetValue((left + x / perCell, bottom + y / perCell), out var column) ? column : null;

            // The hero can climb between neighboring cells, unless the tiles of one float above those of the other. Then there is no wall to climb.
            static bool IsStep((int Low, int High) here, (int Low, int High)? next) =>
                next is var (low, high) && low <= here.High + 1 && here.Low <= high + 1;
        }

        /// <summary>Returns the center of a tile's upper side.</summary>
        public Vector3 PointOf((int X, int Y) cell, int floor) => new Vector3(cell.X, floor, cell.Y) * tileSize;

        /// <summary>Returns a position, moved to the top of the highest tile there. If there is no tile, its height stays the same.</summary>
        public Vector3 OnTop(Vector3 position) => columns.TryGetValue(CellAt(position), out var column) ? position.WithY(column.High * tileSize) : position;

        public (int X, int Y) CellAt(Vector3 position) => ((int)MathF.Round(position.X / tileSize), (int)MathF.Round(position.Z / tileSize));

        /// <summary>Returns whether a position is on the boss's platform.</summary>
        public bool IsOnPlatform(Vector3 position) => CellAt(position - bossPosition) is var (x, y) && new Vector2(x, y).Length() < PlatformRadius;

        /// <summary>Returns whether there are no tiles within a number of cells.</summary>
        public bool IsFarFrom((int X, int Y) cell, int cells)
        {
            for (int x = -cells; x <= cells; x++)
                for (int y = -cells; y <= cells; y++)
                    if (columns.ContainsKey((cell.X + x, cell.Y + y)))
                        return false;
            return true;
        }

        private void AddTile((int X, int Y) cell, int floor) =>
            columns[cell] = columns.TryGetValue(cell, out var column) ? (Math.Min(column.Low, floor), Math.Max(column.High, floor)) : (floor, floor);

        /// <summary>
        /// Creates a floor by a random walk that never visits a cell twice. If the floor is too small, additional walks start at random cells of the floor.
        /// </summary>
        private static void GenerateWalkableLayout(LabyrinthGrid grid, int walkSteps, (int X, int Y)? lastPosition)
        {
            var cells = new List<(int X, int Y)>();
            var start = lastPosition ?? (Rng.Index(grid.width), Rng.Index(grid.height));
            do
            {
                Walk(start);
                start = Rng.Pick(cells);
            }
            while (cells.Count < MinCells);

            void Walk((int X, int Y) at)
            {
                Enter(at);
                var direction = Rng.Pick(directions);
                for (int step = 0; step < walkSteps; step++)
                {
                    if (Rng.Value < TurnChance)
                        direction = Rng.Pick(directions);
                    var next = GetNeighbor(at, direction);
                    if (!grid.IsInBounds(next) || grid.nodes[next.X, next.Y].isWalkable)
                        direction = Rng.Pick(directions);
                    else
                        Enter(at = next);
                }
            }

            void Enter((int X, int Y) cell)
            {
                grid.nodes[cell.X, cell.Y].isWalkable = true;
                cells.Add(cell);
            }
        }

        /// <summary>Returns the hero's starting point: a cell on the lowest floor that isn't completely covered by higher tiles.</summary>
        private Vector3 FindStart()
        {
            for (int floor = 0; floor < floorCount; floor++)
                foreach (var cell in floors[floor].grid.WalkableCells())
                    // Skip cells that the path to the boss has covered.
                    if (columns[cell].High == floor)
                        return PointOf(cell, floor) + new Vector3(0, 0.1f, 0);
            return default;
        }

        private void DecideRewardAndTreasurePositions()
        {
            for (int floor = 0; floor < floorCount; floor++)
            {
                var grid = floors[floor].grid;
                foreach (var (x, y) in grid.WalkableCells())
                {
                    var point = PointOf((x, y), floor);
                    if (Vector3.Distance(point, playerStartPos) < StartClearance * tileSize)
                        continue;
                    if (grid.IsEndOfPath(x, y))
                        treasureChestPositions.Add(point);
                    else if (grid.IsSpecialRewardPosition(x, y))
                        rewardPositions.Add(point);
                }
            }
        }

        /// <summary>Adds a round platform for the boss next to the grid, at the height of the top floor.</summary>
        private void AddBossArea()
        {
            int top = floorCount - 1;
            // Use whole cells. The ground only continues from tile to tile if all tiles are on the same grid.
            (int X, int Y) middle = Rng.Index(4) switch
            {
                0 => (-BossAreaRadius, Rng.Whole(0, height)),
                1 => (width + BossAreaRadius, Rng.Whole(0, height)),
                2 => (Rng.Whole(0, width), height + BossAreaRadius),
                _ => (Rng.Whole(0, width), -BossAreaRadius),
            };
            bossPosition = PointOf(middle, top);
            var ring = new List<(int X, int Y)>();
            for (int i = -BossAreaRadius; i <= BossAreaRadius; i++)
                for (int j = -BossAreaRadius; j <= BossAreaRadius; j++)
                {
                    float distance = new Vector2(i, j).Length();
                    if (distance >= PlatformRadius)
                        continue;
                    AddTile((middle.X + i, middle.Y + j), top);
                    if (MathF.Abs(distance - PlatformRing) < 0.5f)
                        ring.Add((middle.X + i, middle.Y + j));
                }
            CreatePathToNearestBossOuterTile(ring);
        }

        private void CreatePathToNearestBossOuterTile(List<(int X, int Y)> ring)
        {
            int top = floorCount - 1;
            float nearest = float.MaxValue;
            ((int, int) From, int Floor, (int, int) To) path = default;
            for (int floor = 0; floor < floorCount; floor++)
                foreach (var cell in floors[floor].grid.WalkableCells())
                    foreach (var outer in ring)
                        if (Vector3.DistanceSquared(PointOf(cell, floor), PointOf(outer, top)) is var distance && distance < nearest)
                        {
                            nearest = distance;
                            path = (cell, floor, outer);
                        }
            CreatePathBetweenPoints(path.From, path.Floor, path.To, top);
            bossCheckpointPos = OnTop(PointOf(path.From, path.Floor));
        }

        /// <summary>Adds a path that ends next to the platform, and stacks tiles there until the hero can climb up.</summary>
        private void CreatePathBetweenPoints((int X, int Y) at, int floor, (int X, int Y) end, int endFloor)
        {
            const int maxClimb = 2;
            while (Math.Abs(at.X - end.X) + Math.Abs(at.Y - end.Y) > 1)
            {
                if (Math.Abs(at.X - end.X) > Math.Abs(at.Y - end.Y))
                    at.X += Math.Sign(end.X - at.X);
                else
                    at.Y += Math.Sign(end.Y - at.Y);
                wayToBoss.Add(at);
                if (columns.TryGetValue(at, out var column) && column.High >= floor - maxClimb)
                    floor = column.High;
                else
                    AddTile(at, floor);
            }
            while (Math.Abs(floor - endFloor) > 1)
                AddTile(at, floor += Math.Sign(endFloor - floor));
        }
    }
}
