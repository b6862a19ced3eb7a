namespace Game;

/// <summary>What the ranks of a leaderboard bring.</summary>
[NotBuilt]
public partial class LeaderboardRewardsPopUp : Component
{
    [NotBuilt]
    public void Open(List<LeaderboardRankReward> dataRewards, string dataName, LeaderboardData data) => NotBuilt.Report();
}
