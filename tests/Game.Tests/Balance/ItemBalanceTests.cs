using static Game.GameProgressConfig;

namespace Game.Tests;

public class ItemBalanceTests
{
    public ItemBalanceTests()
    {
        TestGame.Start();
        Rng.Seed(1);
    }

    [Theory]
    [InlineData(RewardingContentType.NormalMob, 0, new[] { 0.75, 0.25 })]
    [InlineData(RewardingContentType.EliteMob, 300, new[] { 1 / 2.3, 0.8 / 2.3, 0.5 / 2.3 })] // limited to their maximum, then normalized
    [InlineData(RewardingContentType.Boss, 0, new[] { 0, 0, 0.85, 0.15 })] // the remaining chance goes to the lowest possible rank
    public void Drop_rank_depends_on_luck(RewardingContentType type, float luck, double[] expected)
    {
        const int rolls = 20_000;
        var counts = new int[expected.Length];
        for (int i = 0; i < rolls; i++)
            counts[(int)RollForItemRank(type, luck, 1)]++;
        for (int rank = 0; rank < expected.Length; rank++)
            Assert.Equal(expected[rank], counts[rank] / (double)rolls, 0.015);
    }

    [Fact]
    public void Rank_rolls_have_three_decimals_and_are_rarely_high()
    {
        var rolls = Enumerable.Range(0, 10_000).Select(_ => RollForRankProc(0)).ToList();
        Assert.All(rolls, roll => Assert.InRange(roll, 0.5f, 1.7f));
        Assert.All(rolls, roll => Assert.Equal((float)Math.Round(roll, 3), roll));
        Assert.Equal(0.04, rolls.Count(roll => roll >= 1.16f) / 10_000.0, 0.01);
    }

    [Fact]
    public void Random_rank_stays_within_the_given_range()
    {
        var ranks = Enumerable.Range(0, 5_000).Select(_ => GetRandomItemRankInRange(ItemRank.Common, ItemRank.RadiantEpic)).ToList();
        Assert.All(ranks, rank => Assert.InRange(rank, ItemRank.Common, ItemRank.RadiantEpic));
        Assert.Equal(0.25 / 0.425, ranks.Count(rank => rank == ItemRank.Common) / 5_000.0, 0.03);
        Assert.Equal(ItemRank.Epic, GetRandomItemRankInRange(ItemRank.Epic, ItemRank.Basic));
    }

    [Theory]
    [InlineData(1, ItemGreaterType.Armor, ItemRank.Basic, 0.5f, 0, 1)]
    [InlineData(1, ItemGreaterType.Weapon, ItemRank.Divine, 1.25f, 80, 1075)] // 5 × (270 / 2 + 80)
    [InlineData(75, ItemGreaterType.Weapon, ItemRank.Basic, 0.5f, 100, 1100)] // unique item: 5 × (100 + 100), plus 10%
    public void Item_power_depends_on_rank_roll_and_level(int id, ItemGreaterType type, ItemRank rank, float roll, int level, int expected) =>
        Assert.Equal(expected, CalculateItemPower(Item(type, rank, level, id, roll)));

    [Theory]
    [InlineData(ItemGreaterType.Armor, 0, 1, null, null, 100)]
    [InlineData(ItemGreaterType.Armor, 0, 0, null, null, 99.922f)]
    [InlineData(ItemGreaterType.Weapon, 3, 1, null, null, 238.997f)] // 100 × 1.32³, plus 9 for the rank
    [InlineData(ItemGreaterType.Weapon, 3, 1, null, 50f, 119.498f)]
    [InlineData(ItemGreaterType.Weapon, 0, 202, null, null, 5613.80f)]
    [InlineData(ItemGreaterType.Follower, 0, 5, null, null, 81.056f)]
    [InlineData(ItemGreaterType.Trinket, 3, 1, null, null, 51.999f)]
    [InlineData(ItemGreaterType.Weapon, 0, 11, Stat.Luck, null, 100.75f)]
    [InlineData(ItemGreaterType.Armor, 0, 11, Stat.AllDamage, null, 100.8f)]
    [InlineData(ItemGreaterType.Armor, 0, 11, Stat.MaxHp, null, 100.3996f)]
    [InlineData(ItemGreaterType.Weapon, 9, 99, Stat.Overkill, null, 100)]
    public void Item_stats_grow_with_rank_and_level(
        ItemGreaterType type, int rank, int level, Stat? stat, float? weaponPower, float expected) =>
        Assert.Equal(expected, CalculateUpgradeFactors(100, rank, (int)ItemRefinementQuality.Normal, level, type, stat, weaponPower), 0.01f);

    [Theory]
    [InlineData(ItemGreaterType.Weapon, 36, 100, 100_000)]
    [InlineData(ItemGreaterType.Weapon, 35, 100, 40_000)]
    [InlineData(ItemGreaterType.Armor, 3, 2, 1_500)]
    [InlineData(ItemGreaterType.Relic, 200, 10_000, 2_000_000)]
    public void Upgrades_cost_scrolls_and_gold(ItemGreaterType type, int level, long scrolls, long gold) =>
        Assert.Equal([(GetScrollTypeForItem(type), scrolls), (CurrencyType.Gold, gold)], ToTuples(GetUpgradeCostForItem(type, level)));

    [Fact]
    public void Relics_cost_twice_as_much_to_forge()
    {
        Assert.Equal(
            [(CurrencyType.DivineEssence, 8L), (CurrencyType.Gold, 4_000_000), (CurrencyType.PowerCore, 600)],
            ToTuples(GetForgeCostForItemRank(ItemRank.Divine, ItemGreaterType.Relic)));
        Assert.Equal(
            [(CurrencyType.DivineEssence, 4L), (CurrencyType.Gold, 2_000_000), (CurrencyType.PowerCore, 300)],
            ToTuples(GetForgeCostForItemRank(ItemRank.Divine, ItemGreaterType.Weapon)));
    }

    [Theory]
    [InlineData(ItemRefinementQuality.Poor, CurrencyType.ExceptionalCatalyst, CurrencyType.LesserLuckShard, 100)]
    [InlineData(ItemRefinementQuality.Poor, CurrencyType.NormalCatalyst, CurrencyType.None, 50)]
    [InlineData(ItemRefinementQuality.Superior, CurrencyType.ExceptionalCatalyst, CurrencyType.GreaterLuckShard, 37.5f)]
    [InlineData(ItemRefinementQuality.Superior, CurrencyType.None, CurrencyType.None, 0)]
    public void Refine_chance_depends_on_catalyst_and_shard(
        ItemRefinementQuality quality, CurrencyType catalyst, CurrencyType shard, float expected) =>
        Assert.Equal(expected, GetRefineChanceForItemRefinement(quality, catalyst, shard));

    [Fact]
    public void Items_only_accept_catalysts_for_higher_qualities()
    {
        Assert.Equal(
            [CurrencyType.SuperiorCatalyst, CurrencyType.ExceptionalCatalyst],
            GetAppropriateResourcesForItem(ItemRefinementQuality.Normal, onlyCatalysts: true));
        Assert.Equal(4, GetAppropriateResourcesForItem(ItemRefinementQuality.Exceptional, onlyCatalysts: false).Count);
    }

    [Fact]
    public void Salvaging_returns_upgrade_costs_and_forging_materials()
    {
        var notUpgraded = GetSalvageReturn(Item(ItemGreaterType.Weapon, ItemRank.Epic, 1));
        Assert.Equal((0, 0), (notUpgraded.TotalGoldSpent, notUpgraded.TotalScrollsSpent));
        Assert.Equal(106, Assert.Single(notUpgraded.ForgingMaterialReward).Value);

        var upgraded = GetSalvageReturn(Item(ItemGreaterType.Weapon, ItemRank.Divine, 4));
        Assert.Equal((9_000, 14), (upgraded.TotalGoldSpent, upgraded.TotalScrollsSpent)); // the costs of levels 2, 3 and 4, doubled
        Assert.Equal(4, upgraded.ForgingMaterialReward[CurrencyType.DivineEssence]);
        Assert.Equal(4_266, upgraded.ForgingMaterialReward[CurrencyType.ForgingDust]);
    }

    private static QVInventory.QVItemData Item(ItemGreaterType type, ItemRank rank, int level, int id = 1, float roll = 1) => new()
    {
        itemId = id,
        itemType = type,
        itemGrade = rank,
        itemRefinementQuality = ItemRefinementQuality.Normal,
        upgradeLevel = level,
        rankRoll = roll,
    };

    private static IEnumerable<(CurrencyType, long)> ToTuples(List<UpgradeCostDetails> costs) =>
        costs.Select(cost => (cost.currencyType.Value, cost.currencyAmount.Value));
}
