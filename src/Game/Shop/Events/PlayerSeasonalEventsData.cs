namespace Game;

/// <summary>What the save keeps of the seasonal events.</summary>
public class PlayerSeasonalEventsData
{
    /// <summary>The running events.</summary>
    public OrderedDictionary<SeasonalEventType, PlayerSeasonalEventData> events = [];

    /// <summary>How each event last ended.</summary>
    public OrderedDictionary<SeasonalEventType, PlayerSeasonalEventData> history = [];
}

/// <summary>One run of an event.</summary>
public class PlayerSeasonalEventData
{
    public DateTime playerDataCreationDate;

    /// <summary>Draws since the last big prize.</summary>
    public int attemptCountForGuaranteedBigPrize;

    public int attemptCountTotal;
    public OrderedDictionary<int, int> purchasedShopItems = [];
    public OrderedDictionary<int, int> purchasedPackItems = [];
    public OrderedDictionary<int, bool> claimedAttemptThresholdRewards = [];
}
