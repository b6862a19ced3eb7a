namespace Game;

/// <summary>The player's progress in the seasonal events, as stored in the save.</summary>
public class PlayerSeasonalEventsData
{
    /// <summary>Progress in the active events.</summary>
    public OrderedDictionary<SeasonalEventType, PlayerSeasonalEventData> events = [];

    /// <summary>Final progress in the latest finished occurrence of each event.</summary>
    public OrderedDictionary<SeasonalEventType, PlayerSeasonalEventData> history = [];
}

/// <summary>Progress in one occurrence of an event.</summary>
public class PlayerSeasonalEventData
{
    public DateTime playerDataCreationDate;

    /// <summary>Number of draws since the last big prize.</summary>
    public int attemptCountForGuaranteedBigPrize;

    public int attemptCountTotal;
    public OrderedDictionary<int, int> purchasedShopItems = [];
    public OrderedDictionary<int, int> purchasedPackItems = [];
    public OrderedDictionary<int, bool> claimedAttemptThresholdRewards = [];
}
