using System.Numerics;

namespace Game;

// Event subscriptions, and what the header checks every frame.
public partial class HeaderController
{
    /// <summary>Seconds between updates of the clock and the battery level.</summary>
    private const float updateInterval = 30;

    /// <summary>Hero level from which a badge points out new mail and the Discord reward.</summary>
    private const int RedDotLevel = 6;

    public float defaultCombatWindowOffsetX = -10;
    public float defaultCombatWindowOffsetY = -340;
    public float combatWindowOffsetDuingBossFightY = -445;
    public float combatWindowOffsetDuingLabyrinthY = -515;

    private double nextUpdateTime;
    private Vector2 extraCurrencyOriginalPos;
    private bool extraCurrenciesMoved;

    private float combatWindowOffsetDuingEternalRiftY => eternalRiftHeader.OrNull()?.pickedTemporaryUpgrades.Count >= 8 ? -480 : -435;

    protected override void Created()
    {
        extraCurrencyOriginalPos = extraCurrencyContainerParent.AnchoredPosition;
        breadCrumbButtonMenu.Click.Add(BreadCrumbButtonOnClick);
        breadCrumbButtonGame.Click.Add(BreadCrumbButtonOnClick);
        playerDetailsButton.Click.Add(OpenPlayerDetails);
        levelXpButton.Click.Add(BubbleLevelXp);
        masteryXpButton.Click.Add(BubbleMasteryXp);
        ST.OnSceneTransitionComplete += CheckWorldCurrencies;
        ZavikIAPManager.AnyHeroPassStatusUpdated += OnHeroPassStatusUpdated;
        overBothMobile.Active = true;
    }

    protected override void Activated() => this.WhenHeroIsHere(HeroSpawnOrder.Screens, Connect);

    private void Connect()
    {
        Hub.OnHeroPowerChange.While(this, UpdatePlayerInfo);
        Hub.playerLevelController.OnPlayerGainXp.While(this, OnPlayerXpGain);
        Hub.playerLevelController.OnPlayerLevelUp.While(this, OnLevelUp);
        Hub.player.stats.OnStatChange.While(this, OnPlayerStatChange);
        ST.SaveManager.playerAccountData.OnPlayerNameChanged.While(this, OnPlayerNameChange);
        ST.MasteryManager.OnMasteryGainXp.While(this, OnMasteryXpGain);
        ST.MasteryManager.OnMasteryLevelUp.While(this, UpdatePlayerInfo);
        ST.MasteryManager.OnMasteryChange.While(this, UpdatePlayerInfo);
        UpdatePlayerInfo();
        UpdatePlayerHpBar();
    }

    protected override void Frame()
    {
        if (!ST.GameplayManager.Alive())
            return;
        PlaceCombatDetails();
        PlaceExtraCurrencies();
        if (Hub.playerLevelController.OrNull()?.playerLevel >= RedDotLevel)
            dropDownMenuRedDot.Active = Hub.playerClientData.UnreadMailCount >= 1 || !ST.SaveManager.playerAccountData.discordLinkRewardClaimed;
        if (Time.Now < nextUpdateTime)
            return;
        UpdateMobileStatus();
        nextUpdateTime = Time.Now + updateInterval;
    }

    public CombatDetailsController? GetCombatDetails() => combatDetailsController;

    public void ShowCombatDetails() => combatDetailsController.OrNull()?.Object.Active = true;

    public void HideCombatDetails() => combatDetailsController.OrNull()?.Object.Active = false;

    private void PlaceCombatDetails()
    {
        if (!SaveManager.options.combatDetailsOn || combatDetailsController.OrNull() is not { } details)
            return;
        ((RectTransform)details.Transform).AnchoredPosition = new(defaultCombatWindowOffsetX,
            Hub.Rules.header == ModeHeader.Tall ? combatWindowOffsetDuingLabyrinthY
            : Hub.IsInBossFight() ? combatWindowOffsetDuingBossFightY
            : Hub.Rules.header == ModeHeader.Bar ? combatWindowOffsetDuingEternalRiftY
            : MathF.Min(defaultCombatWindowOffsetY, BottomOfRightColumn((RectTransform)details.Transform.Parent!)));
    }

    /// <summary>Returns the Y position just below the quest tracker and the currency counters, relative to the parent's upper edge.</summary>
    private float BottomOfRightColumn(RectTransform parent)
    {
        const float margin = 14;
        float top = parent.Area.Max.Y, lowest = top;
        if (ST.UIManager.GetQuestPanelHeight() > 0)
            Include(ST.UIManager.questPanel);
        if (extraCurrencyContainerParent.Object.Active && extraCurrencyContainerParent.Children.LastOrDefault() is RectTransform last)
            Include(last);
        return lowest - top - margin;

        void Include(RectTransform part) => lowest = MathF.Min(lowest, parent.FromScreen(part.ToScreen(part.Area.Min)).Y);
    }

    /// <summary>Creates the counters for the current world. Called after each scene change.</summary>
    public void CheckWorldCurrencies()
    {
        extraCurrencyContainerParent.DestroyAllChildrenImmediate();
        if (!ST.GameplayManager.Alive() || Hub.gameMode != GameMode.OpenWorld
            || !GameProgressConfig.Rewards.WorldSpecificCurrencyTrackersForHeader.TryGetValue(Hub.GetWorldLevel(), out var currencies) || currencies.Count == 0)
        {
            HideExtraContainers();
            return;
        }
        extraCurrencyContainerParent.Object.Active = true;
        foreach (var currency in currencies)
        {
            var counter = currencyContainerPrefab.Instantiate(extraCurrencyContainerParent);
            counter.SetUp(currency);
            counter.ShowBubbleOnClick(active: true, worldCanvas: false, doUpdateCheckForRayCastAndHide: true);
        }
    }

    /// <summary>Hides the currency counters, for example because a boss fight needs the space.</summary>
    public void HideExtraContainers() => extraCurrencyContainerParent.Object.Active = false;

    public void ShowIfNeededExtraContainers() => extraCurrencyContainerParent.Object.Active = extraCurrencyContainerParent.Children.Count > 0;

    /// <summary>Moves the counters below the quest tracker, or back if there is no active quest.</summary>
    private void PlaceExtraCurrencies()
    {
        if (!extraCurrencyContainerParent.Object.Active)
            return;
        // Hide the counters while a page is open. They belong to the header, which is in front of the page, and would cover the page's first lines.
        var group = extraCurrencyContainerParent.Get<CanvasGroup>()!;
        group.BlocksTouches = !ST.UIManager.windows.IsOn;
        group.Alpha = group.BlocksTouches ? 1 : 0;
        if (ST.QuestManager.AnyQuestActive())
        {
            const float margin = 75;
            extraCurrencyContainerParent.AnchoredPosition = extraCurrencyOriginalPos - new Vector2(0, ST.UIManager.GetQuestPanelHeight() + margin);
            extraCurrenciesMoved = true;
        }
        else if (extraCurrenciesMoved)
        {
            extraCurrencyContainerParent.AnchoredPosition = extraCurrencyOriginalPos;
            extraCurrenciesMoved = false;
        }
    }

    /// <summary>Updates the hero pass icons. Calls within a second are combined, because the store reports each pass separately.</summary>
    public void OnHeroPassStatusUpdated()
    {
        this.OnceSoon(() =>
        {
            heroPassInGameActiveIcon.Active = heroPassMenuActiveIcon.Active = ZavikIAPManager.IsHeroPassActive;
            heroPassPlusInGameActiveIcon.Active = heroPassPlusMenuActiveIcon.Active = ZavikIAPManager.IsHeroPassPlusActive;
        }, 1);
    }
}
