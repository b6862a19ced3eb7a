namespace Game;

/// <summary>Provides the server time. Use it instead of the device's clock for everything that depends on the date.</summary>
public class ZavikTimeManager : Component
{
    /// <summary>Whether the game has logged in for the first time. The clock is stopped until then.</summary>
    public static bool isInitialized { get; private set; }

    /// <summary>Server time in UTC. Stops while the game isn't connected. Before the first login, this is the local time at the start of the game.</summary>
    public static DateTime ServerTime { get; set; } = DateTime.Now;

    public static DateTime Now() => ServerTime;

    /// <summary>Starts the clock, so that it also advances between the server's messages.</summary>
    public static void Initialize() => isInitialized = true;

    protected override void Created()
    {
        var server = ST.GameServerManager!;
        server.OnLoginSuccess += login => Set(login.PlayerStatus.ServerTime);
        server.OnPlayerStatus += status => Set(status.ServerTime);
        server.OnServerTime += time => Set(time.ServerTime);
    }

    private static void Set(DateTime now)
    {
        // Before the first login, the time comes from the device, and the start compares the dates itself.
        if (isInitialized && ST.SaveManager.OrNull() is { } saves)
            ClockChangeBackup.DateChanges(new(saves.playerProgressData, saves.playerWorldData, saves.playerAccountData), ServerTime, now);
        ServerTime = now;
    }

    protected override void Frame()
    {
        if (!isInitialized || ST.GameServerManager.OrNull() is { ConnectedAndLoggedIn: false })
            return;
        ServerTime = ServerTime.AddMilliseconds(Math.Round(Time.RealStep * 1000d));
    }
}
