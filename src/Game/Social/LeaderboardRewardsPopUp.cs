using Protocol;

namespace Game;

/// <summary>What the ranks of a leaderboard bring.</summary>
public partial class LeaderboardRewardsPopUp : Component
{
    /// <summary>Of a row with its gap, and of all around the rows.</summary>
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

/// <summary>From rank to rank.</summary>
public partial class LeaderboardRewardListItem : Component
{
    public Image rankIcon = null!;
    public Label rankText = null!;
    public Label rewardText = null!;

    public void SetUp(LeaderboardRankReward rankReward)
    {
        LeaderboardTrophies.Show(rankIcon, rankReward.MinRank == rankReward.MaxRank ? rankReward.MinRank : -1);
        rankText.Text = NameOf(rankReward.MinRank, rankReward.MaxRank);
        rewardText.Text = string.Join("    ", (rankReward.Reward?.Currencies ?? [])
            .Select(static c => $"<sprite name=\"{ST.CurrencyManager.GetCurrencyTag((CurrencyType)c.CurrencyType)}\"> {c.CurrencyAmount:N0}"));
    }

    internal static string NameOf(int min, int max)
    {
        if (min == -1 || max == -1)
            return "---";
        if (min != max)
            return $"{min} - {max}";
        return min + (min % 100 is 11 or 12 or 13 ? "th" : (min % 10) switch { 1 => "st", 2 => "nd", 3 => "rd", _ => "th" });
    }
}
