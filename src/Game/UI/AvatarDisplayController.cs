namespace Game;

/// <summary>One avatar to choose.</summary>
[NotBuilt]
public partial class AvatarDisplayController : Component;
