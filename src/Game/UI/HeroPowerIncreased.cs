namespace Game;

/// <summary>The counter of a new best hero power.</summary>
[NotBuilt]
public partial class HeroPowerIncreased : Component;
