namespace Game;

public class LoyaltyMilestoneReward : Component
{
    public Button claimButton = null!;
    public SceneObject rewardClaimedIcon = null!;
    public SceneObject redDot = null!;
    public Label milestoneText = null!;
}
