namespace Game;

/// <summary>The events of the year, and the button that leads to each.</summary>
[DataFolder("eventsconfig")]
public sealed class SeasonalEventsConfig : DataAsset
{
    /// <summary>A template with a <see cref="SeasonalEventButton"/>.</summary>
    public SceneObject? mainMenuButtonPrefab;

    /// <summary>The events that run now. The first one gives music and scenery.</summary>
    public OrderedDictionary<SeasonalEventType, SeasonalEventDefinition> EventDefinitions = [];
}

/// <summary>An event of the calendar: when it runs, what it is like, and what there is to win.</summary>
[DataFolder("events")]
public partial class SeasonalEventDefinition : DataAsset
{
    public SeasonalEventType type;

    // Among the texts of the events.
    public string eventNameLocalizationKey = "";
    public string eventDescriptionLocalizationKey = "";

    public OrderedDictionary<EventSfxType, string> eventSfx = [];
    public OrderedDictionary<EventMusicType, string> eventMusics = [];

    /// <summary>Scenery of the start menu.</summary>
    public string eventStartScreenPrefabKey = "";

    /// <summary>What hangs and stands in Anchors Rest meanwhile.</summary>
    public string eventAnchorsRestPrefabKey = "";

    /// <summary>They are worth something in one run only.</summary>
    public CurrencyType[] eventRelatedCurrencies = [];

    /// <summary>Template of its window.</summary>
    public string uiPanelKey = "";

    /// <summary>Template of its announcement.</summary>
    public string uiPopUpKey = "";

    public string mainMenuButtonIconSpriteKey = "";

    /// <summary>What the announcement promises.</summary>
    public OrderedDictionary<int, SeasonalEventReward> eventPopUpFeaturedRewards = [];

    public SeasonalEventTask task = new();

    /// <summary>The big prize comes at the latest with this draw; below 1 luck alone decides.</summary>
    public int guaranteedBigPrizeEveryAttempts;

    /// <summary>A draw costs one.</summary>
    public CurrencyType attemptCurrencyType;

    /// <summary>Pays in the event's shop.</summary>
    public CurrencyType bigPrizeCurrencyType;

    /// <summary>First day.</summary>
    public int startMonth, startDay;

    /// <summary>The day after the last one.</summary>
    public int endMonth, endDay;

    public OrderedDictionary<int, SeasonalEventShopItem> shopItems = [];
    public OrderedDictionary<int, SeasonalEventPackItem> packItems = [];

    /// <summary>What a draw can bring, in the order of the wheel; the rarest is the big prize and comes first.</summary>
    public OrderedDictionary<int, SeasonalEventAttemptReward> attemptRewards = [];

    /// <summary>By the number of draws that earns them.</summary>
    public OrderedDictionary<int, SeasonalEventReward> attemptThresholdRewards = [];

    private static DateTime Now => ZavikTimeManager.ServerTime;

    public DateTime GetStartDate(int year) => new(year, startMonth, startDay);

    public DateTime GetEndDate(int year) => new(year, endMonth, endDay);

    public bool IsActive() => IsDateInRange(Now);

    public bool IsDateInRange(DateTime date) => EndOfRun(date) is not null;

    /// <summary>The date lies in the run that goes on now, not in one of another year.</summary>
    public bool IsInThisRun(DateTime date) => EndOfRun(date) is { } end && end == EndOfRun(Now);

    public double GetTimeRemainingSeconds() => EndOfRun(Now) is { } end ? (end - Now).TotalSeconds : 0;

    public string GetName() => ST.GetLocalizedString(LocalizationTable.SeasonalEvents, eventNameLocalizationKey);

    public string GetDescription() => ST.GetLocalizedString(LocalizationTable.SeasonalEvents, eventDescriptionLocalizationKey);

    /// <summary>In place of a button for what only the event gives.</summary>
    public string GetAvailability() => ST.Text("available_during_x_event", $"<color=green>{GetName()}</color>");

    public string GetEndsIn() => ST.Text("ends_in", ST.FormatSeconds((int)GetTimeRemainingSeconds()));

    /// <summary>The end of the run that contains the date. A run may go on into the next year.</summary>
    private DateTime? EndOfRun(DateTime date)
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
            Log.Error($"{this} begins or ends on 29 February, which is not in every year.");
        if (attemptRewards.Count > 0 && MathF.Abs(attemptRewards.Values.Sum(static reward => reward.chanceToDrop) - 100) > 0.01f)
            Log.Error($"{this}: the chances of its draw do not add up to 100.");
    }
}

/// <summary>How the event's currency is earned.</summary>
public sealed class SeasonalEventTask
{
    /// <summary>Drops, whatever each of them holds.</summary>
    public int dailyLimit;

    /// <summary>Counts them.</summary>
    public LimitedUseageContent limitType;

    public CurrencyType rewardType;
    public long rewardAmount;

    /// <summary>Chances in percent; what is missing never drops.</summary>
    public OrderedDictionary<SeasonalEventTaskType, float> rewards = [];
}

/// <summary>An offer of the event's shop.</summary>
public sealed class SeasonalEventShopItem
{
    public SeasonalEventReward reward = new();
    public CurrencyType costCurrencyType;
    public long costAmount;

    /// <summary>In one run.</summary>
    public int limit;

    public bool markLimitedIndicator;
}

/// <summary>A pack for a video, for gems or for money.</summary>
public sealed class SeasonalEventPackItem
{
    public SeasonalEventPackPurchaseType purchaseType;

    /// <summary>Counts the packs that a day gives for videos.</summary>
    public LimitedUseageContent limitType;

    public long gemCost;

    /// <summary>The store's product.</summary>
    public string iapProductId = "";

    public float dealPercent;

    /// <summary>In one run; for videos in a day. -1 sells for gems without end.</summary>
    public int limit;

    public OrderedDictionary<CurrencyType, long> rewards = [];
}
