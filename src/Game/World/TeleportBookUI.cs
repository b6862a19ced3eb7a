namespace Game;

/// <summary>The teleport book.</summary>
[NotBuilt]
public partial class TeleportBookUI : Component;
