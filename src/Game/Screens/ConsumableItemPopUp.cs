namespace Game;

/// <summary>The details of a consumable.</summary>
[NotBuilt]
public partial class ConsumableItemPopUp : Component;
