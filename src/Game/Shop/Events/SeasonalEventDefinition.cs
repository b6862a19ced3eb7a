namespace Game;

/// <summary>All seasonal events, and the template of their main menu buttons.</summary>
[DataFolder("eventsconfig")]
public sealed class SeasonalEventsConfig : DataAsset
{
    /// <summary>Template of a main menu button. Contains a <see cref="SeasonalEventButton"/>.</summary>
    public SceneObject? mainMenuButtonPrefab;

    /// <summary>All events, active or not. The first active one determines the music and scenery.</summary>
    public OrderedDictionary<SeasonalEventType, SeasonalEventDefinition> EventDefinitions = [];
}

/// <summary>A seasonal event: its dates, texts, music, scenery, prices and rewards.</summary>
[DataFolder("events")]
public class SeasonalEventDefinition : DataAsset
{
    public SeasonalEventType type;

    // Keys in the text table of the seasonal events.
    public string eventNameLocalizationKey = "";
    public string eventDescriptionLocalizationKey = "";

    public OrderedDictionary<EventSfxType, string> eventSfx = [];
    public OrderedDictionary<EventMusicType, string> eventMusics = [];

    /// <summary>Template key of the start menu's scenery during the event, or empty if there is none.</summary>
    public string eventStartScreenPrefabKey = "";

    /// <summary>Template key of the decoration in Anchors Rest during the event, or empty if there is none.</summary>
    public string eventAnchorsRestPrefabKey = "";

    /// <summary>Currencies of this event. The player's amounts are reset to 0 when the event starts and when it ends.</summary>
    public CurrencyType[] eventRelatedCurrencies = [];

    /// <summary>Template key of the event's window.</summary>
    public string uiPanelKey = "";

    /// <summary>Template key of the pop-up that announces the event.</summary>
    public string uiPopUpKey = "";

    public string mainMenuButtonIconSpriteKey = "";

    /// <summary>Rewards shown in the announcement.</summary>
    public OrderedDictionary<int, SeasonalEventReward> eventPopUpFeaturedRewards = [];

    public SeasonalEventTask task = new();

    /// <summary>Maximum number of draws it takes to win a big prize. If this is below 1, the big prize is never guaranteed.</summary>
    public int guaranteedBigPrizeEveryAttempts;

    /// <summary>Currency that pays for draws. Each draw costs 1.</summary>
    public CurrencyType attemptCurrencyType;

    /// <summary>Currency to spend in the event's shop. The main menu button has a badge while the player owns any.</summary>
    public CurrencyType bigPrizeCurrencyType;

    /// <summary>First day of the event.</summary>
    public int startMonth, startDay;

    /// <summary>Day after the last day of the event.</summary>
    public int endMonth, endDay;

    public OrderedDictionary<int, SeasonalEventShopItem> shopItems = [];
    public OrderedDictionary<int, SeasonalEventPackItem> packItems = [];

    /// <summary>Possible rewards of a draw, in clockwise order on the wheel. The big prize comes first and must have the lowest chance.</summary>
    public OrderedDictionary<int, SeasonalEventAttemptReward> attemptRewards = [];

    /// <summary>Bonus rewards, by the total number of draws they require.</summary>
    public OrderedDictionary<int, SeasonalEventReward> attemptThresholdRewards = [];

    private static DateTime Now => ZavikTimeManager.ServerTime;

    public DateTime GetStartDate(int year) => new(year, startMonth, startDay);

    public DateTime GetEndDate(int year) => new(year, endMonth, endDay);

    public bool IsActive() => IsDateInRange(Now);

    public bool IsDateInRange(DateTime date) => EndOfOccurrence(date) is not null;

    /// <summary>Returns whether the date is in the event's current occurrence. Always false while the event isn't active.</summary>
    public bool IsInCurrentOccurrence(DateTime date) => EndOfOccurrence(date) is { } end && end == EndOfOccurrence(Now);

    public double GetTimeRemainingSeconds() => EndOfOccurrence(Now) is { } end ? (end - Now).TotalSeconds : 0;

    public string GetName() => ST.GetLocalizedString(LocalizationTable.SeasonalEvents, eventNameLocalizationKey);

    public string GetDescription() => ST.GetLocalizedString(LocalizationTable.SeasonalEvents, eventDescriptionLocalizationKey);

    /// <summary>Returns a text that says the offer is only available during this event. It is shown instead of a buy button.</summary>
    public string GetAvailability() => ST.Text("available_during_x_event", $"<color=green>{GetName()}</color>");

    public string GetEndsIn() => ST.Text("ends_in", ST.FormatSeconds((int)GetTimeRemainingSeconds()));

    /// <summary>Returns the end of the event's occurrence that contains the date, or null if there is none. An event may continue into the next year.</summary>
    private DateTime? EndOfOccurrence(DateTime date)
    {
        bool endsNextYear = (endMonth, endDay).CompareTo((startMonth, startDay)) < 0;
        for (int year = date.Year - 1; year <= date.Year; year++)
            if (GetEndDate(endsNextYear ? year + 1 : year) is var end && date >= GetStartDate(year) && date < end)
                return end;
        return null;
    }

    protected override void Loaded()
    {
        if ((startMonth, startDay) == (2, 29) || (endMonth, endDay) == (2, 29))
            Log.Error($"{this} starts or ends on February 29, which doesn't exist in every year.");
        if (attemptRewards.Count > 0 && MathF.Abs(attemptRewards.Values.Sum(static reward => reward.chanceToDrop) - 100) > 0.01f)
            Log.Error($"{this}: The chances in `attemptRewards` don't add up to 100 percent.");
    }
}

/// <summary>Rules for earning an event's currency by playing.</summary>
public sealed class SeasonalEventTask
{
    /// <summary>Maximum number of drops per day. Each gives <see cref="rewardAmount"/>.</summary>
    public int dailyLimit;

    /// <summary>Identifies the counter of today's drops in the save.</summary>
    public LimitedUseageContent limitType;

    public CurrencyType rewardType;
    public long rewardAmount;

    /// <summary>Chance (0 to 100) that an action drops the currency, by action. Actions that aren't listed never drop it.</summary>
    public OrderedDictionary<SeasonalEventTaskType, float> rewards = [];
}

/// <summary>An offer in the event's shop.</summary>
public sealed class SeasonalEventShopItem
{
    public SeasonalEventReward reward = new();
    public CurrencyType costCurrencyType;
    public long costAmount;

    /// <summary>Maximum number of purchases during one occurrence of the event.</summary>
    public int limit;

    public bool markLimitedIndicator;
}

/// <summary>A pack that the player gets for watching a video, for gems, or for real money.</summary>
public sealed class SeasonalEventPackItem
{
    public SeasonalEventPackPurchaseType purchaseType;

    /// <summary>Identifies the counter of today's packs in the save. Only used for video packs.</summary>
    public LimitedUseageContent limitType;

    public long gemCost;

    /// <summary>ID of the product in the store. Only used for packs that cost real money.</summary>
    public string iapProductId = "";

    public float dealPercent;

    /// <summary>
    /// Maximum number of purchases during one occurrence of the event, or per day for video packs. Gem packs with -1 have no limit.
    /// </summary>
    public int limit;

    public OrderedDictionary<CurrencyType, long> rewards = [];
}
