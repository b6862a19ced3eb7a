namespace Server;

/// <summary>
/// Starts each day at midnight (UTC), or later if the server wasn't running then or the clock was set past midnight. Everything that
/// happens at the start of a day is one transaction.
/// </summary>
internal sealed class Calendar
{
    /// <summary>Maximum time between two checks. A timer doesn't count the time during which the computer sleeps.</summary>
    private static readonly TimeSpan maxCheckInterval = TimeSpan.FromMinutes(10);

    private readonly GameServer server;
    private long lastTimer;

    public Calendar(GameServer server)
    {
        this.server = server;
        server.Clock.Moved += () =>
        {
            ForgetLaterDays();
            CatchUp();
        };
    }

    /// <summary>Raised when a new day has begun, which may be many days after the last one.</summary>
    public event Action? DayBegins;

    /// <summary>Starts the current day if that hasn't been done, and schedules the next check.</summary>
    public void CatchUp()
    {
        WaitForMidnight();
        uint today = server.Clock.Day;
        if (server.Clock.LastDay == today)
            return;
        try
        {
            server.Data.Transaction(() =>
            {
                DayBegins?.Invoke();
                server.Clock.Begin(today);
            });
        }
        catch (Exception e)
        {
            // Players can continue to play. The next check tries again.
            server.Log.Write($"The new day couldn't be started: {e}");
        }
    }

    /// <summary>
    /// Deletes the data of all days after today. If the clock was set back, these days will come again. Called only when a tester sets the
    /// clock, so nobody loses anything because a computer's clock is wrong.
    /// </summary>
    private void ForgetLaterDays() => server.Data.Transaction(() =>
    {
        foreach (string table in new[] { "contribution", "bounty", "raid" })
            server.Data.Run($"DELETE FROM {table} WHERE day > $1", server.Clock.Day);
        server.Data.Run("DELETE FROM score WHERE period > $1", server.Clock.Week);
    });

    private void WaitForMidnight()
    {
        long timer = ++lastTimer;
        var now = server.Clock.UtcNow;
        var remaining = now.Date.AddDays(1) - now;
        server.Queue.Later(remaining < maxCheckInterval ? remaining : maxCheckInterval, () =>
        {
            // If the clock has been set in the meantime, a newer timer has replaced this one.
            if (timer == lastTimer)
                CatchUp();
        });
    }
}
