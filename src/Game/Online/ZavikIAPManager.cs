namespace Game;

/// <summary>The store and the state of the passes.</summary>
public partial class ZavikIAPManager : Component
{
    protected override void Created() => RootManager.iapManager = this;

    [NotBuilt] public static bool IsHeroPassActive { get; set; }

    [NotBuilt] public static bool IsHeroPassPlusActive { get; set; }
}
