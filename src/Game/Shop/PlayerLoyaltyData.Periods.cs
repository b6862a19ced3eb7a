namespace Game;

// The missions of a finished day or week are reset when they are next requested.
public partial class PlayerLoyaltyData
{
    public const string LoyaltyDataKey_Daily = "Daily";
    public const string LoyaltyDataKey_Weekly = "Weekly";

    /// <summary>Raised when the missions of a finished period have been removed and have to be replaced.</summary>
    public Event OnLoyaltyDataReset = new();

    /// <summary>Returns the current period of the daily or weekly missions, after starting a new one if it is due. Returns null for any other key.</summary>
    public LoyaltyData? GetLoyaltyData(string key)
    {
        if (key is not (LoyaltyDataKey_Daily or LoyaltyDataKey_Weekly))
        {
            Log.Error("Invalid key for loyalty data.");
            return null;
        }
        if (!loyaltyTypes.TryGetValue(key, out var record))
            loyaltyTypes.Add(key, record = new());
        ShouldResetLoyaltyData(record, key);
        return record;
    }

    /// <summary>Returns whether there is a mission or milestone whose reward can be claimed.</summary>
    public bool AnyRewardAvailable(string key) => GetLoyaltyData(key) is { } record
        && (record.loyaltyMissions.Exists(static mission => mission.IsFinished)
            || GameProgressConfig.LoyaltySettings.GetLoyaltyPointMilestones(key)!.Count(points => points <= record.loyaltyPointsGained)
                > record.loyaltyMilestoneRewardsClaimed);

    public void ShouldResetLoyaltyData(LoyaltyData record, string key)
    {
        if (ZavikTimeManager.ServerTime >= record.nextResetDate)
            ResetLoyaltyData(key);
    }

    /// <summary>
    /// Starts a new period. For weekly missions, the points gained last week first unlock rewards of the vault. These replace any unclaimed ones.
    /// </summary>
    public void ResetLoyaltyData(string key)
    {
        if (!loyaltyTypes.TryGetValue(key, out var record))
            return;
        var now = ZavikTimeManager.ServerTime;
        if (key == LoyaltyDataKey_Weekly)
        {
            rewardsAvailable = GameProgressConfig.LoyaltySettings.WeeklyVaultPointMilestones.Count(points => points <= loyaltyPointsGained);
            loyaltyPointsGained = 0;
        }
        record.loyaltyPointsGained = 0;
        record.loyaltyMilestoneRewardsClaimed = 0;
        record.lastDailyLoginDate = DateTime.MinValue;
        record.loyaltyMissions.Clear();
        record.nextResetDate = key == LoyaltyDataKey_Weekly ? Resets.Weekly(now) : Resets.Daily(now);
        OnLoyaltyDataReset.Raise();
    }
}
