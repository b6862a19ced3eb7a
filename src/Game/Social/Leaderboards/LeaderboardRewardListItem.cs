namespace Game;

/// <summary>Shows the reward for a rank, or for a range of ranks.</summary>
public class LeaderboardRewardListItem : Component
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
