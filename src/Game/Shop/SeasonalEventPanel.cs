namespace Game;

/// <summary>The window of a seasonal event.</summary>
[NotBuilt]
public partial class SeasonalEventPanel : Component;
