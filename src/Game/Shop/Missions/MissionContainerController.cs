using static Game.PlayerLoyaltyData;

namespace Game;

/// <summary>Shows a mission, its progress and its reward.</summary>
public class MissionContainerController : Component
{
    public Label description = null!;
    public Label rewardAmount = null!;
    public Label progress = null!;
    public Slider progressSlider = null!;
    public SceneObject claimedIcon = null!;
    public SceneObject claimButtonGroup = null!;
    public Button claimButton = null!;
    public Sprite inProgressSprite = null!;
    public Sprite completedSprite = null!;

    [NotAuthored] public LoyaltyMission? bindMission;
    [NotAuthored] public string loyaltyType = "";

    private int Reward => PassPerks.WithLoyaltyBonus(LoyaltyController.GetMissionReward(bindMission!, loyaltyType));

    public void SetUpForMission(LoyaltyMission mission, string setLoyaltyType)
    {
        bindMission = mission;
        loyaltyType = setLoyaltyType;
        description.Text = LoyaltyController.GetMissionDescription(mission);
        rewardAmount.Text = ST.FormatNumber(Reward);
        int done = mission.progress, target = mission.targetProgress;
        progress.Text = $"{Format(done)} / {Format(target)}";
        progressSlider.Max = target;
        progressSlider.Value = done;
        claimButton.Click.Clear();
        claimedIcon.Active = mission.isRewardClaimed;
        claimButtonGroup.Active = !mission.isRewardClaimed && done >= target;
        progressSlider.Filling!.Sprite = mission.isRewardClaimed ? completedSprite : inProgressSprite;
        if (claimButtonGroup.Active)
            claimButton.Click.Add(ClaimReward);

        string Format(int amount) => mission.missionTypeId == (int)MissionType.StayOnline
            ? ST.FormatSecondsNoZero(amount)
            : ST.FormatNumber(amount);
    }

    public void UpdateSelf()
    {
        if (bindMission is { } mission)
            SetUpForMission(mission, loyaltyType);
    }

    public void ClaimReward()
    {
        if (bindMission is not { } mission || mission.isRewardClaimed)
            return;
        ST.AudioManager.PlaySound("ButtonPositive", isForced: true);
        // If the period is over, this call starts a new one, which removes this mission from the list.
        var period = ST.SaveManager.playerProgressData.loyaltyData.GetLoyaltyData(loyaltyType)!;
        mission.isRewardClaimed = true;
        int amount = Reward;
        period.loyaltyPointsGained += amount;
        ST.UIManager.RewardsClaimed(new RewardCollection().Grant(CurrencyType.LoyaltyPoint, amount), justCurrencyAnimation: true);
        if (this.Alive())
            SetUpForMission(mission, loyaltyType);
    }
}
