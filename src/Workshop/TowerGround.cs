namespace Workshop;

/// <summary>
/// Lets one try a level of the tower without the way to it: <c>--view TowerTest --play "call Start Enter 32; wait 3; click ReadyButton; …"</c>.
/// </summary>
public sealed class TowerGround : Component
{
    private static BossTowerController Tower => ST.GameplayManager.bossTowerController;

    /// <param name="level">As the player reads it.</param>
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
