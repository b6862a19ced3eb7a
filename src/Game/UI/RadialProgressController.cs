namespace Game;

/// <summary>A ring that fills while the hero is busy.</summary>
[NotBuilt]
public partial class RadialProgressController : Component;
