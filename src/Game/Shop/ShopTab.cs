namespace Game;

/// <summary>The shop's tab.</summary>
[NotBuilt]
public partial class ShopTab : Component;
