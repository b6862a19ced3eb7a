namespace Game;

public partial class LoyaltyMilestoneReward : Component
{
    public Button claimButton = null!;
    public SceneObject rewardClaimedIcon = null!;
    public SceneObject redDot = null!;
    public Label milestoneText = null!;
}
