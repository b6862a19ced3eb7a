namespace Game;

// Counters for everything that can be used only a limited number of times per period. Register a counter with AddOrUpdateLimit before you read it, and save
// after each use.
public partial class PlayerProgressData
{
    /// <summary>Registers a counter or changes its rules. A change starts a new period, but keeps the number of uses.</summary>
    /// <param name="intervalInDays">Number of days in a period. Only used by <see cref="ResetType.IntervalInDailyMidnight"/>.</param>
    public void AddOrUpdateLimit(LimitedUseageContent key, int maxLimit, ResetType resetType, int intervalInSeconds, int intervalInDays)
    {
        if (Find(key) is not { } limit)
            limitedUsageData.Add(key, limit = new());
        else if (limit.MaxLimit == maxLimit && limit.ResetType == resetType
            && limit.IntervalInSeconds == intervalInSeconds && limit.IntervalInDays == intervalInDays)
            return;
        limit.MaxLimit = maxLimit;
        limit.ResetType = resetType;
        limit.IntervalInSeconds = intervalInSeconds;
        limit.IntervalInDays = intervalInDays;
        limit.UpdateNextResetDate();
    }

    /// <summary>Returns a counter, or null if it isn't registered. First resets all counters whose period is over.</summary>
    private LimitedUsagesData? Find(LimitedUseageContent key)
    {
        ResetLimitsIfNeeded();
        return limitedUsageData.GetValueOrDefault(key);
    }

    public int GetRemainingLimit(LimitedUseageContent key) => Find(key) is { } limit ? Math.Max(0, limit.MaxLimit - limit.UsedLimit) : 0;

    public int GetUsedLimit(LimitedUseageContent key) => Find(key) is { } limit ? Math.Max(0, limit.UsedLimit) : 0;

    /// <summary>Counts a use, even if none is left. Check <see cref="GetRemainingLimit"/> first.</summary>
    public void UseLimit(LimitedUseageContent key) => RemoveUsedLimit(key, -1);

    /// <summary>Gives uses back, even more than have been counted. A negative amount counts additional uses.</summary>
    public void RemoveUsedLimit(LimitedUseageContent key, int amount)
    {
        if (Find(key) is { } limit)
            limit.UsedLimit -= amount;
    }

    public void SetUsedLimit(LimitedUseageContent key, int amount)
    {
        if (Find(key) is { } limit)
            limit.UsedLimit = amount;
    }

    public void ResetLimitsIfNeeded()
    {
        foreach (var limit in limitedUsageData.Values)
            limit.ResetIfNeeded();
    }

    public string GetTimeRemaining(LimitedUseageContent key) => ST.FormatSeconds(GetTimeRemainingAsSeconds(key), includeWeek: false, includeSeconds: true);

    /// <summary>Returns the number of seconds until the counter is reset, or 0 if it isn't registered.</summary>
    public int GetTimeRemainingAsSeconds(LimitedUseageContent key) => Find(key)?.GetTimeRemainingInSeconds() ?? 0;
}
