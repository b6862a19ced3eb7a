using static Game.BossTowerController.BossTowerFeatureSettings;

namespace Game;

/// <summary>Lets the player choose a level of the tower, and shows its boss, dangers and rewards.</summary>
public class BossTowerPanel : PlainWindow
{
    private const int StoryQuest = 34, FreeLevels = 2, LeaderboardLevel = 60, MaxPurchases = 50;

    /// <summary>Maximum number of levels that a boss can be above the hero before the boss's level is shown in red.</summary>
    private const int MaxLead = 5;

    public CanvasGroup canvasGroup = null!;
    public RectTransform uiGroup = null!;
    public GenericInfiniteLevelSelector levelSelectorScrollBar = null!;
    public Transform bossHolder = null!;
    public UiSparks bossPoof = null!;
    public Image glow = null!;
    public Label raidLevelText = null!;
    public Label bossNameText = null!;
    public Label bossHealthText = null!;
    public Label bossLevelText = null!;
    public Label dailyEntriesText = null!;
    public Label continueStoryText = null!;
    public SceneObject enterGroup = null!;
    public SceneObject enterRedBadge = null!;
    public SceneObject sweepRedBadge = null!;
    public SceneObject affixTitle = null!;
    public RectTransform affixContainer = null!;
    public AffixContainerController affixContainerPrefab = null!;
    public RectTransform rewardsContainer = null!;
    public RectTransform firstTimeRewardsContainer = null!;
    public SceneObject claimedRewardsGroup = null!;
    public Button leaderboardButton = null!;
    public Button addEntryButton = null!;
    public Button enterButton = null!;
    public Button sweepButton = null!;

    [NotAuthored] public int currentlySelectedLevelInUI = -1;
    private EnemyType? viewingBossType;
    private int bossRequest;

    private static PlayerProgressData Progress => ST.SaveManager.playerProgressData;

    /// <summary>
    /// Number of daily entries that have been used. Extra attempts that the story allows don't count. Otherwise a purchased entry would only make up for them.
    /// </summary>
    private static int Used => Math.Min(Progress.GetUsedLimit(LimitedUseageContent.BossTower), dailyFreeEntries);

    /// <summary>
    /// Whether the player can enter. While a quest requires a victory in the tower, they can try as often as they like, so that the story doesn't have to wait
    /// until midnight.
    /// </summary>
    private static bool IsEntryLeft =>
        Used < dailyFreeEntries || ST.QuestManager.IsAskedFor(static task => task.type == QuestObjectiveType.ReachTowerLevel);

    protected override CanvasGroup Content => canvasGroup;

    /// <summary>Closes immediately, because the boss's 3D model can't fade out.</summary>
    protected override (float Seconds, float Size) Exit => (0, 1);

    protected override string CloseSound => "ButtonNegative";

    protected override void Created()
    {
        sweepButton.Click.Add(OnSweepClicked);
        enterButton.Click.Add(OnEnterClicked);
        enterButton.ExplainLock(() => IsEntryLeft ? ST.Text("lab_unlock", 1) : ST.Text("rift_not_enough_entries"));
        addEntryButton.Click.Add(OnAddEntryClicked);
    }

    protected override void Deactivated() => ST.UIManager.OrNull()?.HideOverlayCanvas(false);

    protected override void FirstFrame()
    {
        base.FirstFrame();
        // Hide everything except the header, the notifications, and windows that open on top of this one.
        var ui = ST.UIManager;
        ui.HideOverlayCanvas(true);
        ui.UnHideHeaderCanvas();
        ui.UnHideOverlayCanvas();
        ui.UnHideNotificationCanvas();
        leaderboardButton.Object.Active = ST.GameplayManager.playerLevelController.playerLevel >= LeaderboardLevel;
        leaderboardButton.Click.Add(() =>
        {
            ST.UIManager.OpenLeaderboard(LeaderboardDataFactory.bossTowerData, ST.UIManager.OpenTheTowerPanel);
            Close();
        });
        ST.AudioManager.PlaySound("CageOpen", isForced: true);
        canvasGroup.TweenAlpha(1, 0.2).From(0);
        uiGroup.TweenScale(1, 0.3).From(1.05f);
        Progress.AddOrUpdateLimit(LimitedUseageContent.BossTower, dailyFreeEntries, ResetType.IntervalInDailyMidnight, 0, 1);
        Progress.AddOrUpdateLimit(LimitedUseageContent.BossTowerDailyEntryPurchase, MaxPurchases, ResetType.IntervalInDailyMidnight, 0, 1);
        int highest = Progress.bossTowerData.highestCompletedLevel;
        currentlySelectedLevelInUI = Progress.bossTowerData.lastLevel + 1 ?? highest + 2;
        levelSelectorScrollBar.SetUp(currentlySelectedLevelInUI, highest + 1, highest + 15, 10, 10, 0.125f);
        levelSelectorScrollBar.OnLevelSelected += OnBarLevelSelected;
        SelectLevel(currentlySelectedLevelInUI);
        // A new day brings new entries and different anomalies.
        this.WhenDayBegins(() => SelectLevel(currentlySelectedLevelInUI));
    }

    private void OnBarLevelSelected(int level)
    {
        if (level != currentlySelectedLevelInUI)
            SelectLevel(level);
    }

    /// <param name="uiLevel">Level, starting from 1.</param>
    public void SelectLevel(int uiLevel)
    {
        int level = currentlySelectedLevelInUI = Math.Max(1, uiLevel), highest = Progress.bossTowerData.highestCompletedLevel;
        bool isCleared = highest >= level - 1, isUnlocked = level <= FreeLevels || ST.QuestManager.IsQuestCompleted(StoryQuest), hasEntry = IsEntryLeft;
        raidLevelText.Text = ST.Text("level_x", level);
        raidLevelText.Transform.TweenScale(1, 0.5).From(1.35f).Ease(Ease.OutBack);
        enterGroup.Active = isUnlocked;
        continueStoryText.Object.Active = !isUnlocked;
        continueStoryText.Text = ST.Text("continue_story_to_unlock_tower_level");
        // The extra attempts that a quest allows can't be swept.
        sweepButton.Object.Active = sweepRedBadge.Active = isCleared && Used < dailyFreeEntries;
        enterButton.Interactable = enterRedBadge.Active = isUnlocked && hasEntry && highest >= level - 2;
        // Don't sell entries that the story gives away.
        addEntryButton.Object.Active = Used > 0 && (Used < dailyFreeEntries || !hasEntry)
            && Progress.GetUsedLimit(LimitedUseageContent.BossTowerDailyEntryPurchase) < dailyExtraEntries;
        string entries = $"{Used}/{dailyFreeEntries}";
        dailyEntriesText.Text = ST.Text("todays_attempts", hasEntry ? entries : $"<color=red>{entries}</color>");

        var setUp = GetBossTowerLevelSetupFor(level - 1);
        SetBossVisual(setUp.bossType).Forget();
        bossNameText.TweenText(EnemyManager.GetEnemyName(setUp.bossType, 1), 0.5);
        bossHealthText.Text = "HP: " + ST.FormatNumber(GetBossHealthForLevel(level - 1));
        int bossLevel = GetBossLevelForLevel(level - 1);
        bossLevelText.Text = ST.Text("abbr_level_x", bossLevel);
        bossLevelText.Color = bossLevel > ST.GameplayManager.playerLevelController.playerLevel + MaxLead ? ST.Bad : Color.White;
        ShowRewards(rewardsContainer, GetDefaultRewardsForLevel(level));
        ShowRewards(firstTimeRewardsContainer, GetFirstTimeClearRewardsForLevel(level));
        claimedRewardsGroup.Active = isCleared;
        firstTimeRewardsContainer.Object.Active = !isCleared;

        affixContainer.DestroyAllChildren();
        affixTitle.Active = setUp.affixes is not null || setUp.anomalies is not null;
        foreach (var affix in setUp.affixes ?? [])
            affixContainerPrefab.Instantiate(affixContainer).SetData(affix);
        foreach (var anomaly in setUp.anomalies ?? [])
            affixContainerPrefab.Instantiate(affixContainer).SetData(anomaly);
    }

    private static void ShowRewards(RectTransform container, OrderedDictionary<CurrencyType, int> rewards)
    {
        container.DestroyAllChildren();
        foreach (var (currency, amount) in rewards)
            ItemContainer.AddTo(container, currency, amount);
    }

    /// <summary>Shows the boss's 3D model. If the player scrolls quickly, only the last boss appears.</summary>
    private async Task SetBossVisual(EnemyType bossType)
    {
        int request = ++bossRequest;
        if (viewingBossType == bossType)
            return;
        await ST.EnemyManager.LoadEnemyPrefabList([bossType]);
        if (!this.Alive() || request != bossRequest)
            return;
        viewingBossType = bossType;
        bossHolder.DestroyAllChildren();
        var enemy = ST.EnemyManager.InstantiateEnemy(bossType, bossHolder.Position, bossHolder.Rotation, bossHolder, 1, chanceToSpawnGoblin: false);
        var body = enemy.bodyTransform;
        body.SetParent(bossHolder, keepWorldPose: false);
        // The Cage's origin is the center of its body, not its feet.
        body.LocalPosition = bossType == EnemyType.BossTheCage ? new(0, 2, 0) : default;
        body.LocalScale *= SizeOf(bossType);
        body.Object.SetLayerOfTree(Layer.UI);
        enemy.Object.DestroyNow();
        // Show the boss awake, not asleep.
        body.Object.GetInChildren<Animator>()?.Play("Idle");
        body.Object.GetInChildren<BossSkin>()?.Calm();
        bossPoof.Burst(40);
        glow.TweenColor(ST.EnemyManager.GetEnemyColorTheme(bossType).WithAlpha(0.8f), 0.5);
    }

    /// <summary>Returns the scale at which a boss fits the window.</summary>
    private static float SizeOf(EnemyType boss) => boss switch
    {
        EnemyType.BossElderDragon => 0.64f,
        EnemyType.BossSwampHound => 1.15f,
        EnemyType.BossMoltenLord => 0.8f,
        EnemyType.BossGlaciron => 0.9f,
        EnemyType.BossTheCage => 0.75f,
        EnemyType.BossWargoth => 0.9f,
        EnemyType.BossZozivoda => 1.05f,
        _ => 1,
    };

    public void OnEnterClicked()
    {
        var hub = ST.GameplayManager;
        if (!canvasGroup.Interactable || !hub.IsInGame() || !hub.player.Alive() || !IsEntryLeft)
            return;
        canvasGroup.Interactable = false;
        int level = currentlySelectedLevelInUI - 1;
        Progress.bossTowerData.lastLevel = level;
        hub.StartBossTower(level);
        ST.SaveManager.ForcedRemoteAndLocalSave();
        Close();
    }

    /// <summary>Gives the player the normal rewards of a level that they have already won, without a fight.</summary>
    public void OnSweepClicked()
    {
        int level = currentlySelectedLevelInUI;
        if (Used >= dailyFreeEntries || Progress.bossTowerData.highestCompletedLevel < level - 1)
            return;
        Progress.UseLimit(LimitedUseageContent.BossTower);
        var rewards = new RewardCollection();
        foreach (var (currency, amount) in GetDefaultRewardsForLevel(level))
            rewards.Grant(currency, amount);
        ST.GameplayManager.player.Object.GetInChildren<QVRelic>()?.GainXp(GameProgressConfig.CalculateRelicXp(GameMode.BossTower, level) / 2);
        ST.SaveManager.playerAccountData.shopData.heroPass.GainXp(GameProgressConfig.ShopSettings.HeroPass.heroPassXpPerTowerCompletion);
        ST.GameplayManager.bossTowerController.ExternalTowerCompleteInvoke();
        ST.UIManager.RewardsClaimed(rewards);
        SelectLevel(level);
    }

    public void OnAddEntryClicked()
    {
        int bought = Progress.GetUsedLimit(LimitedUseageContent.BossTowerDailyEntryPurchase);
        ST.UIManager.ShowGenericPopUp(
            ST.Text("confirmation"), ST.Text("extra_entry_confirmation_desc"),
            [
                new(ST.Text("cancel"), ButtonGenericTypes.Negative),
                // Don't sell an entry if a new day has begun while the pop-up was open, because all entries are back.
                GenericPopUp.PopUpButton.ForGems(ST.Text("add"), ST.Doubled(BaseExtraTheTowerDailyEntryPrice, bought), AddEntry, static () => Used > 0),
            ],
            350, hideCloseButtons: true);
    }

    private void AddEntry()
    {
        Progress.SetUsedLimit(LimitedUseageContent.BossTower, Used - 1);
        Progress.UseLimit(LimitedUseageContent.BossTowerDailyEntryPurchase);
        ST.SaveManager.ForcedRemoteAndLocalSave();
        if (this.Alive())
            SelectLevel(currentlySelectedLevelInUI);
    }
}
