namespace Game;

/// <summary>A leaderboard.</summary>
[NotBuilt]
public partial class LeaderboardController : Component;
