namespace Game;

/// <summary>How often something may be used in a period, and was. The period ends when somebody asks, not by itself.</summary>
public class LimitedUsagesData
{
    public SecureInt MaxLimit;

    /// <summary>Below 0 when uses were given back.</summary>
    public SecureInt UsedLimit;

    /// <summary>On the server's clock.</summary>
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

    public string GetTimeRemaining() => ST.FormatSeconds(GetTimeRemainingInSeconds(), false, true);

    /// <summary>Negative when a reset is overdue.</summary>
    public int GetTimeRemainingInSeconds() => (int)(NextResetDate - now).TotalSeconds;

    public static DateTime GetNextMidnight(DateTime time, int days) => time.Date.AddDays(days);
}
