namespace Game;

/// <summary>The state of a building or of its empty site, as stored in the save. All times are server time.</summary>
public partial class BuildingData(WorldBuildingType type)
{
    public WorldBuildingType type = type;

    /// <summary>Level of the building, or 0 until the first construction is finished.</summary>
    public int level;

    public bool isUnderConstruction;
    public bool isDiscovered;

    /// <summary>Server time, in ticks, at which the latest construction started.</summary>
    public long constructionStartTime;

    /// <summary>How long the latest construction takes without a speed-up, in seconds.</summary>
    public int constructionDuration;

    /// <summary>How many seconds the player has saved by speeding up the current construction, or 0 if they haven't.</summary>
    public int skippedSeconds;

    /// <summary>Number of income intervals added to the storage since the player last collected the income.</summary>
    public int accumulatedTimes;

    public DateTime lastAccumulationTime = ZavikTimeManager.ServerTime;
    public OrderedDictionary<CurrencyType, long> accumulatedIncome = [];
}
