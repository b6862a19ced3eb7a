namespace Game;

/// <summary>The hero's tab: equipment, bag, forge.</summary>
[NotBuilt]
public partial class HeroTab : Component
{
    /// <summary>Its place in the footer.</summary>
    public const int TabIndex = 1;

    /// <summary>The slots of the bag.</summary>
    public readonly List<ItemContainer> inventoryOnUi = [];
}
