namespace Game;

/// <summary>The bar with the five tabs at the bottom.</summary>
[NotBuilt]
public partial class FooterController : Component
{
    /// <summary>0 shop, 1 hero, 2 world, 3 mastery, 4 guild; -1 before the first choice.</summary>
    [NotAuthored] public int activeTabIndex = -1;

    public NavigationTab[] navigationTabs = [];

    /// <summary>A tab of the bar with its screen.</summary>
    [Authored]
    public class NavigationTab
    {
        public NavigationTabButton? tab;
    }

    [NotBuilt]
    public void Hide() => NotBuilt.Report();

    [NotBuilt]
    public void Show() => NotBuilt.Report();

    /// <summary>The red dots on the tabs.</summary>
    [NotBuilt]
    public void UpdateFooterBadges() => NotBuilt.Report();

    [NotBuilt]
    public void RedirectToShop() => NotBuilt.Report();

    [NotBuilt]
    public void RedirectToHeroTab() => NotBuilt.Report();

    [NotBuilt]
    public void RedirectToMasteries() => NotBuilt.Report();

    [NotBuilt]
    public void RedirectToGameplay() => NotBuilt.Report();

    [NotBuilt]
    public void RedirectToWorldTab(bool skipAnimation) => NotBuilt.Report();

    [NotBuilt]
    public void BackFromClanPanel() => NotBuilt.Report();

    [NotBuilt]
    public void CheckForShopTabRedBadge() => NotBuilt.Report();
}
