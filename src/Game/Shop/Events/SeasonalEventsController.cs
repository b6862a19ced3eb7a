using System.Diagnostics.CodeAnalysis;

namespace Game;

/// <summary>Begins and ends the events of the calendar, and pays their currency for what the hero does.</summary>
public partial class SeasonalEventsController : Component
{
    public const int REQUIRED_PLAYER_LEVEL_FOR_EVENTS = 40;

    /// <summary>An event was running at the last look.</summary>
    [NotAuthored] public bool anyEventActiveInSession;

    /// <summary>After a draw, a claim or a purchase, and when a day of an event begins.</summary>
    public event Action? OnAnyPanelUpdatePing;

    [NotAuthored] public SeasonalEventsConfig seasonalEventsConfig = null!;

    private static GameplayManager Hub => ST.GameplayManager;

    private static PlayerProgressData Progress => ST.SaveManager.playerProgressData;

    private static PlayerSeasonalEventsData Runs => Progress.seasonalEventData;

    /// <summary>Others are spared the sight of what they cannot win.</summary>
    public static bool IsPlayerEligibleForEvents => ST.GameplayManager.playerLevelController.playerLevel >= REQUIRED_PLAYER_LEVEL_FOR_EVENTS;

    public bool AnyEventActive() => anyEventActiveInSession;

    protected override void Created() => seasonalEventsConfig = Data.Single<SeasonalEventsConfig>();

    protected override void Started()
    {
        CheckEvents();
        Hub.playerLevelController?.OnPlayerLevelUp += _ => LevelledUp();
        Hub.regionController?.OnRegionChange += CheckForEventPopUps;
        Hub.OnTreasureChestOpened += ChestOpened;
        Hub.OnGameStart += GameStarted;
        ST.EnemyManager.OnEnemyDeath += EnemyDied;
        ST.OnSceneTransitionComplete += CheckForEventPopUps;
        UpdateMainMenuEventButtons();
        this.WhenDayBegins(BeginDay);
    }

    /// <summary>Events begin and end at midnight, also for somebody who stands still.</summary>
    private void BeginDay()
    {
        CheckEvents();
        if (anyEventActiveInSession)
            OnAnyPanelUpdatePing?.Invoke();
    }

    protected override void Destroyed() => ST.OnSceneTransitionComplete -= CheckForEventPopUps;

    public void UpdateMainMenuEventButtons() => ST.UIManager.MainMenuView.OrNull()?.UpdateSeasonalEventButtons();

    // What runs.

    public SeasonalEventDefinition? GetEventDefinition(SeasonalEventType eventType)
    {
        if (seasonalEventsConfig.EventDefinitions.TryGetValue(eventType, out var definition))
            return definition;
        Log.Warning($"No definition found for event type: {eventType}");
        return null;
    }

    public bool IsEventActive(SeasonalEventType eventType) => GetEventDefinition(eventType)?.IsActive() == true;

    public List<SeasonalEventType> GetActiveEvents() =>
        [.. seasonalEventsConfig.EventDefinitions.Where(static entry => entry.Value.IsActive()).Select(static entry => entry.Key)];

    public SeasonalEventButton? GetMainMenuButtonPrefab() => seasonalEventsConfig.mainMenuButtonPrefab?.Get<SeasonalEventButton>();

    /// <summary>Only for an event that is running. Whatever an event gives or sells asks here first.</summary>
    public bool TryGetValidEventData(
        SeasonalEventType type, [NotNullWhen(true)] out SeasonalEventDefinition? definition, [NotNullWhen(true)] out PlayerSeasonalEventData? record)
    {
        record = null;
        if (!seasonalEventsConfig.EventDefinitions.TryGetValue(type, out definition))
            Log.Error($"No definition found for event type: {type}");
        else if (!definition.IsActive())
            Log.Error($"Event {type} is not active.");
        else if (!Runs.events.TryGetValue(type, out record))
            Log.Error($"THIS SHOULD NOT HAPPEN! Player event data missing for active event: {type}");
        else
            return true;
        definition = null;
        return false;
    }

    /// <summary>Opens a record for every event that has begun, and files that of every event that is over.</summary>
    public void CheckEvents()
    {
        anyEventActiveInSession = false;
        bool changed = false;
        foreach (var (type, definition) in seasonalEventsConfig.EventDefinitions)
        {
            bool isActive = definition.IsActive(), isKnown = Runs.events.TryGetValue(type, out var record);
            anyEventActiveInSession |= isActive;
            if (isActive ? isKnown && definition.IsInThisRun(record!.playerDataCreationDate) : !isKnown)
                continue;
            if (isKnown)
                Runs.history[type] = record!;
            Runs.events.Remove(type);
            if (isActive)
                Runs.events[type] = new() { playerDataCreationDate = ZavikTimeManager.ServerTime };
            foreach (var currency in definition.eventRelatedCurrencies)
                ST.CurrencyManager.SetAmount(currency, 0, true);
            changed = true;
        }
        if (!changed)
            return;
        ST.SaveManager.ForcedRemoteAndLocalSave();
        UpdateMainMenuEventButtons();
    }

    // What the hero does for it.

    private void EnemyDied(Enemy enemy)
    {
        if (!anyEventActiveInSession || enemy.isSummon)
            return;
        SeasonalEventTaskType? task = enemy.genericType switch
        {
            EnemyGenericType.NormalMob => SeasonalEventTaskType.KillMobs,
            EnemyGenericType.EliteMob => SeasonalEventTaskType.KillEliteMobs,
            EnemyGenericType.BossMob => SeasonalEventTaskType.KillBoss,
            _ => null,
        };
        if (task is { } done)
            Reward(done);
    }

    private void ChestOpened(TreasureChestGroundPickUpController chest)
    {
        if (anyEventActiveInSession)
            Reward(chest.treasureType == WorldTreasureType.Common ? SeasonalEventTaskType.OpenChest : SeasonalEventTaskType.OpenEpicChest);
    }

    private void Reward(SeasonalEventTaskType done)
    {
        foreach (var definition in seasonalEventsConfig.EventDefinitions.Values)
            if (definition.task.rewards.TryGetValue(done, out float chance) && definition.IsActive())
                TryRewardEventCurrency(definition.task, chance);
    }

    private static void TryRewardEventCurrency(SeasonalEventTask task, float chance)
    {
        if (!IsPlayerEligibleForEvents || !Hub.Rules.paysEventCurrency || Rng.Between(0, 100) > chance)
            return;
        if (DropsLeft(task) <= 0)
            return;
        ST.CurrencyManager.AddAmount(task.rewardType, (int)task.rewardAmount);
        Progress.UseLimit(task.limitType);
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    /// <summary>How often the event's currency can still drop today.</summary>
    internal static int DropsLeft(SeasonalEventTask task) => LeftToday(task.limitType, task.dailyLimit);

    /// <summary>What is left today of a counter that starts anew at midnight.</summary>
    internal static int LeftToday(LimitedUseageContent counter, int limit)
    {
        Progress.AddOrUpdateLimit(counter, limit, ResetType.IntervalInDailyMidnight, 0, 1);
        return Progress.GetRemainingLimit(counter);
    }

    // What it looks and sounds like.

    /// <summary>None without an event.</summary>
    public string? GetMusicTypeForFirstActiveEvent(EventMusicType type) => FirstActive()?.eventMusics.GetValueOrDefault(type);

    /// <summary>The event need not be running.</summary>
    public string? GetMusicForEventAndType(EventMusicType musicType, SeasonalEventType eventType) =>
        GetEventDefinition(eventType)?.eventMusics.GetValueOrDefault(musicType);

    public string? GetSfxForTypeAndEvent(EventSfxType type, SeasonalEventType eventType) => GetEventDefinition(eventType)?.eventSfx.GetValueOrDefault(type);

    public void PlayEventSfx(EventSfxType type, SeasonalEventType eventType)
    {
        if (GetSfxForTypeAndEvent(type, eventType) is { Length: > 0 } sound)
            ST.AudioManager.PlaySound(sound, isForced: true);
    }

    /// <summary>The start menu's scenery during an event; none without one.</summary>
    public string? GetStartMenuDesignKeyForFirstActiveEvent() => FirstActive()?.eventStartScreenPrefabKey is { Length: > 0 } key ? key : null;

    /// <summary>The village's decoration during an event; none without one.</summary>
    public string? GetAnchorsRestDesignKeyForFirstActiveEvent() => FirstActive()?.eventAnchorsRestPrefabKey is { Length: > 0 } key ? key : null;

    public static string GetTaskTitle(SeasonalEventTaskType task) => ST.Text("event_task_" + task);

    private SeasonalEventDefinition? FirstActive() => seasonalEventsConfig.EventDefinitions.Values.FirstOrDefault(static definition => definition.IsActive());
}
