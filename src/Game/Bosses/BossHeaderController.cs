namespace Game;

/// <summary>The life and stagger of a boss in the header.</summary>
[NotBuilt]
public partial class BossHeaderController : Component;
