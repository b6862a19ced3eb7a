namespace Game;

/// <summary>The details of an item.</summary>
[NotBuilt]
public partial class ItemPopUp : Component;
