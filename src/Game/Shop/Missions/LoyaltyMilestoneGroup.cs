namespace Game;

/// <summary>The milestones of the daily or the weekly points.</summary>
public partial class LoyaltyMilestoneGroup : Component
{
    public LoyaltyMilestoneReward rewardPrefab = null!;
    public Slider milestoneSlider = null!;
    public RectTransform rewardGrid = null!;

    [NotAuthored] public readonly List<LoyaltyMilestoneReward> rewards = [];
}
