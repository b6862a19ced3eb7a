namespace Game;

/// <summary>The server's clock: "now" for everything that depends on the calendar. Nothing of it reads the device's clock.</summary>
public partial class ZavikTimeManager : Component
{
    /// <summary>Set by the first login.</summary>
    public static bool isInitialized { get; private set; }

    /// <summary>In UTC. Stands still while the game is offline.</summary>
    public static DateTime ServerTime { get; set; } = DateTime.Now;

    public static DateTime Now() => ServerTime;

    /// <summary>From here on the clock runs between the server's messages.</summary>
    public static void Initialize() => isInitialized = true;

    protected override void Created()
    {
        var server = ST.GameServerManager!;
        server.OnLoginSuccess += login => ServerTime = login.PlayerStatus.ServerTime;
        server.OnPlayerStatus += status => ServerTime = status.ServerTime;
        server.OnServerTime += time => ServerTime = time.ServerTime;
    }

    protected override void Frame()
    {
        if (!isInitialized || ST.GameServerManager.OrNull() is { ConnectedAndLoggedIn: false })
            return;
        ServerTime = ServerTime.AddMilliseconds(Math.Round(Time.RealStep * 1000d));
    }
}
