namespace Game;

/// <summary>Shows the rewards for the ranks of a leaderboard.</summary>
public class LeaderboardRewardsPopUp : Component
{
    /// <summary>Height of a row including the gap, height of the window without rows, and maximum height of the window.</summary>
    private const float RowHeight = 120, FrameHeight = 256, MaxHeight = 1260;

    public RectTransform group = null!;
    public LeaderboardRewardListItem rewardListItemPrefab = null!;
    public RectTransform listContainer = null!;
    public Label leaderboardTitle = null!;
    public Image leaderboardIcon1 = null!;
    public Image leaderboardIcon2 = null!;

    public void Open(List<LeaderboardRankReward> dataRewards, string dataName, LeaderboardData data)
    {
        leaderboardTitle.Text = RichText.Literal(dataName);
        listContainer.DestroyAllChildren();
        foreach (var reward in dataRewards)
            rewardListItemPrefab.Instantiate(listContainer).SetUp(reward);
        group.Height = MathF.Min(FrameHeight + dataRewards.Count * RowHeight, MaxHeight);
        ST.UIManager.SetSpriteAsync(leaderboardIcon1, data.IconKey!);
        ST.UIManager.SetSpriteAsync(leaderboardIcon2, data.IconKey!);
    }
}
