namespace Game;

/// <summary>The reward tracks.</summary>
[NotBuilt]
public partial class RewardTracksPanel : Component
{
    [NotBuilt]
    public void UpdateRedBadge() => NotBuilt.Report();
}
