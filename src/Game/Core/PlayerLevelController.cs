namespace Game;

/// <summary>The player's level and experience.</summary>
[NotBuilt]
public partial class PlayerLevelController : Component
{
    /// <summary>From 1 to 250.</summary>
    [NotAuthored] public int playerLevel = 1;

    public float RequiredXpForNextLevel() => GameProgressConfig.CalculateRequiredXPForNextLevel(playerLevel);
}
