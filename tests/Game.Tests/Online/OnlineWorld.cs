using System.Diagnostics;

namespace Game.Tests;

/// <summary>The real server in memory, its stand-ins, and a player who answers their screens.</summary>
internal sealed class OnlineWorld : ITestDialogs, IDisposable
{
    public OnlineWorld()
    {
        GameLoop.Reset();
        Server = new GameServer(new ServerOptions { Log = ServerLog.Add });
        Services = StandIns.For(Server, new StandInOptions { Dialogs = this });
        OutsideServices.Current = Services;
    }

    public GameServer Server { get; }

    public OutsideServices Services { get; }

    public List<string> ServerLog { get; } = [];

    /// <summary>What the player answers to the test store and the test videos.</summary>
    public bool Agrees { get; set; } = true;

    /// <summary>The game's end of the connection, as the boot scene makes it.</summary>
    public GameServerManager Connection { get; private set; } = null!;

    public void Dispose()
    {
        GameLoop.Reset();
        OutsideServices.Current = null!;
        (RootManager.gameServerManager, RootManager.cloudManager, RootManager.iapManager, RootManager.adsManager) = (null!, null!, null!, null!);
        Server.Dispose();
    }

    Task<bool> ITestDialogs.ConfirmPurchase(StoreProduct product, string note) => Task.FromResult(Agrees);

    Task<bool> ITestDialogs.ShowVideo(string placement, TimeSpan watchTime) => Task.FromResult(Agrees);

    public void SignIn() => Services.Accounts.SignInAnonymously().GetAwaiter().GetResult();

    /// <summary>Makes the connection and logs in with a new player's save.</summary>
    public void LogIn()
    {
        SignIn();
        Connection = Templates.Get("GameServer")!.Instantiate().Get<GameServerManager>()!;
        Connection.Initialize();
        Connection.OnOpen += LogInOnce;
        Connection.OnLoginSuccess += _ => ZavikTimeManager.Initialize();
        Connection.ConnectToWebSocket().Forget();
        Until(() => Connection.ConnectedAndLoggedIn);

        void LogInOnce()
        {
            Connection.OnOpen -= LogInOnce;
            Connection.Login(Services.Accounts.AccessToken!, SaveManager.DefaultCombinedPlayerSaveData());
        }
    }

    /// <summary>Plays on, as fast as the clock on the wall, until workers and server have done their part.</summary>
    public void Until(Func<bool> condition)
    {
        var watch = Stopwatch.StartNew();
        double stepped = 0;
        while (!condition())
        {
            Assert.True(watch.Elapsed.TotalSeconds < 20, "It has not come true.");
            double now = watch.Elapsed.TotalSeconds;
            Step(now - stepped);
            stepped = now;
            Thread.Yield();
        }
    }

    /// <summary>Lets time go by at once.</summary>
    public void Pass(double seconds)
    {
        for (double left = seconds; left > 0.0001; left -= 0.05)
            Step(Math.Min(left, 0.05));
    }

    private void Step(double seconds)
    {
        Server.Pump();
        GameLoop.Step(seconds);
    }
}
