using System.Numerics;

namespace Game;

/// <summary>A relic for treasure hunters: bonuses for opening chests and collecting gold, more loot from bosses, and loot goblins that come in pairs.</summary>
public sealed class GoldenClover : QVRelic
{
    private const int SpeedEntry = 0, LuckEntry = 1;
    private const string DoubleGoblinsAura = "DoubleLootGoblinClover", InstantChestsAura = "InstantChestBuffClover";
    private const string SpeedTag = "ChestSpeedBuffClover", LuckTag = "ChestLuckBuffClover";
    private const float GoblinDistance = 1.5f;

    // Level 2: a bonus to movement speed after opening a chest.
    public float chestSpeedAmount = 25;
    public float chestSpeedDuration = 5;

    // Level 3: a bonus to luck after collecting gold.
    public float goldPickLuckBuffPercent = 100;
    public float goldPickLuckBuffDuration = 5;

    // Level 4: amount and type of an additional currency that bosses in the open world drop.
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
            owner.AddAura(DoubleGoblinsAura);
        }
        if (IsRelicLevelEnabled(6))
            owner.AddAura(InstantChestsAura);
    }

    protected override void EndPerks()
    {
        ST.GameplayManager.OnTreasureChestOpened -= OnChest;
        ST.GameplayManager.OnCurrencyLoot -= OnCurrency;
        ST.EnemyManager.OnEnemyDeath -= OnBossDeath;
        ST.EnemyManager.OnLimitedGoblinSpawn -= OnGoblin;
        owner.RemoveAura(InstantChestsAura);
        owner.RemoveAura(DoubleGoblinsAura);
    }

    private void OnChest(TreasureChestGroundPickUpController chest) =>
        AddOrExtendBonus(SpeedTag, Stat.MovementSpeed, chestSpeedAmount, chestSpeedDuration, SpeedEntry);

    private void OnCurrency(ItemDropController drop)
    {
        if (!drop.Alive() || drop.currencyType != CurrencyType.Gold)
            return;
        // Coins collected within the same frame count as one.
        owner.OnceSoon(() => AddOrExtendBonus(LuckTag, Stat.Luck, goldPickLuckBuffPercent, goldPickLuckBuffDuration, LuckEntry));
    }

    /// <summary>
    /// Grants a temporary bonus, or restarts its duration if it is still active. An aura on the owner marks the bonus as active, so that another clover
    /// equipped in the meantime doesn't add it a second time.
    /// </summary>
    private void AddOrExtendBonus(string tag, Stat stat, float amount, float seconds, int entry)
    {
        var actor = owner;
        actor.OnceSoon(() =>
        {
            actor.stats.RemoveStat(stat, amount);
            actor.RemoveAura(tag);
        }, seconds, tag);
        if (!actor.IsAuraExists(tag))
        {
            actor.AddAura(tag);
            actor.stats.AddStat(stat, amount);
        }
        ShowBuff(amount, seconds, NameOf(stat), entry);
    }

    private void OnBossDeath(Enemy dead)
    {
        if (ST.GameplayManager.gameMode == GameMode.OpenWorld && dead.IsBoss)
            ST.GameplayManager.SpawnCurrency(worldBossCurrencyType, (int)worldBossDustAmount, dead.Transform.Position);
    }

    private void OnGoblin(Enemy first)
    {
        if (first.type != EnemyType.LootGoblin)
            return;
        var offset = new Vector3(Rng.Between(-GoblinDistance, GoblinDistance), 0, Rng.Between(-GoblinDistance, GoblinDistance));
        var second = ST.EnemyManager.InstantiateEnemy(
            EnemyType.LootGoblin, first.Transform.Position + offset, Quaternion.Identity, parent: null, first.level, chanceToSpawnGoblin: false);
        ST.GameplayManager.pointerController.AddPointer(second.Transform, destroyOnReach: false, textAbove: ST.Text("extra_loot_goblin"));
    }
}
