namespace Game;

/// <summary>The tab of masteries and talents.</summary>
[NotBuilt]
public partial class MasteryTab : Component;
