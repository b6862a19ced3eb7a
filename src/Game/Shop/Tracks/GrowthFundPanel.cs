namespace Game;

/// <summary>Rewards the player with gems for every ten hero levels.</summary>
public partial class GrowthFundPanel : RewardTrackPage
{
    public Label playerLevelText = null!;

    private static PlayerShopData.GrowthFund Fund => ST.SaveManager.playerAccountData.shopData.growthFund;

    private static int StepsReached => ST.GameplayManager.playerLevelController.playerLevel / GrowthFundSettings.PlayerLevelsPerStep;

    protected override void Created()
    {
        base.Created();
        genericRewardTrack.OnRewardClaimClicked += OnAnyRewardClaimClicked;
        ST.GameplayManager.playerLevelController.OnPlayerLevelUp += PlayerLevelUp;
    }

    private void PlayerLevelUp(int level) => UpdateCall(updateRewardTrack: true);

    public override void InitializeRewardTrack(bool isUpdate)
    {
        var track = new RewardTrack
        {
            rewards = GrowthFundSettings.GrowthRewards,
            lastClaimedIndexes = [Fund.lastClaimedFreeLevelIndex, Fund.lastClaimedPremiumLevelIndex],
        };
        if (isUpdate)
            genericRewardTrack.UpdateStates(track, StepsReached);
        else
            genericRewardTrack.SetUp(
                GenericRewardTracksFactory.GetDefinition(GenericRewardTrackType.GrowthFund)!, track, StepsReached, GrowthFundSettings.PlayerLevelsPerStep);
    }

    protected override void Refresh() => UpdateLevelText();

    public void UpdateLevelText() => playerLevelText.Text = $"{ST.GameplayManager.playerLevelController.playerLevel}";

    /// <summary>Claims all available rewards in the columns that the player owns.</summary>
    public void OnAnyRewardClaimClicked()
    {
        var rewards = new List<GenericTrackReward>();
        Claim(0, ref Fund.lastClaimedFreeLevelIndex);
        if (PassPerks.Owns(ZavikIAPManager.GrowthFundID))
            Claim(1, ref Fund.lastClaimedPremiumLevelIndex);
        Grant(rewards);

        void Claim(int column, ref int lastClaimed)
        {
            while (lastClaimed < StepsReached - 1)
                rewards.Add(GrowthFundSettings.GetReward(column, ++lastClaimed));
        }
    }
}
