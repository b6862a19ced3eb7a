namespace Game;

// What may be used only so many times in a period. A feature registers its counter before it asks, and saves after a use.
public partial class PlayerProgressData
{
    /// <summary>Registers a counter. One whose rule has changed keeps the uses of its running period and begins a new one.</summary>
    /// <param name="intervalInDays">Of the daily rule: 1 for every midnight.</param>
    public void AddOrUpdateLimit(LimitedUseageContent key, int maxLimit, ResetType resetType, int intervalInSeconds, int intervalInDays)
    {
        if (!limitedUsageData.TryGetValue(key, out var limit))
            limitedUsageData.Add(key, limit = new());
        else if (limit.MaxLimit == maxLimit && limit.ResetType == resetType
            && limit.IntervalInSeconds == intervalInSeconds && limit.IntervalInDays == intervalInDays)
            return;
        else
            limit.ResetIfNeeded();
        limit.MaxLimit = maxLimit;
        limit.ResetType = resetType;
        limit.IntervalInSeconds = intervalInSeconds;
        limit.IntervalInDays = intervalInDays;
        limit.UpdateNextResetDate();
    }

    /// <summary>Does not look whether the period has ended, like <see cref="GetUsedLimit"/>.</summary>
    public int GetRemainingLimit(LimitedUseageContent key) =>
        limitedUsageData.TryGetValue(key, out var limit) ? Math.Max(0, limit.MaxLimit - limit.UsedLimit) : 0;

    public int GetUsedLimit(LimitedUseageContent key) =>
        limitedUsageData.TryGetValue(key, out var limit) ? Math.Max(0, limit.UsedLimit) : 0;

    /// <summary>Counts a use; whether one was left is the caller's question.</summary>
    public void UseLimit(LimitedUseageContent key) => RemoveUsedLimit(key, -1);

    /// <summary>Gives uses back, also more than were used.</summary>
    public void RemoveUsedLimit(LimitedUseageContent key, int amount)
    {
        if (limitedUsageData.TryGetValue(key, out var limit))
            limit.UsedLimit -= amount;
    }

    public void SetUsedLimit(LimitedUseageContent key, int amount)
    {
        if (limitedUsageData.TryGetValue(key, out var limit))
            limit.UsedLimit = amount;
    }

    public void ResetLimitIfNeeded(LimitedUseageContent key)
    {
        if (limitedUsageData.TryGetValue(key, out var limit))
            limit.ResetIfNeeded();
        else
            Log.Warning($"No limit data found for {key}. Cannot reset.");
    }

    public void ResetLimitsIfNeeded()
    {
        foreach (var limit in limitedUsageData.Values)
            limit.ResetIfNeeded();
    }

    public string GetTimeRemaining(LimitedUseageContent key) => ST.FormatSeconds(GetTimeRemainingAsSeconds(key), false, true);

    /// <summary>0 for a counter that was never registered.</summary>
    public int GetTimeRemainingAsSeconds(LimitedUseageContent key)
    {
        if (!limitedUsageData.TryGetValue(key, out var limit))
            return 0;
        limit.ResetIfNeeded();
        return limit.GetTimeRemainingInSeconds();
    }
}
