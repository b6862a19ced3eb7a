namespace Game;

/// <summary>An owned building, as the save keeps it. All times are the server's.</summary>
public partial class BuildingData(WorldBuildingType type)
{
    public WorldBuildingType type = type;

    /// <summary>0 until it is built.</summary>
    public int level;

    public bool isUnderConstruction;
    public bool isDiscovered;

    /// <summary>Ticks.</summary>
    public long constructionStartTime;

    /// <summary>Seconds.</summary>
    public int constructionDuration;

    /// <summary>What the one speed-up took off.</summary>
    public int skippedSeconds;

    /// <summary>Times that income came since it was last collected.</summary>
    public int accumulatedTimes;

    public DateTime lastAccumulationTime = ZavikTimeManager.ServerTime;
    public OrderedDictionary<CurrencyType, long> accumulatedIncome = [];
}
