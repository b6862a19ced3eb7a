using System.Numerics;

namespace Game;

/// <summary>Lets one try a level of the labyrinth without the way to it: <c>--view LabyrinthTest --play "call Start Enter 3; click ReadyButton; …"</c>.</summary>
public sealed class LabyrinthGround : Component
{
    private static LabyrinthController Labyrinth => ST.GameplayManager.labyrinthController;

    public void Enter(int level) => Begin(level).Forget();

    /// <summary>So many seconds are left.</summary>
    public void SetTime(int seconds) => Labyrinth.timeLeft = seconds;

    /// <summary>Before <see cref="Enter"/>: the same level again.</summary>
    public void Seed(int seed) => Rng.Seed(seed);

    /// <summary>Puts the hero before the boss.</summary>
    public void GoToBoss() => GoTo(Level.bossPosition + new Vector3(0, 0, -14));

    /// <summary>Puts him where the way to the boss begins.</summary>
    public void GoToGate() => GoTo(Level.bossCheckpointPos);

    public void GoToEnd(int number) => GoTo(Level.treasureChestPositions[number] + new Vector3(1, 0, -1));

    /// <summary>Puts him onto low ground between high walls: the first has the most around it.</summary>
    public void GoToPit(int number)
    {
        var depths = Level.columns.OrderByDescending(column => LabyrinthController.directions.Sum(
            side => Math.Clamp(Level.columns.GetValueOrDefault(LabyrinthController.GetNeighbor(column.Key, side)).High - column.Value.High, 0, 4)));
        var (cell, heights) = depths.ElementAt(number);
        GoTo(Level.PointOf(cell, heights.High));
    }

    private static LabyrinthController.ActiveLabyrinth Level => Labyrinth.GetActiveLabyrinth()!;

    private static void GoTo(Vector3 place) => ST.GameplayManager.player.Teleport(Level.OnTop(place) + new Vector3(0, 0.5f, 0), isWithLoading: false);

    private static async Task Begin(int level)
    {
        var hub = ST.GameplayManager;
        (hub.gameMode, Labyrinth.labyrinthActive, Labyrinth.activeLabyrinthLevel) = (GameMode.Labyrinth, true, level);
        Scene.AddNow("LabyrinthMode");
        await Labyrinth.LoadLabyrinthPrefabs();
        await ST.EnemyManager.LoadEnemyPrefabList(Labyrinth.GetAllEnemiesForLevel((LabyrinthEnvironment)(level - 1)));
        Labyrinth.SetPlayerState(true);
        if (await Labyrinth.StartLabyrinth())
            hub.player.Teleport(Labyrinth.playerStartPos, isWithLoading: false, isWithHeroicLanding: true);
    }
}
