namespace Game;

/// <summary>The reward tracks.</summary>
[NotBuilt]
public partial class RewardTracksPanel : Component
{
    public enum RewardTrackPanels
    {
        HeroPass = 0,
        GrowthFund = 1,
        WeeklyLoginPanel = 2,
        MonthlyLoginPanel = 3,
    }

    [NotBuilt]
    public void ShowPanel(RewardTrackPanels type) => NotBuilt.Report();

    [NotBuilt]
    public void UpdateRedBadge() => NotBuilt.Report();
}
