namespace Game.Tests;

public class JewelRulesTests
{
    public JewelRulesTests() => TestGame.Start();

    [Theory]
    [InlineData(ItemRank.Rare, 0, 1, 101, 10)]
    [InlineData(ItemRank.Epic, 0, 20, 144, 14)]
    [InlineData(ItemRank.Divine, 0, 3, 154, 15)]
    [InlineData(ItemRank.Eternal, 5, 100, 2100, 210)]
    [InlineData(ItemRank.Rare, -1, -3, 100, 10)]
    public void Hero_power_grows_with_tier_star_and_level(ItemRank rank, int star, int level, int power, int global)
    {
        var jewel = new JewelProgress { rank = rank, star = star, level = level };
        Assert.Equal((power, global), (JewelFeatureSettings.CalculateHeroPowerForJewel(jewel), JewelFeatureSettings.CalculateGlobalHeroPowerForJewel(jewel)));
    }

    [Fact]
    public void Star_costs_fragments_and_the_price_of_ten_levels()
    {
        Assert.Equal("[Gold, 400000] [JewelDust, 40] [PowerCore, 350]", string.Join(' ', JewelFeatureSettings.GetLevelUpCost(ItemRank.Epic, 2)!));
        Assert.Equal(
            "[PerfectJewelFragment, 8] [Gold, 50000000] [JewelDust, 5000] [PowerCore, 37500]",
            string.Join(' ', JewelFeatureSettings.GetStarUpCost(ItemRank.Eternal, 4)));
    }

    [Theory]
    [InlineData(EquipmentSlot.Weapon, ItemRank.Celestial3, 0)]
    [InlineData(EquipmentSlot.Weapon, ItemRank.Eternal, 1)]
    [InlineData(EquipmentSlot.Trinket, ItemRank.Eternal, 0)]
    public void Sockets_require_the_highest_rank(EquipmentSlot slot, ItemRank rank, int count) =>
        Assert.Equal(count, JewelFeatureSettings.GetSocketCountForEquipment(slot, rank));

    [Fact]
    public void Hundredth_carving_without_an_eternal_jewel_guarantees_one()
    {
        var jewels = ST.SaveManager.playerProgressData.jewelsData;
        int since = 0, max = 0;
        var ranks = JewelFeatureSettings.GetDroppedJewels(20_000).ConvertAll(jewel => jewel.rank);
        foreach (var rank in ranks)
            max = Math.Max(max, since = rank == ItemRank.Eternal ? 0 : since + 1);
        Assert.Equal((99, since), (max, jewels.guaranteedCarvingCounter));
        foreach (var (rank, chance) in JewelFeatureSettings.jewelDropChances)
            Assert.InRange(ranks.Count(r => r == rank) / 20_000.0, chance * 0.8, chance * 1.1 + 0.01);
    }

    /// <summary>Jewels with special effects also need a component, descriptions, and a value for each of the component's parameters.</summary>
    [Fact]
    public void Every_jewel_is_complete_for_all_stars()
    {
        var config = ST.GameplayManager.jewelsController.Config;
        Log.Clear();
        Assert.Equal([ItemRank.Eternal, ItemRank.Celestial, ItemRank.Divine, ItemRank.Epic, ItemRank.Rare], config.jewelDefinitions.Keys);
        foreach (var definition in config.jewelDefinitions.Values.SelectMany(families => families.Values))
        {
            Assert.Equal([0, 1, 2, 3, 4, 5], definition.starBenefits.Keys);
            Assert.NotEqual("", JewelFeatureSettings.GetJewelFullName(definition.rarity, definition.family));
            var special = definition.starBenefits.Where(star => star.Value.benefitType == StarBenefitType.SpecialEffect).ToList();
            if (special.Count == 0)
                continue;
            foreach (var (star, _) in special)
                ST.GetLocalizedString(
                    LocalizationTable.SpecialJewelDescriptions, $"{definition.rarity}_{definition.family}_star{star}_effect".ToLowerInvariant(),
                    JewelPopUp.BuildSpecialEffectArgs(definition, star, 100));
            var parameters = definition.SpecialEffectType!.GetProperties(System.Reflection.BindingFlags.Instance | System.Reflection.BindingFlags.NonPublic)
                .Where(property => property.PropertyType == typeof(float) && !property.Name.StartsWith("get")).Select(property => property.Name);
            Assert.Equal(parameters.Order(), special.SelectMany(star => star.Value.parameters.Keys).Distinct().Order());
        }
        Check.NoErrors();
    }
}
