namespace Workshop;

/// <summary>Starts a level of the boss tower directly, for tests: <c>--view TowerTest --play "call Start Enter 32; wait 3; click ReadyButton; …"</c>.</summary>
public sealed class TowerGround : Component
{
    private static BossTowerController Tower => ST.GameplayManager.bossTowerController;

    /// <param name="level">The level as the player sees it, starting at 1.</param>
    public void Enter(int level) => Begin(level - 1).Forget();

    public void Win() => Tower.currentBoss!.DieInstantly();

    private static async Task Begin(int level)
    {
        ST.GameplayManager.gameMode = GameMode.BossTower;
        Scene.AddNow("BossTower");
        await ST.EnemyManager.LoadEnemyPrefabList([Tower.SetUpForLevel(level).bossType]);
        Tower.StartBossTower();
    }
}
