namespace Game;

/// <summary>What a guild raid shows during the fight.</summary>
[NotBuilt]
public partial class InRaidPanel : Component;
