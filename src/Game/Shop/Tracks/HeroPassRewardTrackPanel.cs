using static Game.GameProgressConfig.ShopSettings;

namespace Game;

/// <summary>The pass of the month: its levels, what they pay, and endless rewards beyond the last one.</summary>
public partial class HeroPassRewardTrackPanel : RewardTrackPage
{
    private const int SkipButtonShift = 98;

    /// <summary>In the order in which a claim pays them.</summary>
    private static readonly int[] claimOrder = [1, 2, 0];

    public Label passLevelText = null!;
    public Label passXpText = null!;
    public Slider passXpSlider = null!;
    public Label resetTimerText = null!;
    public Button infoButton = null!;

    // Beyond the last level.
    public RectTransform maxLevelGroup = null!;
    public List<ItemContainer> itemContainers = [];
    public Label maxLevelText = null!;
    public float maxLevelRewardTrackHeight = 835;

    private System.Numerics.Vector4 trackInsets;

    protected override string UpdateTag => "PassUpdateCall";

    private static PlayerShopData.HeroPass Pass => ST.SaveManager.playerAccountData.shopData.heroPass;

    private static GenericRewardTrackDefinition Definition => GenericRewardTracksFactory.GetDefinition(GenericRewardTrackType.HeroPass)!;

    private static PlayerShopData.HeroPass.HeroPassData[] Columns => [Pass.freePassData, Pass.heroPassData, Pass.heroPassPlusData];

    private RectTransform Track => (RectTransform)genericRewardTrack.Transform;

    protected override void Created()
    {
        base.Created();
        trackInsets = Track.Insets;
        infoButton.Click.Add(LevelInfoButtonOnClick);
        genericRewardTrack.OnRewardClaimClicked += OnAnyRewardClaimClicked;
        Pass.OnHeroPassXpGain += XpGained;
        Pass.OnHeroPassLevelUp += LevelReached;
    }

    protected override void Deactivated()
    {
        base.Deactivated();
        genericRewardTrack.OnRewardClaimClicked -= OnAnyRewardClaimClicked;
        if (!ST.SaveManager.Alive())
            return;
        Pass.OnHeroPassXpGain -= XpGained;
        Pass.OnHeroPassLevelUp -= LevelReached;
        ST.UIManager.OrNull()?.MainMenuView.OrNull()?.RefreshSpecificBadge(MenuButtonType.HeroPass);
    }

    private void XpGained() => UpdateCall(false);

    private void LevelReached() => UpdateCall(true);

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

    /// <summary>Claims everything in the columns that the player owns. A column that was behind gets its endless rewards with the next claim.</summary>
    public void OnAnyRewardClaimClicked()
    {
        var rewards = new List<GenericTrackReward>();
        int level = Pass.GetLevel(), last = HeroPass.GetHeroPassLevelCount() - 1, end = Math.Min(level - 1, last);
        foreach (int column in claimOrder)
        {
            // Right after the month has begun there is no level yet.
            if (level == 0 || !PassPerks.Owns(Definition.columns[column].product))
                continue;
            var claimed = Columns[column];
            int before = claimed.lastClaimedLevelIndex;
            if (before <= end)
            {
                rewards.AddRange(HeroPass.GetPassRewards()[(before + 1)..(end + 1)].Select(row => row[column]));
                claimed.lastClaimedLevelIndex = end;
            }
            if (before < last)
                continue;
            rewards.AddRange(Enumerable.Repeat(HeroPass.GetEndlessPassRewards()[column], Math.Max(0, level - 1 - before)));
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
        // Low windows have less than that height above the group.
        float below = isEndless
            ? MathF.Max(((RectTransform)Track.Parent!).Height - trackInsets.Y - maxLevelRewardTrackHeight, maxLevelGroup.Insets.W + maxLevelGroup.Height)
            : trackInsets.W;
        Track.Insets = trackInsets with { W = below };
        if (!isEndless)
            return;
        UpdateMaxLevelGroup();
        genericRewardTrack.SnapTo(count, 0.05f);
    }

    public void UpdateMaxLevelGroup()
    {
        int most = 0;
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
                TrackReward.Close(slot, product!);
            else if (pending >= 1)
            {
                most = Math.Max(most, pending);
                slot.SetClaimable();
                TrackReward.OnClick(slot, OnAnyRewardClaimClicked);
            }
            slot.RemoveSubscriptions();
        }
        maxLevelText.Text = $"{Pass.GetLevel()}<br><size=28>{ST.Text("available_rewards_after_max_heropass_level", most)}</size>";
    }

    /// <summary>The next level can be bought: the button hangs between it and the one before.</summary>
    public void UpdateLevelSkipButton()
    {
        if (genericRewardTrack.GetSkipStepButton() is not { } skip)
            return;
        int level = Pass.GetLevel();
        skip.SetButtonVisibility(level < HeroPass.GetHeroPassLevelCount());
        if (level >= HeroPass.GetHeroPassLevelCount() || genericRewardTrack.GetStepId(level) is not { } next)
            return;
        var place = (RectTransform)skip.Transform;
        place.Position = next.GetIconPosition();
        var shift = new System.Numerics.Vector2(0, SkipButtonShift);
        place.AnchoredPosition += shift;
        // Over the first row it would be cut off.
        if (place.LocalPosition.Y > ((RectTransform)place.Parent!).Area.Max.Y - SkipButtonShift / 2f)
            place.AnchoredPosition -= shift * 2;
        place.SetAsLastSibling();
        skip.ClearOnClick();
        skip.SetCurrencySpender(CurrencyType.Gem, HeroPass.GetHeroPassLevelUpgradeCost(level));
        skip.SetButtonOnClick(static isPaid =>
        {
            if (!isPaid)
                return;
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
        ST.UIManager.ShowGenericPopUpForced(
            ST.Text("hero_pass_xp_info_title"), string.Concat(lines.Select(static line => line + "<br>")),
            [new(ST.Text("i_understand"), ButtonGenericTypes.Positive)], 650, hideCloseButtons: true);
    }
}
