using System.Diagnostics.CodeAnalysis;

namespace Game;

/// <summary>Starts and ends the seasonal events, and rewards the hero's actions with their currencies.</summary>
public partial class SeasonalEventsController : Component
{
    public const int REQUIRED_PLAYER_LEVEL_FOR_EVENTS = 40;

    /// <summary>Whether any event was active at the last check.</summary>
    [NotAuthored] public bool anyEventActiveInSession;

    /// <summary>Raised after a draw, claim or purchase, and at the start of each day while an event is active.</summary>
    public Event OnAnyPanelUpdatePing = new();

    [NotAuthored] public SeasonalEventsConfig seasonalEventsConfig = null!;

    private static GameplayManager Hub => ST.GameplayManager;

    private static PlayerProgressData Progress => ST.SaveManager.playerProgressData;

    private static PlayerSeasonalEventsData SavedEvents => Progress.seasonalEventData;

    /// <summary>Whether the hero's level is high enough to take part in events.</summary>
    public static bool IsPlayerEligibleForEvents => ST.GameplayManager.playerLevelController.playerLevel >= REQUIRED_PLAYER_LEVEL_FOR_EVENTS;

    /// <summary>Not used by the game.</summary>
    public bool AnyEventActive() => anyEventActiveInSession;

    protected override void Created() => seasonalEventsConfig = Data.Single<SeasonalEventsConfig>();

    protected override void FirstFrame()
    {
        CheckEvents();
        Hub.playerLevelController?.OnPlayerLevelUp += _ => OnLevelUp();
        Hub.regionController?.OnRegionChange += CheckForEventPopUps;
        Hub.OnTreasureChestOpened += OnTreasureChestOpened;
        Hub.OnGameStart += OnGameStart;
        ST.EnemyManager.OnEnemyDeath += OnEnemyDeath;
        ST.OnSceneTransitionComplete += CheckForEventPopUps;
        UpdateMainMenuEventButtons();
        this.WhenDayBegins(BeginDay);
    }

    /// <summary>Starts and ends events. Called at midnight (server time).</summary>
    private void BeginDay()
    {
        CheckEvents();
        if (anyEventActiveInSession)
            OnAnyPanelUpdatePing.Raise();
    }

    public void UpdateMainMenuEventButtons() => ST.UIManager.MainMenuView.OrNull()?.UpdateSeasonalEventButtons();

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

    /// <summary>Gets an event's definition and the player's progress in it. Logs an error and returns false if the event isn't active.</summary>
    public bool TryGetValidEventData(
        SeasonalEventType type, [NotNullWhen(true)] out SeasonalEventDefinition? definition, [NotNullWhen(true)] out PlayerSeasonalEventData? record)
    {
        record = null;
        if (!seasonalEventsConfig.EventDefinitions.TryGetValue(type, out definition))
            Log.Error($"No definition found for event type: {type}");
        else if (!definition.IsActive())
            Log.Error($"Event {type} is not active.");
        else if (!SavedEvents.events.TryGetValue(type, out record))
            Log.Error($"THIS SHOULD NOT HAPPEN! Player event data missing for active event: {type}");
        else
            return true;
        definition = null;
        return false;
    }

    /// <summary>
    /// Starts recording progress for events that have begun, and moves the progress of ended events to the history. Resets the currencies of both.
    /// </summary>
    public void CheckEvents()
    {
        anyEventActiveInSession = false;
        bool changed = false;
        foreach (var (type, definition) in seasonalEventsConfig.EventDefinitions)
        {
            bool isActive = definition.IsActive(), isKnown = SavedEvents.events.TryGetValue(type, out var record);
            anyEventActiveInSession |= isActive;
            if (isActive ? isKnown && definition.IsInCurrentOccurrence(record!.playerDataCreationDate) : !isKnown)
                continue;
            if (isKnown)
                SavedEvents.history[type] = record!;
            SavedEvents.events.Remove(type);
            if (isActive)
                SavedEvents.events[type] = new() { playerDataCreationDate = ZavikTimeManager.ServerTime };
            foreach (var currency in definition.eventRelatedCurrencies)
                ST.CurrencyManager.SetAmount(currency, 0, triggerEvent: true);
            changed = true;
        }
        if (!changed)
            return;
        ST.SaveManager.ForcedRemoteAndLocalSave();
        UpdateMainMenuEventButtons();
    }

    private void OnEnemyDeath(Enemy enemy)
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
        if (task is { } action)
            Reward(action);
    }

    private void OnTreasureChestOpened(TreasureChestGroundPickUpController chest)
    {
        if (anyEventActiveInSession)
            Reward(chest.treasureType == WorldTreasureType.Common ? SeasonalEventTaskType.OpenChest : SeasonalEventTaskType.OpenEpicChest);
    }

    private void Reward(SeasonalEventTaskType action)
    {
        foreach (var definition in seasonalEventsConfig.EventDefinitions.Values)
            if (definition.task.rewards.TryGetValue(action, out float chance) && definition.IsActive())
                TryRewardEventCurrency(definition.task, chance);
    }

    private static void TryRewardEventCurrency(SeasonalEventTask task, float chance)
    {
        if (!IsPlayerEligibleForEvents || !Hub.Rules.paysEventCurrency || Rng.Between(0, 100) > chance)
            return;
        if (RemainingDrops(task) <= 0)
            return;
        ST.CurrencyManager.AddAmount(task.rewardType, (int)task.rewardAmount);
        Progress.UseLimit(task.limitType);
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    /// <summary>Returns how many more times the event's currency can drop today.</summary>
    internal static int RemainingDrops(SeasonalEventTask task) => RemainingToday(task.limitType, task.dailyLimit);

    /// <summary>Returns the remaining uses of a counter that resets at midnight.</summary>
    internal static int RemainingToday(LimitedUseageContent counter, int limit)
    {
        Progress.AddOrUpdateLimit(counter, limit, ResetType.IntervalInDailyMidnight, 0, 1);
        return Progress.GetRemainingLimit(counter);
    }

    /// <summary>Returns the music of the first active event, or null if there is none.</summary>
    public string? GetMusicTypeForFirstActiveEvent(EventMusicType type) => FirstActive()?.eventMusics.GetValueOrDefault(type);

    /// <summary>Returns the music of an event, active or not, or null if there is none.</summary>
    public string? GetMusicForEventAndType(EventMusicType musicType, SeasonalEventType eventType) =>
        GetEventDefinition(eventType)?.eventMusics.GetValueOrDefault(musicType);

    public string? GetSfxForTypeAndEvent(EventSfxType type, SeasonalEventType eventType) => GetEventDefinition(eventType)?.eventSfx.GetValueOrDefault(type);

    public void PlayEventSfx(EventSfxType type, SeasonalEventType eventType)
    {
        if (GetSfxForTypeAndEvent(type, eventType) is { Length: > 0 } sound)
            ST.AudioManager.PlaySound(sound, isForced: true);
    }

    /// <summary>Returns the template key of the start menu's scenery during the first active event, or null if there is none.</summary>
    public string? GetStartMenuDesignKeyForFirstActiveEvent() => FirstActive()?.eventStartScreenPrefabKey is { Length: > 0 } key ? key : null;

    /// <summary>Returns the template key of the decoration in Anchors Rest during the first active event, or null if there is none.</summary>
    public string? GetAnchorsRestDesignKeyForFirstActiveEvent() => FirstActive()?.eventAnchorsRestPrefabKey is { Length: > 0 } key ? key : null;

    public static string GetTaskTitle(SeasonalEventTaskType task) => ST.Text("event_task_" + task);

    private SeasonalEventDefinition? FirstActive() => seasonalEventsConfig.EventDefinitions.Values.FirstOrDefault(static definition => definition.IsActive());
}
