namespace Game;

/// <summary>The column of one-line messages.</summary>
[NotBuilt]
public partial class NotificationFeedController : Component;
