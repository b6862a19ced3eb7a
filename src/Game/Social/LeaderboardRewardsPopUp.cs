namespace Game;

/// <summary>What the ranks of a leaderboard bring.</summary>
public partial class LeaderboardRewardsPopUp : Component
{
    /// <summary>Heights of a row with its gap, of everything around the rows, and of the tallest window.</summary>
    private const float RowHeight = 120, FrameHeight = 256, Tallest = 1260;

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
        foreach (var band in dataRewards)
            rewardListItemPrefab.Instantiate(listContainer).SetUp(band);
        group.Height = MathF.Min(FrameHeight + dataRewards.Count * RowHeight, Tallest);
        ST.UIManager.SetSpriteAsync(leaderboardIcon1, data.IconKey!);
        ST.UIManager.SetSpriteAsync(leaderboardIcon2, data.IconKey!);
    }
}
