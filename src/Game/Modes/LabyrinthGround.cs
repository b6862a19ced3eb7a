namespace Game;

/// <summary>Lets one try a level of the labyrinth without the way to it: <c>--view LabyrinthTest --play "call Start Enter 3; click ReadyButton; …"</c>.</summary>
public sealed class LabyrinthGround : Component
{
    private static LabyrinthController Labyrinth => ST.GameplayManager.labyrinthController;

    public void Enter(int level) => Begin(level).Forget();

    /// <summary>So many seconds are left.</summary>
    public void SetTime(int seconds) => Labyrinth.timeLeft = seconds;

    /// <summary>Puts the hero before the boss.</summary>
    public void GoToBoss() => ST.GameplayManager.player.Teleport(Labyrinth.GetActiveLabyrinth()!.bossPosition + new System.Numerics.Vector3(0, 0.5f, -14), isWithLoading: false);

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
