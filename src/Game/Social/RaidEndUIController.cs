namespace Game;

/// <summary>The end of a guild raid.</summary>
[NotBuilt]
public partial class RaidEndUIController : Component;
