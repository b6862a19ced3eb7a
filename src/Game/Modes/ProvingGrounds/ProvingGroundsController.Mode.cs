using static Game.ProvingGroundsController.ProvingGroundsFeatureSettings;

namespace Game;

public partial class ProvingGroundsController : IGameMode
{
    public string Title => ST.Text("proving_grounds");

    public GameMode Kind => GameMode.ProvingGrounds;

    public ST.AssetLoadType Assets => ST.AssetLoadType.ProvingGrounds;

    public PreparedRun PrepareRun() => new("ProvingGrounds", GetEnemyTypes(), ST.Text("proving_ground_tip"));

    public Task<bool> Arrive()
    {
        Hub.LandAt(new(0, 0.225f, 0));
        ShowStartUi();
        Hub.ShowArrival();
        return Task.FromResult(true);
    }

    public void OnLeft() => EndProvingGrounds();

    public bool MayLeave => canExit;

    public void Leave() => OnPlayerExitClick();

    public float EnemyDamage(float usual)
    {
        float bonus = currentWave * enemyDamageIncreasePercentPerWave;
        Log.Info($"Enemy damage increased by {bonus}% for wave {currentWave}");
        return usual + ST.Percent(usual, bonus);
    }

    public float EnemyHealth(EnemyGenericType kind, float usual)
    {
        const int extraHealthAfterWave = 200;
        float health = usual + ST.Percent(usual, allMobHpPercentAddition);
        if (kind == EnemyGenericType.EliteMob)
            health = ST.Percent(health, eliteEnemyHPPercent);
        if (provingGroundsData.IsHeroicModeActive())
            health += ST.Percent(health, heroicModeEnemyHpIncreasePercent);
        return health * (1 + 0.01f * Math.Max(0, currentWave - extraHealthAfterWave));
    }
}
