namespace Game;

/// <summary>The bar at the top, with a view for play and one for menus.</summary>
[NotBuilt]
public partial class HeaderController : Component
{
    // Counters of both views; flying icons of the currencies go there.
    public CurrencyContainerController? goldContainerMenu;
    public CurrencyContainerController? goldContainerGame;
    public CurrencyContainerController? gemContainerMenu;
    public CurrencyContainerController? gemContainerGame;

    [NotBuilt]
    public void SwitchToGameView() => NotBuilt.Report();

    [NotBuilt]
    public void SwitchToMenuView() => NotBuilt.Report();

    [NotBuilt]
    public void HideHeader() => NotBuilt.Report();

    [NotBuilt]
    public void ShowHeader() => NotBuilt.Report();

    [NotBuilt]
    public void SetRegionName(string rName) => NotBuilt.Report();

    [NotBuilt]
    public void ShowCombatDetails() => NotBuilt.Report();

    [NotBuilt]
    public void HideCombatDetails() => NotBuilt.Report();

    [NotBuilt]
    public void HideExtraContainers() => NotBuilt.Report();

    [NotBuilt]
    public void ShowIfNeededExtraContainers() => NotBuilt.Report();

    [NotBuilt]
    public void ShowTimeLeft() => NotBuilt.Report();

    [NotBuilt]
    public void HideTimeLeft() => NotBuilt.Report();

    [NotBuilt]
    public void UpdatePlayerInfo() => NotBuilt.Report();

    public HeaderTimeLeftController timeLeftController = null!;

    public HeaderTimeLeftController GetTimeLeftController() => timeLeftController;
}
