using System.Numerics;

namespace Workshop;

/// <summary>Starts a level of the labyrinth directly, for tests: <c>--view LabyrinthTest --play "call Start Enter 3; click ReadyButton; …"</c>.</summary>
public sealed class LabyrinthGround : Component
{
    private readonly HashSet<(int, int)> seen = [];
    private (int X, int Y)? goal;
    private bool isExploring;

    private static LabyrinthController Labyrinth => ST.GameplayManager.labyrinthController;

    public void Enter(int level) => Begin(level).Forget();

    /// <summary>Sets the seconds that remain in the run.</summary>
    public void SetTime(int seconds) => Labyrinth.timeLeft = seconds;

    /// <summary>Sets the random seed, so that <see cref="Enter"/> always creates the same level. Call this first.</summary>
    public void Seed(int seed) => Rng.Seed(seed);

    /// <summary>Moves the hero in front of the boss.</summary>
    public void GoToBoss() => GoTo(Level.bossPosition + new Vector3(0, 0, -14));

    /// <summary>Moves the hero to the beginning of the path to the boss.</summary>
    public void GoToGate() => GoTo(Level.bossCheckpointPos);

    /// <summary>Moves the hero next to a treasure chest. Each chest is at the end of a path.</summary>
    public void GoToEnd(int number) => GoTo(Level.treasureChestPositions[number] + new Vector3(1, 0, -1));

    /// <summary>Moves the hero to a low place between high walls. The place with number 0 has the highest walls.</summary>
    public void GoToPit(int number)
    {
        var depths = Level.columns.OrderByDescending(column => LabyrinthController.directions.Sum(
            side => Math.Clamp(Level.columns.GetValueOrDefault(LabyrinthController.GetNeighbor(column.Key, side)).High - column.Value.High, 0, 4)));
        var (cell, heights) = depths.ElementAt(number);
        GoTo(Level.PointOf(cell, heights.High));
    }

    /// <summary>Lets the hero run from one dead end to the next like a player, over walls if necessary. 0 stops him.</summary>
    public void Explore(int isOn)
    {
        goal = null;
        isExploring = isOn != 0;
    }

    protected override void Frame()
    {
        if (!isExploring || GameCamera.World.OrNull()?.Transform is not { } camera || ST.Hero is not { CanOperate: true } hero)
            return;
        var here = Level.CellAt(hero.Transform.Position);
        if (goal is null || goal == here)
            goal = NextEnd(here);
        var direction = (Level.PointOf(NextCell(here, goal!.Value), 0) - hero.Transform.Position).Flat().Unit();
        TestInput.HoldStick(new(Vector3.Dot(direction, camera.Right.Flat().Unit()), Vector3.Dot(direction, camera.Forward.Flat().Unit())));
    }

    private (int X, int Y) NextEnd((int X, int Y) here)
    {
        seen.Add(here);
        var ends = Level.treasureChestPositions.Select(end => Level.CellAt(end)).Where(end => !seen.Contains(end));
        return ends.DefaultIfEmpty(Level.CellAt(Level.bossPosition)).MinBy(end => Math.Abs(end.X - here.X) + Math.Abs(end.Y - here.Y));
    }

    /// <summary>Returns the next cell on the shortest path between two cells.</summary>
    private static (int X, int Y) NextCell((int X, int Y) from, (int X, int Y) to)
    {
        // Search backward from the goal.
        var steps = new Dictionary<(int X, int Y), (int X, int Y)> { [to] = to };
        var open = new Queue<(int X, int Y)>([to]);
        while (open.TryDequeue(out var cell) && cell != from)
            foreach (var direction in LabyrinthController.directions)
                if (LabyrinthController.GetNeighbor(cell, direction) is var next && Level.columns.ContainsKey(next) && steps.TryAdd(next, cell))
                    open.Enqueue(next);
        return steps.GetValueOrDefault(from, from);
    }

    private static LabyrinthController.ActiveLabyrinth Level => Labyrinth.GetActiveLabyrinth()!;

    private static void GoTo(Vector3 position) => ST.GameplayManager.player.Teleport(Level.OnTop(position) + new Vector3(0, 0.5f, 0), isWithLoading: false);

    private static async Task Begin(int level)
    {
        var hub = ST.GameplayManager;
        hub.gameMode = GameMode.Labyrinth;
        Labyrinth.labyrinthActive = true;
        Labyrinth.activeLabyrinthLevel = level;
        Scene.AddNow("LabyrinthMode");
        await Labyrinth.LoadLabyrinthPrefabs();
        await ST.EnemyManager.LoadEnemyPrefabList(Labyrinth.GetAllEnemiesForLevel((LabyrinthEnvironment)(level - 1)));
        Labyrinth.SetPlayerState(true);
        if (await Labyrinth.StartLabyrinth())
            hub.player.Teleport(Labyrinth.playerStartPos, isWithLoading: false, isWithHeroicLanding: true);
    }
}
