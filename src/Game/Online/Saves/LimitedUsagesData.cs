namespace Game;

/// <summary>
/// Counts how many times something has been used in the current period. The next period only starts when <see cref="ResetIfNeeded"/> is called.
/// </summary>
public class LimitedUsagesData
{
    public SecureInt MaxLimit;

    /// <summary>Number of uses in this period. Negative if the player has been given additional ones.</summary>
    public SecureInt UsedLimit;

    /// <summary>Server time at which the next period starts.</summary>
    public DateTime NextResetDate;

    public ResetType ResetType;
    public SecureInt IntervalInSeconds;
    public SecureInt IntervalInDays;

    private static DateTime now => ZavikTimeManager.ServerTime;

    public bool ShouldReset() => now >= NextResetDate;

    public void ResetIfNeeded()
    {
        if (!ShouldReset())
            return;
        UsedLimit = 0;
        UpdateNextResetDate();
    }

    public void UpdateNextResetDate()
    {
        switch (ResetType)
        {
            case ResetType.IntervalInSeconds:
                NextResetDate = now.AddSeconds(IntervalInSeconds);
                break;
            case ResetType.IntervalInDailyMidnight:
                NextResetDate = GetNextMidnight(now, IntervalInDays);
                break;
            case ResetType.IntervalInWeeklyMidnight:
                NextResetDate = Resets.Weekly(now);
                break;
            case ResetType.IntervalInMonthlyMidnight:
                NextResetDate = Resets.Monthly(now);
                break;
            default:
                Log.Error($"Unknown ResetType: {ResetType}");
                break;
        }
    }

    /// <summary>Not used by the game.</summary>
    public string GetTimeRemaining() => ST.FormatSeconds(GetTimeRemainingInSeconds(), includeWeek: false, includeSeconds: true);

    /// <summary>Returns the number of seconds until the next reset. Negative if the reset is overdue.</summary>
    public int GetTimeRemainingInSeconds() => (int)(NextResetDate - now).TotalSeconds;

    public static DateTime GetNextMidnight(DateTime time, int days) => time.Date.AddDays(days);
}
