namespace Game;

// The weekly vault turns the loyalty points of a week into items. These have the same rank as the player's best item, up to BestVaultRank.
public partial class MissionCenterTab
{
    private const ItemRank BestVaultRank = ItemRank.RadiantAscended;
    private const float VaultLuck = 750;

    public List<WeeklyVaultRewardGroup> weeklyVaultRewardGroups = [];
    public Slider weeklyVaultSlider = null!;
    public Button revealRewardsButton = null!;
    public Label revealRewardsButtonText = null!;
    public SceneObject revealRewardsButtonRedDot = null!;
    public Sprite rewardsReadyToClaimButtonSprite = null!;
    public Sprite rewardsClaimedButtonSprite = null!;
    public Label revealRewardsText = null!;
    public Color filledColor = Color.White;
    public Color emptyColor = Color.White;

    private ItemRank vaultRank;

    private static QVInventory Bag => ST.GameplayManager.player.inventory;

    public void UpdateVault()
    {
        var owned = Bag.GetInventory();
        vaultRank = (ItemRank)Math.Clamp(owned.Count == 0 ? 0 : owned.Max(static item => (int)item.itemGrade.Value), (int)ItemRank.Basic, (int)BestVaultRank);
        int available = Saved.rewardsAvailable;
        weeklyVaultSlider.WholeNumbers = false;
        weeklyVaultSlider.Max = 1;
        weeklyVaultSlider.Value = 0;
        revealRewardsButton.Click.Clear();
        revealRewardsButton.Object.Active = available > 0;
        revealRewardsText.Object.Active = thisWeekEarned.Object.Active = available == 0;
        if (available == 0)
            ShowProgress(Saved.loyaltyPointsGained);
        else
            ShowRewards(available);
    }

    private void ShowRewards(int available)
    {
        for (int i = 0; i < weeklyVaultRewardGroups.Count; i++)
        {
            var group = weeklyVaultRewardGroups[i];
            bool isFull = i < available;
            group.Fill(isFull ? filledColor : emptyColor, isFull ? 1 : 0);
            group.toCome.Active = !isFull;
            group.itemContainer.RemoveOnClick();
            if (!isFull)
            {
                group.itemContainer.SetEmpty(null);
                continue;
            }
            group.bgBorder.Color = filledColor;
            group.requiredAmountText.Object.Active = false;
            group.glow.Active = group.completed.Active = group.redDot.Active = true;
            group.itemContainer.SetData(vaultRank);
            group.SetClickAction(() => Bubble(group.Transform, ST.Text("reveal_rewards_to_claim")));
        }
        revealRewardsButtonText.Text = ST.Text("reveal_rewards");
        revealRewardsButton.Normal = rewardsReadyToClaimButtonSprite;
        revealRewardsButtonRedDot.Active = true;
        revealRewardsButton.Click.Add(RevealRewards);
    }

    private void ShowProgress(long points)
    {
        int[] milestones = GameProgressConfig.LoyaltySettings.WeeklyVaultPointMilestones;
        float sliderValue = MapValueToSlider(points, milestones, dontAddZero: true);
        weeklyVaultSlider.Value = sliderValue;
        // The borders of the second and third slot start to fill when the slider reaches them.
        float[] fills =
        [
            Math.Clamp((float)points / milestones[0], 0, 1),
            sliderValue < 0.225f ? 0 : Math.Min(1, (sliderValue - 0.225f) / 0.27f),
            sliderValue < 0.715f ? 0 : Math.Min(1, (sliderValue - 0.715f) / 0.285f),
        ];
        for (int i = 0; i < weeklyVaultRewardGroups.Count; i++)
        {
            var group = weeklyVaultRewardGroups[i];
            int needed = milestones[i];
            bool isReached = points >= needed;
            group.toCome.Active = !isReached;
            if (isReached)
                group.itemContainer.SetData(vaultRank);
            else
                group.itemContainer.SetEmpty(null);
            group.SetClickAction(() => Bubble(group.Transform, isReached
                ? ST.Text("contains_x_equipment", ST.ContentManager.GetItemRankName(vaultRank))
                : ST.Text("loyalty_earn_more", needed - points)));
            group.Fill(filledColor, fills[i]);
            group.bgBorder.Color = isReached ? filledColor : emptyColor;
            group.requiredAmountText.Text = Medal + ST.FormatNumber(needed);
            group.requiredAmountText.Object.Active = !isReached;
            group.redDot.Active = false;
            group.glow.Active = group.completed.Active = isReached;
        }
    }

    public void RevealRewards()
    {
        int available = Saved.rewardsAvailable;
        // Reset this first. Otherwise another click could claim the same rewards again.
        Saved.rewardsAvailable = 0;
        float luck = ST.GameplayManager.player.stats.GetActualStatCapped(Stat.Luck) + VaultLuck;
        var rewards = new RewardCollection();
        for (int i = 0; i < available; i++)
        {
            if (ContentDatabase.CreateItemData(ST.ContentManager.RandomItemIDForShopTreasure(), vaultRank, 1, ItemRefinementQuality.Weak, luck) is not { } item)
                continue;
            rewards.Grant(item);
            var group = weeklyVaultRewardGroups[i];
            group.itemContainer.SetData(item);
            group.redDot.Active = false;
            group.completed.Active = true;
        }
        revealRewardsButton.Normal = rewardsClaimedButtonSprite;
        revealRewardsButtonRedDot.Active = false;
        revealRewardsButtonText.Text = ST.Text("awesome");
        revealRewardsButton.Click.Clear();
        revealRewardsButton.Click.Add(() =>
        {
            UpdateCurrentLoyaltyPointTexts();
            UpdateTab(activeTab!);
        });
        ST.UIManager.RewardsClaimed(rewards);
    }
}
