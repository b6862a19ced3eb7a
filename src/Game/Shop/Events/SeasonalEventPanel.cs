using System.Numerics;

namespace Game;

public enum SeasonalEventPanelTab
{
    Attempt = 0,
    Tasks = 1,
    Shop = 2,
    Packs = 3,
}

/// <summary>
/// The window of a seasonal event. It has tabs for prize draws, ways to earn their currency, the event's shop, and packs. Derived classes animate the
/// draws.
/// </summary>
public abstract class SeasonalEventPanel : SeasonalEventWindow
{
    private const float updateInterval = 1;
    private const int MaxDraws = 10;

    /// <summary>A tab and the button that opens it.</summary>
    [Authored]
    public class SeasonalEventPanelTabSettings
    {
        public RectTransform tabPanel = null!;
        public SeasonalEventPanelTabButton tabButton = null!;
    }

    public OrderedDictionary<SeasonalEventPanelTab, SeasonalEventPanelTabSettings> tabButtons = [];

    public SeasonalEventDiscountPackContainer seasonalEventPackPurchasePrefab = null!;
    public Transform packsTabContainer = null!;

    public SeasonalGenericTaskContainer seasonalGenericTaskContainer = null!;
    public Transform tasksContainer = null!;
    public Label taskDescriptionText = null!;
    public Label progressText = null!;
    public Image progressSlider = null!;

    /// <summary>Shown once the event's currency can't drop anymore today.</summary>
    public SceneObject completed = null!;

    public SeasonalEventShopItemContainer seasonalEventShopItemContainerPrefab = null!;
    public Transform shopContainer = null!;

    /// <summary>Covers the window and blocks clicks while a draw is animated.</summary>
    public SceneObject inputBlocker = null!;
    public CurrencyContainerController[] currencyContainers = [];
    public Label titleText = null!;
    public Label endsInText = null!;
    public Label guaranteedRewardCounterText = null!;
    public RewardSliderBar thresholdRewardsBar = null!;
    public Button chancesButton = null!;
    public GenericButton attemptButtonSingle = null!;
    public GenericButton attemptButtonMultiple = null!;
    public Toggle skipAnimationToggle = null!;
    public SceneObject bigWinVfx = null!;

    [NotAuthored] public SeasonalEventPanelTab? currentTab;
    [NotAuthored] public SeasonalEventType? eventType;
    [NotAuthored] public bool isInitialized;
    private string? previouslyPlayingMusic;
    private float updateTimer;

    protected SeasonalEventType Type => eventType!.Value;

    private string SkipKey => $"SeasonalEventPanelSkipAnimation{eventType}";

    protected override double Settle => 0.25;

    protected override void Closing()
    {
        base.Closing();
        if (!isInitialized)
            return;
        Preferences.SetInt(SkipKey, skipAnimationToggle.IsOn ? 1 : 0);
        Preferences.Flush();
    }

    /// <summary>Called once the window has been filled.</summary>
    protected virtual void Initialized() { }

    /// <summary>Plays the animation of one or more draws. Implementations must call <see cref="ShowResult"/> at its end.</summary>
    protected virtual void OnAttemptMade((RewardCollection? Rewards, List<int>? Keys) result) { }

    protected override void Created()
    {
        if (Events.GetMusicTypeForFirstActiveEvent(EventMusicType.EventMenu) is { Length: > 0 } music)
        {
            previouslyPlayingMusic = ST.AudioManager.lastMusicPlaying;
            ST.AudioManager.PlayMusic(music);
        }
        ST.UIManager.viewingSeasonalEventPanel.Add(this);
        foreach (var (tab, settings) in tabButtons)
        {
            settings.tabPanel.Object.Active = false;
            settings.tabButton.SetRedBadgeActive(false);
            settings.tabButton.SetSelected(false);
            settings.tabButton.button.Click.Clear();
            settings.tabButton.button.Click.Add(() => SwitchTab(tab));
        }
    }

    protected override void Activated()
    {
        bigWinVfx.Active = false;
        if (isInitialized)
            Subscribe();
    }

    protected override void Deactivated()
    {
        if (ST.UIManager.OrNull() is not { } ui)
            return;
        ui.viewingSeasonalEventPanel.Remove(this);
        if (previouslyPlayingMusic is { } music)
            ST.AudioManager.PlayMusic(music);
        previouslyPlayingMusic = null;
    }

    private void Subscribe()
    {
        ST.CurrencyManager.OnCurrencyChange.While(this, CurrencyChanged);
        Events.OnAnyPanelUpdatePing.While(this, OnPanelUpdatePing);
    }

    public void SetUp(SeasonalEventType type)
    {
        if (!Events.TryGetValidEventData(type, out var definition, out _))
        {
            Close();
            return;
        }
        eventType = type;
        titleText.Text = definition.GetName();
        endsInText.Text = definition.GetEndsIn();
        thresholdRewardsBar.SetUp(type);
        skipAnimationToggle.IsOn = Preferences.GetInt(SkipKey) == 1;
        chancesButton.Click.Add(() => ST.UIManager.ShowChancesPopUp(type));
        isInitialized = true;

        foreach (var (id, pack) in definition.packItems)
            seasonalEventPackPurchasePrefab.Instantiate(packsTabContainer).SetUp(pack, type, id);
        foreach (var (task, chance) in definition.task.rewards)
            seasonalGenericTaskContainer.Instantiate(tasksContainer).SetUp(task, chance);
        ShowDropsOfToday(definition);
        foreach (var (id, item) in definition.shopItems)
            seasonalEventShopItemContainerPrefab.Instantiate(shopContainer).SetUp(item, type, id);

        ShowCounter();
        UpdateButtons();
        Subscribe();
        Initialized();
        SwitchTab(SeasonalEventPanelTab.Attempt);
    }

    private void ShowDropsOfToday(SeasonalEventDefinition definition)
    {
        int limit = definition.task.dailyLimit, remaining = SeasonalEventsController.RemainingDrops(definition.task), used = limit - remaining;
        var currency = definition.attemptCurrencyType;
        string iconTag = $"<sprite name=\"{ST.CurrencyManager.GetCurrencyTag(currency)}\">";
        taskDescriptionText.Text = ST.Text(
            "seasonal_event_tasks_description", $"<color=green>{iconTag} {ST.CurrencyManager.GetCurrencyName(currency, limit)}</color>", remaining);
        progressText.Text = $"{used} / {limit} {iconTag}";
        progressSlider.FillAmount = (float)used / limit;
        completed.Active = remaining < 1;
    }

    public void SwitchTab(SeasonalEventPanelTab tab)
    {
        if (!isInitialized || tab == currentTab)
            return;
        ST.AudioManager.PlaySound("ClickSound", isForced: true);
        bigWinVfx.Active = false;
        Show(currentTab ?? tab, false);
        currentTab = tab;
        Show(tab, true);
        var (page, button) = (tabButtons[tab].tabPanel, tabButtons[tab].tabButton.Transform);
        Tweens.Stop(page);
        Tweens.Stop(button);
        page.TweenScale(1, 0.25).From(new Vector3(1.05f));
        button.TweenScale(1, 0.5).From(new Vector3(0.85f)).Ease(Ease.OutBack);
        UpdateRedBadges();

        void Show(SeasonalEventPanelTab changedTab, bool isOpen)
        {
            tabButtons[changedTab].tabButton.SetSelected(isOpen);
            tabButtons[changedTab].tabPanel.Object.Active = isOpen;
        }
    }

    private void OnPanelUpdatePing()
    {
        if (Events.GetEventDefinition(Type) is { } definition)
            ShowDropsOfToday(definition);
        UpdateRedBadges();
    }

    public void UpdateRedBadges()
    {
        if (!isInitialized)
            return;
        Mark(SeasonalEventPanelTab.Attempt, Events.AnyAttemptAvailable(Type) || Events.AnyThresholdRewardAvailable(Type));
        Mark(SeasonalEventPanelTab.Shop, Events.AnyBigPrizeToSpend(Type));
        Mark(SeasonalEventPanelTab.Tasks, Events.AnyTaskRewardAvailable(Type));
        Mark(SeasonalEventPanelTab.Packs, Events.AnyFreeAdPackAvailable(Type));

        void Mark(SeasonalEventPanelTab tab, bool isOn) => tabButtons[tab].tabButton.SetRedBadgeActive(isOn);
    }

    public void UpdateButtons()
    {
        if (!isInitialized || Events.GetEventDefinition(Type)?.attemptCurrencyType is not { } currency)
            return;
        long owned = ST.CurrencyManager.GetAmount(currency);
        Offer(attemptButtonSingle, 1, showsOwned: false);
        Offer(attemptButtonMultiple, owned >= 1 ? (int)Math.Min(owned, MaxDraws) : MaxDraws, owned > 0);

        void Offer(GenericButton button, int draws, bool showsOwned)
        {
            button.RemoveCurrencySpender();
            button.SetCurrencySpender(currency, draws, ST.Text("draw_x", draws), switchLines: true, showAmountHave: showsOwned);
            button.isStillWorthIt = () => Events.TryGetValidEventData(Type, out _, out _);
            button.WhenPaid(() => AttemptMade(draws));
        }
    }

    /// <summary>Draws rewards. Charge the player before calling this.</summary>
    public void AttemptMade(int attemptAmount)
    {
        ST.AudioManager.PlaySound("ClickSound");
        foreach (var counter in currencyContainers)
            counter.PauseUpdating();
        inputBlocker.Active = true;
        var result = Events.AttemptMadeForEvent(Type, attemptAmount);
        thresholdRewardsBar.SetUp(Type);
        Events.PlayEventSfx(EventSfxType.AttemptButton, Type);
        if (result.Keys is { Count: > 0 })
            OnAttemptMade(result);
        else
            ShowResult(result);
        UpdateSelf();
    }

    /// <summary>Ends the animation of a draw: shows the rewards and unblocks the window.</summary>
    public void ShowResult((RewardCollection? Rewards, List<int>? Keys) result)
    {
        inputBlocker.Active = false;
        if (result is { Rewards: { } rewards, Keys.Count: > 0 })
            ST.UIManager.RewardsClaimed(rewards);
        foreach (var counter in currencyContainers)
            counter.ResumeUpdatingAndUpdate();
    }

    public void UpdateSelf()
    {
        this.OnceSoon(() =>
        {
            if (!Events.IsEventActive(Type))
                return;
            ShowCounter();
            UpdateButtons();
        });
    }

    private void ShowCounter()
    {
        if (Events.TryGetValidEventData(Type, out var definition, out var record))
            guaranteedRewardCounterText.Text = $"{record.attemptCountForGuaranteedBigPrize} / {definition.guaranteedBigPrizeEveryAttempts}";
    }

    private void CurrencyChanged(CurrencyType currency, long before, long after)
    {
        if (currency == CurrencyType.Gem || Events.GetEventDefinition(Type)?.eventRelatedCurrencies.Contains(currency) == true)
            UpdateSelf();
    }

    protected override void Frame()
    {
        inputBlocker.Transform.SetAsLastSibling();
        if (!isInitialized || (updateTimer += Time.Step) < updateInterval)
            return;
        updateTimer = 0;
        endsInText.Text = Events.GetEventDefinition(Type)?.GetEndsIn() ?? "";
        // Close the window when the event is over, but let the animation of a draw finish first.
        if (isDone || inputBlocker.Active || Events.IsEventActive(Type))
            return;
        Events.CheckEvents();
        ST.UIManager.AddMessage(ST.Text("event_over", titleText.Text));
        Close();
    }
}

/// <summary>Button that opens a tab of an event's window.</summary>
public class SeasonalEventPanelTabButton : Component
{
    public SceneObject selectedGlow = null!;

    /// <summary>Not used by the code.</summary>
    public Label titleText = null!;
    public Button button = null!;
    public SceneObject redBadge = null!;

    /// <summary>Not used by the code.</summary>
    public Image icon = null!;

    public void SetSelected(bool selected) => selectedGlow.Active = selected;

    public void SetRedBadgeActive(bool active) => redBadge.Active = active;
}
