namespace Server;

/// <summary>
/// What falls due at midnight, also at one that passed while no server ran or that the clock was set across. The rules that listen are one
/// transaction: a day begins wholly or not at all.
/// </summary>
internal sealed class Calendar
{
    /// <summary>A machine that sleeps does not count the time, so it looks again when it wakes.</summary>
    private static readonly TimeSpan longestWait = TimeSpan.FromMinutes(10);

    private readonly GameServer server;
    private long armed;

    public Calendar(GameServer server)
    {
        this.server = server;
        server.Clock.Moved += () =>
        {
            ForgetLaterDays();
            CatchUp();
        };
    }

    /// <summary>A new day has begun, perhaps many days after the last.</summary>
    public event Action? DayBegins;

    /// <summary>Begins the day if that has not been done, and waits for the next.</summary>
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
            // People can play on meanwhile; it is tried again at the next look.
            server.Log.Write($"The day could not begin: {e}");
        }
    }

    /// <summary>A clock that was set back meets those days again. The machine's own clock, when it goes wrong, costs nobody anything.</summary>
    private void ForgetLaterDays() => server.Data.Transaction(() =>
    {
        foreach (string table in new[] { "contribution", "bounty", "raid" })
            server.Data.Run($"DELETE FROM {table} WHERE day > $1", server.Clock.Day);
        server.Data.Run("DELETE FROM score WHERE period > $1", server.Clock.Week);
    });

    private void WaitForMidnight()
    {
        long mine = ++armed;
        var now = server.Clock.UtcNow;
        var left = now.Date.AddDays(1) - now;
        server.Queue.Later(left < longestWait ? left : longestWait, () =>
        {
            // The clock was set since, and another wait began.
            if (mine == armed)
                CatchUp();
        });
    }
}
