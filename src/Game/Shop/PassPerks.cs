using System.Numerics;
using static Game.GameProgressConfig.ShopSettings;

namespace Game;

/// <summary>What the player has bought: every question about passes and paid columns of rewards is answered here.</summary>
public static class PassPerks
{
    /// <summary>Perks of the table that everybody enjoys: no pass is praised for them.</summary>
    public static readonly string[] FreeForEveryone =
    [
        nameof(HeroPassDefinition.InventorySlots), nameof(HeroPassDefinition.EternalRiftEntry), nameof(HeroPassDefinition.AutoSalvage),
        nameof(HeroPassDefinition.DoubleRiftSpeed),
    ];

    private static PlayerShopData Saved => ST.SaveManager.playerAccountData.shopData;

    private static IEnumerable<HeroPassDefinition> ActivePasses =>
        new[] { HeroPassType.HeroPass, HeroPassType.HeroPassPlus }.Where(IsActive).Select(HeroPass.GetHeroPassBonus);

    public static bool IsActive(HeroPassType pass) => pass switch
    {
        HeroPassType.HeroPass => ZavikIAPManager.IsHeroPassActive,
        HeroPassType.HeroPassPlus => ZavikIAPManager.IsHeroPassPlusActive,
        _ => true,
    };

    /// <summary>A perk of all active passes together.</summary>
    public static T Sum<T>(Func<HeroPassDefinition, T> perk) where T : INumber<T> => ActivePasses.Aggregate(T.Zero, (sum, pass) => sum + perk(pass));

    /// <summary>What a mission pays. Each pass adds whole points.</summary>
    public static int WithLoyaltyBonus(int points) => points + ActivePasses.Sum(pass => (int)(points * pass.LoyaltyBonus / 100));

    /// <summary>Is the column of a reward track open that this product opens? Nothing needs to be bought for a free one.</summary>
    public static bool Owns(string? product) => product switch
    {
        null => true,
        ZavikIAPManager.HeroPassProductId => IsActive(HeroPassType.HeroPass),
        ZavikIAPManager.HeroPassPlusProductId => IsActive(HeroPassType.HeroPassPlus),
        ZavikIAPManager.GrowthFundID => Saved.growthFund.isPremium,
        ZavikIAPManager.WeeklyPremiumID => Saved.signinTrackers.weekly.isPremium,
        ZavikIAPManager.MonthlyPremiumID => Saved.signinTrackers.monthly.isPremium,
        _ => false,
    };

    /// <summary>Passes tell first what they give; everything else is bought at once.</summary>
    public static void Offer(string product)
    {
        if (product == ZavikIAPManager.HeroPassProductId)
            ST.UIManager.OpenHeroPassPopUp(HeroPassType.HeroPass, null);
        else if (product == ZavikIAPManager.HeroPassPlusProductId)
            ST.UIManager.OpenHeroPassPopUp(HeroPassType.HeroPassPlus, null);
        else
            ZavikIAPManager.PerformPurchase(product, null);
    }
}
