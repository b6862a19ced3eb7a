namespace Game;

/// <summary>The hero's tab: equipment, bag, stash, costumes, forge.</summary>
public partial class HeroTab : Component
{
    /// <summary>Its place in the footer.</summary>
    public const int TabIndex = 1;

    public enum ViewState
    {
        Inventory = 0,
        Forge = 1,
        Costumes = 2,
        Stash = 3,
        Refining = 4,
    }

    /// <summary>The slots of the bag.</summary>
    public readonly List<ItemContainer> inventoryOnUi = [];

    [NotAuthored] public ViewState currentState;

    /// <summary>The player looks at it.</summary>
    public static bool IsOpen => ST.UIManager.OrNull()?.footer.OrNull()?.activeTabIndex == TabIndex;

    public static bool IsOpenIn(ViewState view) => IsOpen && ST.UIManager.HeroTab.OrNull()?.currentState == view;
}
