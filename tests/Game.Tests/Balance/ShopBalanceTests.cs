using static Game.GameProgressConfig.ShopSettings;

namespace Game.Tests;

public class ShopBalanceTests
{
    [Theory]
    [InlineData(CurrencyType.Gold, CurrencyType.Gem, 250_000, 250)]
    [InlineData(CurrencyType.DivineEssence, CurrencyType.ForgingDust, 1, 2_880)]
    [InlineData(CurrencyType.ForgingDust, CurrencyType.EternalSphere, 368_640, 1)]
    [InlineData(CurrencyType.ForgingDust, CurrencyType.Gold, 2, 12_000)] // through gems
    [InlineData(CurrencyType.Gem, CurrencyType.Gem, 7, 7)]
    public void Currencies_convert_directly_or_in_two_steps(CurrencyType from, CurrencyType to, int amount, int expected) =>
        Assert.Equal(expected, CurrencyConverter.GenericConversion(from, to, amount));

    [Fact]
    public void Direct_conversion_can_use_a_rate_in_reverse_but_generic_conversion_cannot()
    {
        Assert.Equal(2, CurrencyConverter.ConvertCurrency(CurrencyType.Gem, CurrencyType.ArmorUpgradeScroll, 8));
        var exception = Assert.Throws<ArgumentException>(
            () => CurrencyConverter.GenericConversion(CurrencyType.Gem, CurrencyType.ForgingDust, 6));
        Assert.Equal("Conversion path from Gem to ForgingDust not defined.", exception.Message);
    }

    [Fact]
    public void Item_value_can_be_converted_to_gems_and_gold()
    {
        Assert.Equal(2_000, CurrencyConverter.ConvertItemToCurrency(ItemGreaterType.Weapon, ItemRank.Epic, CurrencyType.Gem).Value);
        Assert.Equal(2_000_000, CurrencyConverter.ConvertItemToCurrency(ItemGreaterType.Weapon, ItemRank.Epic, CurrencyType.Gold).Value);
    }

    [Fact]
    public void Daily_shop_prices_follow_the_conversion_rates() =>
        Assert.Equal([150, 250_000, 800, 900, 700, 875, 875, 0, 0, 1_500], DailyShop.dailyShopItems.Select(item => item.costAmount));

    [Theory]
    [InlineData(0, 50, 500)]
    [InlineData(60, 650, 1_700)]
    [InlineData(61, 1_000, 1_720)]
    public void Hero_pass_levels_become_more_expensive(int level, int xp, int gems)
    {
        Assert.Equal(xp, HeroPass.GetHeroPassRequiredXp(level));
        Assert.Equal(gems, HeroPass.GetHeroPassLevelUpgradeCost(level));
    }

    [Fact]
    public void Hero_passes_list_their_perks()
    {
        Assert.Equal(10, HeroPass.GetHeroPassProperties(HeroPass.heroPass).Count);
        var lines = HeroPass.GetHeroPassProperties(HeroPass.heroPassPlus);
        Assert.Equal(15, lines.Count);
        Assert.StartsWith("<color=green>+100%</color> ", lines[5]);
    }

    [Fact]
    public void Each_hero_pass_has_its_own_rewards()
    {
        Assert.Equal(CurrencyType.RareTreasureKey, HeroPass.GetPassRewardForLevel(HeroPassType.FreePass, 0).currencyType);
        Assert.Equal(ItemRank.Epic, HeroPass.GetPassRewardForLevel(HeroPassType.HeroPass, 12).itemRank);
        Assert.Equal(CurrencyType.PetCharm, HeroPass.GetPassRewardForLevel(HeroPassType.HeroPassPlus, 59).currencyType);
    }

    [Fact]
    public void Bundles_and_caches_are_found_by_their_exact_id()
    {
        Assert.Same(Bundles.knightsDivinePack, Bundles.GetBundleDefinition("bundle_divinepack_knight"));
        Assert.Null(Bundles.GetBundleDefinition("Bundle_divinepack_knight"));
        Assert.Equal([92, 93, 94], GetItemCacheContent("unique_belt_cache").itemIds);
        Assert.Equal("CacheID belt not found.", Assert.Throws<ArgumentException>(() => GetItemCacheContent("belt")).Message);
    }
}
