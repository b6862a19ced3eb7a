using System.Numerics;
using static Game.GameProgressConfig.ShopSettings;

namespace Game;

/// <summary>The player's passes and premium reward columns, and the combined bonuses of active passes.</summary>
public static class PassPerks
{
    /// <summary>Perks that all players have. They aren't listed as advantages of a pass.</summary>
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

    /// <summary>Returns the sum of a perk over all active passes.</summary>
    public static T Sum<T>(Func<HeroPassDefinition, T> perk) where T : INumber<T> => ActivePasses.Aggregate(T.Zero, (sum, pass) => sum + perk(pass));

    /// <summary>Returns a mission's reward including the bonuses of all active passes. Each bonus is rounded down.</summary>
    public static int WithLoyaltyBonus(int points) => points + ActivePasses.Sum(pass => (int)(points * pass.LoyaltyBonus / 100));

    /// <summary>
    /// Returns whether the player owns the product that unlocks a column of a reward track. Null stands for a free column, which everyone owns.
    /// </summary>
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

    /// <summary>Opens a window with the perks of a hero pass. All other products are bought immediately.</summary>
    public static void Offer(string product)
    {
        if (product == ZavikIAPManager.HeroPassProductId)
            ST.UIManager.OpenHeroPassPopUp(HeroPassType.HeroPass, onClose: null);
        else if (product == ZavikIAPManager.HeroPassPlusProductId)
            ST.UIManager.OpenHeroPassPopUp(HeroPassType.HeroPassPlus, onClose: null);
        else
            ZavikIAPManager.PerformPurchase(product, result: null);
    }
}
