namespace Game;

/// <summary>Shows a task with its progress and reward. A button claims the reward, or opens the place where the task can be done.</summary>
public class GenericMissionContainer : Component
{
    public enum ContainerState
    {
        InProgress,
        Completed,
        Claimed,
    }

    public Label descriptionText = null!;
    public Label progressText = null!;
    public Image progressFilling = null!;
    public SceneObject claimedGroup = null!;
    public Button claimButton = null!;
    public Button goToButton = null!;
    public Sprite inProgressSprite = null!;
    public Sprite completedSprite = null!;
    public ItemContainer rewardContainer = null!;

    [NotAuthored] public int missionId = -1;
    private ContainerState state;

    public void SetUp(string description, int progress, int target, bool isClaimed, CurrencyType rewardType, int rewardAmount, int id)
    {
        missionId = id;
        rewardContainer.SetData(rewardType, rewardAmount);
        rewardContainer.CompactModeQuantity(iconScale: 1, iconY: 0, quantityFontSize: 25);
        rewardContainer.SetBottomCenterQuantityText(scaleMultiplier: 1.2f, fontSize: 25, addAnchorPosY: 15, hideQuantityIfOne: false);
        rewardContainer.SetQuantityFontSize(PrestigePanel.QuantitySize);
        rewardContainer.HideType();
        descriptionText.Text = description;
        bool isReached = progress >= target;
        progressText.Text = string.Create(System.Globalization.CultureInfo.CurrentCulture, $"{Math.Clamp(progress, 0, target):N0}/{target:N0}");
        progressFilling.Sprite = isReached ? completedSprite : inProgressSprite;
        progressFilling.FillAmount = Math.Clamp((float)progress / target, 0, 1);
        state = isClaimed ? ContainerState.Claimed : isReached ? ContainerState.Completed : ContainerState.InProgress;
        claimedGroup.Active = isClaimed;
        claimButton.Object.Active = state == ContainerState.Completed;
        goToButton.Object.Active = state == ContainerState.InProgress;
    }

    public ContainerState GetState() => state;

    public Button GetClaimButton() => claimButton;

    public Button GetGoToButton() => goToButton;
}
