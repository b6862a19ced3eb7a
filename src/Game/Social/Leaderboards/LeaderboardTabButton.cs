namespace Game;

/// <summary>Tab of a leaderboard for a period or a weapon.</summary>
public class LeaderboardTabButton : Component
{
    public Image bg = null!;
    public Image icon = null!;
    public Label text = null!;

    /// <summary>Time until the leaderboard is reset.</summary>
    public Label textBelow = null!;
    public Button button = null!;

    private LeaderboardSpec? leaderboardSpec;
    private LeaderboardPeriod? leaderboardPeriod;

    public void SetProperties(LeaderboardSpec? spec, LeaderboardPeriod? period)
    {
        leaderboardSpec = spec;
        leaderboardPeriod = period;
    }

    /// <summary>Not used by the game.</summary>
    public LeaderboardSpec? GetLeaderboardSpec() => leaderboardSpec;

    /// <summary>Not used by the game.</summary>
    public LeaderboardPeriod? GetLeaderboardPeriod() => leaderboardPeriod;
}
