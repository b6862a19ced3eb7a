namespace Game;

/// <summary>A leaderboard.</summary>
[NotBuilt]
public partial class LeaderboardController : Component
{
    [NotBuilt]
    public void ShowLeaderboard(LeaderboardData data) => NotBuilt.Report();
}
