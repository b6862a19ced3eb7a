namespace Game;

/// <summary>Shows the milestones for the daily or weekly loyalty points.</summary>
public class LoyaltyMilestoneGroup : Component
{
    public LoyaltyMilestoneReward rewardPrefab = null!;
    public Slider milestoneSlider = null!;
    public RectTransform rewardGrid = null!;

    [NotAuthored] public readonly List<LoyaltyMilestoneReward> rewards = [];
}
