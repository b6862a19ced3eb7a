using static Game.GameProgressConfig.ShopSettings;

namespace Game;

/// <summary>Shows the levels and rewards of the monthly hero pass. After the last level, each additional level gives the same rewards.</summary>
public class HeroPassRewardTrackPanel : RewardTrackPage
{
    private const int SkipButtonShift = 98;

    /// <summary>Column indexes, in the order their rewards are granted.</summary>
    private static readonly int[] claimOrder = [1, 2, 0];

    public Label passLevelText = null!;
    public Label passXpText = null!;
    public Slider passXpSlider = null!;
    public Label resetTimerText = null!;
    public Button infoButton = null!;

    // Shown after the last level.
    public RectTransform maxLevelGroup = null!;
    public List<ItemContainer> itemContainers = [];
    public Label maxLevelText = null!;
    public float maxLevelRewardTrackHeight = 835;

    private System.Numerics.Vector4 trackInsets;

    private static PlayerShopData.HeroPass Pass => ST.SaveManager.playerAccountData.shopData.heroPass;

    private static GenericRewardTrackDefinition Definition => GenericRewardTracksFactory.GetDefinition(GenericRewardTrackType.HeroPass)!;

    private static PlayerShopData.HeroPass.HeroPassData[] Columns => [Pass.freePassData, Pass.heroPassData, Pass.heroPassPlusData];

    private RectTransform Track => (RectTransform)genericRewardTrack.Transform;

    protected override void Created()
    {
        base.Created();
        trackInsets = Track.Insets;
        infoButton.Click.Add(LevelInfoButtonOnClick);
        genericRewardTrack.stepContainer.Get<WideLayout>()!.Changed.Add(Refresh);
        genericRewardTrack.OnRewardClaimClicked += OnAnyRewardClaimClicked;
        Pass.OnHeroPassXpGain += XpGained;
        Pass.OnHeroPassLevelUp += LevelReached;
    }

    private void XpGained() => UpdateCall(updateRewardTrack: false);

    private void LevelReached() => UpdateCall(updateRewardTrack: true);

    public override void InitializeRewardTrack(bool isUpdate)
    {
        var track = new RewardTrack
        {
            rewards = HeroPass.GetPassRewards(),
            lastClaimedIndexes = [.. Columns.Select(static column => column.lastClaimedLevelIndex)],
        };
        if (isUpdate)
            genericRewardTrack.UpdateStates(track, Pass.GetLevel());
        else
            genericRewardTrack.SetUp(Definition, track, Pass.GetLevel(), 1);
    }

    protected override void Refresh()
    {
        UpdateResetTimer();
        UpdateXpAndLevel();
        UpdateLevelSkipButton();
    }

    /// <summary>
    /// Claims all available rewards in the columns that the player owns. A column's rewards beyond the last level can only be claimed after all its others.
    /// </summary>
    public void OnAnyRewardClaimClicked()
    {
        var rewards = new List<GenericTrackReward>();
        int level = Pass.GetLevel(), last = HeroPass.GetHeroPassLevelCount() - 1, lastReached = Math.Min(level - 1, last);
        foreach (int column in claimOrder)
        {
            // At the start of a month, the pass is at level 0 and has no rewards to claim.
            if (level == 0 || !PassPerks.Owns(Definition.columns[column].product))
                continue;
            var claimed = Columns[column];
            int lastClaimed = claimed.lastClaimedLevelIndex;
            if (lastClaimed <= lastReached)
            {
                rewards.AddRange(HeroPass.GetPassRewards()[(lastClaimed + 1)..(lastReached + 1)].Select(row => row[column]));
                claimed.lastClaimedLevelIndex = lastReached;
            }
            if (lastClaimed < last)
                continue;
            rewards.AddRange(Enumerable.Repeat(HeroPass.GetEndlessPassRewards()[column], Math.Max(0, level - 1 - lastClaimed)));
            claimed.lastClaimedLevelIndex = level - 1;
        }
        Grant(rewards);
        Pass.RaiseRewardClaimed();
    }

    public void UpdateResetTimer() => resetTimerText.Text = ST.GameplayManager.resetController.OrNull() is { } calendar
        ? TimeLeft(ZavikIAPManager.IsPassMonthOver ? TimeSpan.Zero : calendar.GetTimeRemaining(GameResetType.Monthly))
        : "";

    public void UpdateXpAndLevel()
    {
        int level = Pass.GetLevel(), count = HeroPass.GetHeroPassLevelCount(), required = HeroPass.GetHeroPassRequiredXp(level);
        passLevelText.Text = $"{level}";
        passXpText.Text = $"{Pass.passXp} / {required}";
        (passXpSlider.Max, passXpSlider.Value) = (required, Pass.passXp);
        bool isEndless = Pass.freePassData.lastClaimedLevelIndex >= count - 1 && level >= count;
        maxLevelGroup.Object.Active = isEndless;
        // The track must end above the group with the rewards after the last level, even in short game windows.
        float bottomInset = isEndless
            ? MathF.Max(((RectTransform)Track.Parent!).Height - trackInsets.Y - maxLevelRewardTrackHeight, maxLevelGroup.Insets.W + maxLevelGroup.Height)
            : trackInsets.W;
        Track.Insets = trackInsets with { W = bottomInset };
        if (!isEndless)
            return;
        UpdateMaxLevelGroup();
        genericRewardTrack.SnapTo(count, 0.05f);
    }

    public void UpdateMaxLevelGroup()
    {
        int maxPending = 0;
        for (int i = 0; i < itemContainers.Count; i++)
        {
            var slot = itemContainers[i];
            var reward = HeroPass.GetEndlessPassRewards()[i];
            string? product = Definition.columns[i].product;
            int pending = Pass.GetLevel() - Columns[i].lastClaimedLevelIndex - 1;
            slot.SetData(reward.currencyType, reward.amount);
            slot.HideType();
            slot.RemoveOnClick();
            slot.RemoveClaimable();
            slot.SetUnlocked();
            if (!PassPerks.Owns(product))
                TrackReward.Lock(slot, product!);
            else if (pending >= 1)
            {
                maxPending = Math.Max(maxPending, pending);
                slot.SetClaimable();
                TrackReward.OnClick(slot, OnAnyRewardClaimClicked);
            }
            slot.RemoveSubscriptions();
        }
        maxLevelText.Text = $"{Pass.GetLevel()}<br><size=28>{ST.Text("available_rewards_after_max_heropass_level", maxPending)}</size>";
    }

    /// <summary>Places the button that buys the next level between that level and the previous one, or hides it after the last level.</summary>
    public void UpdateLevelSkipButton()
    {
        if (genericRewardTrack.GetSkipStepButton() is not { } skip)
            return;
        int level = Pass.GetLevel();
        skip.SetButtonVisibility(level < HeroPass.GetHeroPassLevelCount());
        if (level >= HeroPass.GetHeroPassLevelCount() || genericRewardTrack.GetStepId(level) is not { } next)
            return;
        var buttonRect = (RectTransform)skip.Transform;
        buttonRect.Position = next.GetIconPosition();
        var offset = new System.Numerics.Vector2(0, SkipButtonShift);
        buttonRect.AnchoredPosition += offset;
        // Above the first row, the button would be cut off. Place it below the row instead.
        if (buttonRect.LocalPosition.Y > ((RectTransform)buttonRect.Parent!).Area.Max.Y - SkipButtonShift / 2f)
            buttonRect.AnchoredPosition -= offset * 2;
        buttonRect.SetAsLastSibling();
        skip.ClearOnClick();
        skip.SetCurrencySpender(CurrencyType.Gem, HeroPass.GetHeroPassLevelUpgradeCost(level));
        // The player may reach the level while the confirmation is open.
        skip.isStillWorthIt = () => Pass.GetLevel() == level;
        skip.WhenPaid(static () =>
        {
            ST.AudioManager.PlaySound("HeroPassOpen");
            Pass.LevelUp();
            ST.SaveManager.ForcedRemoteAndLocalSave();
        });
    }

    public void LevelInfoButtonOnClick()
    {
        int[] amounts =
        [
            HeroPass.heroPassXpPerWorldBoss, HeroPass.heroPassXpPerEpicTreasureChest, HeroPass.heroPassXpPerRiftCompletion,
            HeroPass.heroPassXpPerLabCompletion, HeroPass.heroPassXpPerTowerCompletion, HeroPass.heroPassXpPerQuestComplete,
        ];
        string[] lines =
        [
            ST.Text("hero_pass_xp_info"), "", .. amounts.Select(static (amount, i) => $"{i + 1}. {ST.Text($"hero_pass_xp_info_line_{i + 1}", amount)}")
        ];
        ST.UIManager.ShowBasicPopUp(
            ST.Text("i_understand"), ST.Text("hero_pass_xp_info_title"), string.Concat(lines.Select(static line => line + "<br>")), 650);
    }
}
