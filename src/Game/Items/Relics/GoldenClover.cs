using System.Numerics;

namespace Game;

/// <summary>Luck follows luck: chests, gold, bosses and goblins give its owner more.</summary>
public sealed class GoldenClover : QVRelic
{
    private const int SpeedEntry = 0, LuckEntry = 1;
    private const string DoubleGoblins = "DoubleLootGoblinClover", InstantChests = "InstantChestBuffClover";
    private const string SpeedTag = "ChestSpeedBuffClover", LuckTag = "ChestLuckBuffClover", LuckSoonTag = "ChestLuckBuffCloverSchedule";
    private const float GoblinDistance = 1.5f;

    // Level 2: quick after a chest.
    public float chestSpeedAmount = 25;
    public float chestSpeedDuration = 5;

    // Level 3: lucky after gold.
    public float goldPickLuckBuffPercent = 100;
    public float goldPickLuckBuffDuration = 5;

    // Level 4: bosses of the open world leave more.
    public float worldBossDustAmount = 1000;
    public CurrencyType worldBossCurrencyType = CurrencyType.ForgingDust;

    public string forgingDustCurrencyName => ST.CurrencyManager.GetCurrencyName(worldBossCurrencyType, (int)worldBossDustAmount);
    public string lootGoblinEnemyName => EnemyManager.GetEnemyName(EnemyType.LootGoblin, 1);

    protected override void OnRelicDataUpdate()
    {
        EndPerks();
        if (IsRelicLevelEnabled(2))
            ST.GameplayManager.OnTreasureChestOpened += OnChest;
        if (IsRelicLevelEnabled(3))
            ST.GameplayManager.OnCurrencyLoot += OnCurrency;
        if (IsRelicLevelEnabled(4))
            ST.EnemyManager.OnEnemyDeath += OnBossDeath;
        if (IsRelicLevelEnabled(5))
        {
            ST.EnemyManager.OnLimitedGoblinSpawn += OnGoblin;
            owner.AddAura(DoubleGoblins);
        }
        if (IsRelicLevelEnabled(6))
            owner.AddAura(InstantChests);
    }

    protected override void EndPerks()
    {
        ST.GameplayManager.OnTreasureChestOpened -= OnChest;
        ST.GameplayManager.OnCurrencyLoot -= OnCurrency;
        ST.EnemyManager.OnEnemyDeath -= OnBossDeath;
        ST.EnemyManager.OnLimitedGoblinSpawn -= OnGoblin;
        owner.RemoveAura(InstantChests);
        owner.RemoveAura(DoubleGoblins);
    }

    private void OnChest(TreasureChestGroundPickUpController chest) =>
        Extend(SpeedTag, Stat.MovementSpeed, chestSpeedAmount, chestSpeedDuration, SpeedEntry);

    private void OnCurrency(ItemDropController drop)
    {
        if (!drop.Alive() || drop.currencyType != CurrencyType.Gold)
            return;
        // Many coins at once are one stroke of luck.
        owner.OnceSoon(LuckSoonTag, () => Extend(LuckTag, Stat.Luck, goldPickLuckBuffPercent, goldPickLuckBuffDuration, LuckEntry));
    }

    /// <summary>
    /// Each trigger gives the buff its full time again. That it runs is marked on the owner: another clover, put on meanwhile, goes on with it.
    /// </summary>
    private void Extend(string tag, Stat stat, float amount, float seconds, int entry)
    {
        var wearer = owner;
        wearer.OnceSoon(tag, () =>
        {
            wearer.stats.RemoveStat(stat, amount);
            wearer.RemoveAura(tag);
        }, seconds);
        if (!wearer.IsAuraExists(tag))
        {
            wearer.AddAura(tag);
            wearer.stats.AddStat(stat, amount);
        }
        ShowBuff(amount, seconds, NameOf(stat), entry);
    }

    private void OnBossDeath(Enemy dead)
    {
        if (ST.GameplayManager.gameMode == GameMode.OpenWorld && dead.genericType == EnemyGenericType.BossMob)
            ST.GameplayManager.SpawnCurrency(worldBossCurrencyType, (int)worldBossDustAmount, dead.Transform.Position);
    }

    private void OnGoblin(Enemy first)
    {
        if (first.type != EnemyType.LootGoblin)
            return;
        var aside = new Vector3(Rng.Between(-GoblinDistance, GoblinDistance), 0, Rng.Between(-GoblinDistance, GoblinDistance));
        var second = ST.EnemyManager.InstantiateEnemy(
            EnemyType.LootGoblin, first.Transform.Position + aside, Quaternion.Identity, null, first.level, chanceToSpawnGoblin: false);
        ST.GameplayManager.pointerController.AddPointer(second.Transform, destroyOnReach: false, textAbove: ST.Text("extra_loot_goblin"));
    }
}
