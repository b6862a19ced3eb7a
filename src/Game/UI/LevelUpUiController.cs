namespace Game;

/// <summary>The level-up screen.</summary>
[NotBuilt]
public partial class LevelUpUiController : Component;
