using System.Numerics;

namespace Game;

// What the header follows: events of the game, and each frame the places of its windows.
public partial class HeaderController
{
    private const int HeroPassTag = 95557454;

    /// <summary>Seconds between two looks at clock and battery.</summary>
    private const float updateInterval = 30;

    /// <summary>Mail and the chat's reward are pointed out from here on.</summary>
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

    protected override void Destroyed()
    {
        ST.OnSceneTransitionComplete -= CheckWorldCurrencies;
        ZavikIAPManager.AnyHeroPassStatusUpdated -= OnHeroPassStatusUpdated;
    }

    protected override void Activated() => this.WhenHeroIsHere(HeroStep.Screens, Connect);

    protected override void Deactivated() => Follow(false);

    private void Connect()
    {
        Follow(false);
        Follow(true);
        UpdatePlayerInfo();
        UpdatePlayerHpBar();
    }

    private void Follow(bool on)
    {
        if (ST.GameplayManager.OrNull() is { } hub)
        {
            hub.OnHeroPowerChange -= UpdatePlayerInfo;
            if (on)
                hub.OnHeroPowerChange += UpdatePlayerInfo;
            if (hub.playerLevelController.OrNull() is { } level)
            {
                level.OnPlayerGainXp -= OnPlayerXpGain;
                level.OnPlayerLevelUp -= OnLevelUp;
                if (on)
                {
                    level.OnPlayerGainXp += OnPlayerXpGain;
                    level.OnPlayerLevelUp += OnLevelUp;
                }
            }
            if (hub.player.OrNull() is { } player)
            {
                var account = ST.SaveManager.playerAccountData;
                player.stats.OnStatChange -= OnPlayerStatChange;
                account.OnPlayerNameChanged -= OnPlayerNameChange;
                if (on)
                {
                    player.stats.OnStatChange += OnPlayerStatChange;
                    account.OnPlayerNameChanged += OnPlayerNameChange;
                }
            }
        }
        if (ST.MasteryManager.OrNull() is { } masteries)
        {
            masteries.OnMasteryGainXp -= OnMasteryXpGain;
            masteries.OnMasteryLevelUp -= UpdatePlayerInfo;
            masteries.OnMasteryChange -= UpdatePlayerInfo;
            if (on)
            {
                masteries.OnMasteryGainXp += OnMasteryXpGain;
                masteries.OnMasteryLevelUp += UpdatePlayerInfo;
                masteries.OnMasteryChange += UpdatePlayerInfo;
            }
        }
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

    // The window of dealt damage.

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
            : MathF.Min(defaultCombatWindowOffsetY, LowestAtTheRight((RectTransform)details.Transform.Parent!)));
    }

    /// <summary>Where the quest tracker ends, and the counters below it.</summary>
    private float LowestAtTheRight(RectTransform within)
    {
        const float margin = 14;
        float top = within.Area.Max.Y, lowest = top;
        if (ST.UIManager.GetQuestPanelHeight() > 0)
            Below(ST.UIManager.questPanel);
        if (extraCurrencyContainerParent.Object.Active && extraCurrencyContainerParent.Children.LastOrDefault() is RectTransform last)
            Below(last);
        return lowest - top - margin;

        void Below(RectTransform thing) => lowest = MathF.Min(lowest, within.FromScreen(thing.ToScreen(thing.Area.Min)).Y);
    }

    // The counters of what only this world pays.

    /// <summary>A scene has been entered.</summary>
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
            counter.ShowBubbleOnClick(true, false, true);
        }
    }

    /// <summary>A boss fight needs the place.</summary>
    public void HideExtraContainers() => extraCurrencyContainerParent.Object.Active = false;

    public void ShowIfNeededExtraContainers() => extraCurrencyContainerParent.Object.Active = extraCurrencyContainerParent.Children.Count > 0;

    /// <summary>They stand below the quest tracker while there is one.</summary>
    private void PlaceExtraCurrencies()
    {
        if (!extraCurrencyContainerParent.Object.Active)
            return;
        // Pages lie below the header: the counters would cover their first lines.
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

    /// <summary>The store tells its passes one by one: the badges follow a moment later, once.</summary>
    public void OnHeroPassStatusUpdated()
    {
        this.OnceSoon(HeroPassTag, () =>
        {
            heroPassInGameActiveIcon.Active = heroPassMenuActiveIcon.Active = ZavikIAPManager.IsHeroPassActive;
            heroPassPlusInGameActiveIcon.Active = heroPassPlusMenuActiveIcon.Active = ZavikIAPManager.IsHeroPassPlusActive;
        }, 1);
    }
}
