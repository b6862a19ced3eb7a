namespace Game;

/// <summary>Shows what the player has just received.</summary>
[NotBuilt]
public partial class GainedRewardsDisplayer : Component;
