namespace Workshop;

/// <summary>Lets one try a wave without the way to it: <c>--view ProvingTest --play "call Start Enter 12; click ReadyButton; …"</c>.</summary>
public sealed class ProvingGround : Component
{
    private static ProvingGroundsController Grounds => ST.GameplayManager.provingGroundsController;

    public void Enter(int wave) => Begin(wave).Forget();

    /// <summary>So many kills are missing to the next wave.</summary>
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
