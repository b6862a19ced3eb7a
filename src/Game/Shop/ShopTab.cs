namespace Game;

/// <summary>The shop's tab.</summary>
[NotBuilt]
public partial class ShopTab : Component
{
    /// <summary>The shown page.</summary>
    [NotAuthored] public ShopTabType? currentTab;

    [NotBuilt]
    public void SwitchTab(ShopTabType type) => NotBuilt.Report();

    /// <summary>The page of gems.</summary>
    public void RedirectToResources() => TurnTo(ShopTabType.Gem);

    public void RedirectToGold() => TurnTo(ShopTabType.Gold);

    public void RedirectToCosmetics() => TurnTo(ShopTabType.Cosmetics);

    public void RedirectToMounts() => TurnTo(ShopTabType.Mounts);

    public void RedirectToOther() => TurnTo(ShopTabType.Other);

    /// <summary>Storage stands among the other things.</summary>
    public void RedirectToStorageExpansion() => TurnTo(ShopTabType.Other);

    public void RedirectToOffers() => TurnTo(ShopTabType.Offers);

    private void TurnTo(ShopTabType type) => this.CallAfter(() => SwitchTab(type), 0);
}
