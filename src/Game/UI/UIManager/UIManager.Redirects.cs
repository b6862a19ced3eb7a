namespace Game;

// Methods that open a page of a tab. The tab shows the page slightly later, after the footer has switched tabs.
public partial class UIManager
{
    public void RedirectToShopResources()
    {
        footer.OrNull()?.RedirectToShop();
        ShopTab.OrNull()?.RedirectToResources();
    }

    public void RedirectToOthers()
    {
        footer.OrNull()?.RedirectToShop();
        ShopTab.OrNull()?.RedirectToOther();
    }

    public void RedirectToGold()
    {
        footer.OrNull()?.RedirectToShop();
        ShopTab.OrNull()?.RedirectToGold();
    }

    public void RedirectToCostumes()
    {
        footer.OrNull()?.RedirectToShop();
        ShopTab.OrNull()?.RedirectToCosmetics();
    }

    public void RedirectToMounts()
    {
        footer.OrNull()?.RedirectToShop();
        ShopTab.OrNull()?.RedirectToMounts();
    }

    public void RedirectToStorageExpansion()
    {
        footer.OrNull()?.RedirectToShop();
        ShopTab.OrNull()?.RedirectToStorageExpansion();
    }

    public void RedirectToOffers()
    {
        footer.OrNull()?.RedirectToShop();
        ShopTab.OrNull()?.RedirectToOffers();
    }

    public void RedirectToShopTab(ShopTabType tabType)
    {
        footer.OrNull()?.RedirectToShop();
        this.CallAfter(() =>
        {
            if (ShopTab.OrNull() is { } shop && shop.currentTab != tabType)
                shop.SwitchTab(tabType);
        }, 0);
    }

    public void RedirectToHeroTab()
    {
        if (footer.OrNull()?.activeTabIndex != FooterController.Hero)
            footer.OrNull()?.RedirectToHeroTab();
    }

    public void RedirectToHeroTabForging()
    {
        RedirectToHeroTab();
        if (HeroTab.OrNull() is { currentState: not HeroTab.ViewState.Forge } hero)
            hero.RedirectToForging();
    }

    public void RedirectToHeroTabRefining()
    {
        RedirectToHeroTab();
        if (HeroTab.OrNull() is { currentState: not HeroTab.ViewState.Refining } hero)
            hero.RedirectToRefining();
    }

    public void RedirectToConsumableInventory()
    {
        RedirectToHeroTab();
        if (HeroTab.OrNull() is not { } hero)
            return;
        if (hero.currentState != HeroTab.ViewState.Inventory)
            hero.RedirectToInventory();
        if (hero.currentFilter != HeroTab.InventoryFilter.Consumables)
            hero.RedirectToConsumables();
    }

    public void RedirectToWorldTab(bool skipAnimation)
    {
        if (footer.OrNull()?.activeTabIndex != FooterController.World)
            footer.OrNull()?.RedirectToWorldTab(skipAnimation);
    }
}
