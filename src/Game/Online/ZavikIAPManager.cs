namespace Game;

/// <summary>The store and the state of the passes.</summary>
public partial class ZavikIAPManager : Component
{
    protected override void Created() => RootManager.iapManager = this;

    [NotBuilt] public static bool IsHeroPassActive { get; set; }

    [NotBuilt] public static bool IsHeroPassPlusActive { get; set; }

    public static event Action<HeroPassType>? OnHeroPassActivated;

    /// <summary>The store's own price text.</summary>
    [NotBuilt]
    public static string GetLocalizedPrice(string id)
    {
        NotBuilt.Report();
        return "error";
    }

    [NotBuilt]
    public static void PerformPurchase(string productId, Action<bool>? result)
    {
        NotBuilt.Report();
        result?.Invoke(false);
    }

    [NotBuilt]
    private static void Activated(HeroPassType type) => OnHeroPassActivated?.Invoke(type);
}
