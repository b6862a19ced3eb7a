namespace Game;

// What may be used only so many times in a period. A feature registers its counter before it asks, and saves after a use.
public partial class PlayerProgressData
{
    /// <summary>Registers a counter. One whose rule has changed keeps the uses of its running period and begins a new one.</summary>
    /// <param name="intervalInDays">Of the daily rule: 1 for every midnight.</param>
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

    /// <summary>The question alone begins a period that is due: nobody gets yesterday's answer.</summary>
    private LimitedUsagesData? Find(LimitedUseageContent key)
    {
        ResetLimitsIfNeeded();
        return limitedUsageData.GetValueOrDefault(key);
    }

    public int GetRemainingLimit(LimitedUseageContent key) => Find(key) is { } limit ? Math.Max(0, limit.MaxLimit - limit.UsedLimit) : 0;

    public int GetUsedLimit(LimitedUseageContent key) => Find(key) is { } limit ? Math.Max(0, limit.UsedLimit) : 0;

    /// <summary>Counts a use; whether one was left is the caller's question.</summary>
    public void UseLimit(LimitedUseageContent key) => RemoveUsedLimit(key, -1);

    /// <summary>Gives uses back, also more than were used.</summary>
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

    public string GetTimeRemaining(LimitedUseageContent key) => ST.FormatSeconds(GetTimeRemainingAsSeconds(key), false, true);

    /// <summary>0 for a counter that was never registered.</summary>
    public int GetTimeRemainingAsSeconds(LimitedUseageContent key) => Find(key)?.GetTimeRemainingInSeconds() ?? 0;
}
