namespace Game;

/// <summary>A speech bubble.</summary>
[NotBuilt]
public partial class BubbleNotificationController : Component;
