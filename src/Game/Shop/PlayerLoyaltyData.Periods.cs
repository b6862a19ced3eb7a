namespace Game;

// Daily and weekly missions begin anew when somebody asks for them after their time.
public partial class PlayerLoyaltyData
{
    public const string LoyaltyDataKey_Daily = "Daily";
    public const string LoyaltyDataKey_Weekly = "Weekly";

    /// <summary>Missions have gone; whoever makes them makes new ones.</summary>
    public event Action? OnLoyaltyDataReset;

    /// <summary>The running period of the daily or weekly missions; null for any other key.</summary>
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

    /// <summary>A finished mission or a reached milestone waits to be claimed.</summary>
    public bool AnyRewardAvailable(string key) => GetLoyaltyData(key) is { } record
        && (record.loyaltyMissions.Exists(static mission => mission.IsFinished)
            || GameProgressConfig.LoyaltySettings.GetLoyaltyPointMilestones(key)!.Count(points => points <= record.loyaltyPointsGained)
                > record.loyaltyMilestoneRewardsClaimed);

    public void ShouldResetLoyaltyData(LoyaltyData record, string key)
    {
        if (ZavikTimeManager.ServerTime >= record.nextResetDate)
            ResetLoyaltyData(key);
    }

    /// <summary>Begins a period. A week's points first become rewards of the vault, which replace those left from the week before.</summary>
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
        OnLoyaltyDataReset?.Invoke();
    }
}
