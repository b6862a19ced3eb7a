namespace Game;

/// <summary>A period, or a weapon.</summary>
public partial class LeaderboardTabButton : Component
{
    public Image bg = null!;
    public Image icon = null!;
    public Label text = null!;

    /// <summary>When it begins anew.</summary>
    public Label textBelow = null!;
    public Button button = null!;

    private LeaderboardSpec? leaderboardSpec;
    private LeaderboardPeriod? leaderboardPeriod;

    public void SetProperties(LeaderboardSpec? spec, LeaderboardPeriod? period) => (leaderboardSpec, leaderboardPeriod) = (spec, period);

    public LeaderboardSpec? GetLeaderboardSpec() => leaderboardSpec;

    public LeaderboardPeriod? GetLeaderboardPeriod() => leaderboardPeriod;
}
