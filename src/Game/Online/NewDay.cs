namespace Game;

/// <summary>Detects when the date (in server time) changes: at midnight, when the computer wakes up, or when a wrong clock has been corrected.</summary>
public static class NewDay
{
    /// <summary>
    /// Runs an action whenever a new day begins. If the owner is inactive at that time, the action runs as soon as the owner is active again.
    /// </summary>
    /// <param name="isBusy">
    /// Returns whether the action has to wait, for example because the hero is fighting or hasn't claimed yesterday's reward yet. Argument: the previous day.
    /// </param>
    public static void WhenDayBegins(this Component owner, Action begin, Func<DateTime, bool>? isBusy = null)
    {
        var watch = owner.Object.Add<DayWatch>();
        watch.begin = begin;
        watch.isBusy = isBusy;
    }
}

/// <summary>Runs an action when the date changes. Added by <see cref="NewDay.WhenDayBegins"/>.</summary>
internal sealed class DayWatch : Component
{
    [NotAuthored] public Action begin = null!;
    [NotAuthored] public Func<DateTime, bool>? isBusy;
    private DateTime lastDay = ZavikTimeManager.ServerTime.Date;

    protected override void Frame()
    {
        var today = ZavikTimeManager.ServerTime.Date;
        if (today == lastDay || isBusy?.Invoke(lastDay) == true)
            return;
        lastDay = today;
        begin();
    }
}
