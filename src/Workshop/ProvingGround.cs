namespace Workshop;

/// <summary>Starts a wave of the proving grounds directly, for tests: <c>--view ProvingTest --play "call Start Enter 12; click ReadyButton; …"</c>.</summary>
public sealed class ProvingGround : Component
{
    private static ProvingGroundsController Grounds => ST.GameplayManager.provingGroundsController;

    public void Enter(int wave) => Begin(wave).Forget();

    /// <summary>Sets the number of kills that are needed for the next wave.</summary>
    public void SetMissing(int kills) => Grounds.activeWaveKillCount = ProvingGroundsController.ProvingGroundsFeatureSettings.perWaveKillTargetCount - kills;

    public void SetCombo(int combo) => Grounds.activeComboCount = combo;

    public void Kill(int count)
    {
        foreach (var enemy in ST.EnemyManager.activeEnemies.Where(static enemy => enemy.CanTakeDamage).Take(count).ToList())
            ST.GameplayManager.player.DealDamage(enemy, 1e9f, ignoreArmor: true);
    }

    private static async Task Begin(int wave)
    {
        ST.GameplayManager.gameMode = GameMode.ProvingGrounds;
        ST.SaveManager.playerProgressData.provingGroundsData.lastCheckPoint = wave;
        await ST.EnemyManager.LoadEnemyPrefabList(Grounds.GetEnemyTypes());
        Grounds.ShowStartUi();
    }
}
