namespace Game;

/// <summary>The hero's tab: equipment, bag, forge.</summary>
[NotBuilt]
public partial class HeroTab : Component;
