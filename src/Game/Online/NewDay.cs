namespace Game;

/// <summary>The one place that notices another day on the server's clock: after midnight, a sleep of the machine, or a clock that was put right.</summary>
public static class NewDay
{
    /// <summary>Runs it whenever another day has begun than the one he knows; who is inactive just then learns it when he is active again.</summary>
    /// <param name="isBusy">The new one must wait: he fights, or something of the day that he knows is still to be taken.</param>
    public static void WhenDayBegins(this Component owner, Action begin, Func<DateTime, bool>? isBusy = null)
    {
        var watch = owner.Object.Add<DayWatch>();
        (watch.begin, watch.isBusy) = (begin, isBusy);
    }
}

/// <summary>Lies beside whoever waits for a new day.</summary>
internal sealed partial class DayWatch : Component
{
    [NotAuthored] public Action begin = null!;
    [NotAuthored] public Func<DateTime, bool>? isBusy;
    private DateTime known = ZavikTimeManager.ServerTime.Date;

    protected override void Frame()
    {
        var today = ZavikTimeManager.ServerTime.Date;
        if (today == known || isBusy?.Invoke(known) == true)
            return;
        known = today;
        begin();
    }
}
