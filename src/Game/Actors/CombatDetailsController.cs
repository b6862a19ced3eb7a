namespace Game;

/// <summary>The small window with the damage dealt.</summary>
[NotBuilt]
public partial class CombatDetailsController : Component;
