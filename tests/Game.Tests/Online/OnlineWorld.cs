using System.Collections.Concurrent;
using System.Diagnostics;

namespace Game.Tests;

/// <summary>The real server in memory, its stand-ins, and a player who answers their screens.</summary>
internal sealed class OnlineWorld : ITestDialogs, IDisposable
{
    private const double LongestStep = 0.05;

    /// <param name="overSocket">The server runs on its own threads behind its TLS socket.</param>
    public OnlineWorld(bool overSocket = false)
    {
        Workbench.Open();
        GameLoop.Reset();
        var options = new ServerOptions { Log = ServerLog.Enqueue, InventedPlayers = false };
        Server = overSocket ? GameServer.Start(options) : new GameServer(options);
        // Always the same noon: close to midnight a test would see a new day begin.
        Say("time set 2026-05-13T12:00:00");
        Services = StandIns.For(Server, new StandInOptions { Dialogs = this, Savings = 10_000 });
        OutsideServices.Current = Services;
    }

    public GameServer Server { get; }

    public OutsideServices Services { get; }

    public ConcurrentQueue<string> ServerLog { get; } = new();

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

    Task<bool> ITestDialogs.ConfirmPurchase(StoreProduct product, PlayMoney money) => Task.FromResult(Agrees);

    Task<bool> ITestDialogs.ShowVideo(string placement, TimeSpan watchTime) => Task.FromResult(Agrees);

    /// <summary>A line of the server's console.</summary>
    public void Say(string line) => new ServerConsole(Server).Execute(line).GetAwaiter().GetResult();

    /// <summary>The message box that lies on top, or null.</summary>
    public static GenericPopUp? TopPopUp =>
        Scene.FindAll<GenericPopUp>().Where(popUp => !popUp.isDone).MaxBy(popUp => popUp.Transform.SiblingIndex);

    public void SignIn()
    {
        Services.Accounts.SignInAnonymously().Forget();
        Until(() => Services.Accounts.IsSignedIn);
    }

    /// <summary>Makes the connection and logs in with a new player's save.</summary>
    /// <param name="listen">Subscribes before anything happens.</param>
    public void LogIn(Action<GameServerManager>? listen = null)
    {
        SignIn();
        Connection = Templates.Get("GameServer")!.Instantiate().Get<GameServerManager>()!;
        listen?.Invoke(Connection);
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

    /// <summary>
    /// Plays on until workers and server have done their part: faster than the clock on the wall, yet not
    /// so fast that a request gives up before they have.
    /// </summary>
    public void Until(Func<bool> condition)
    {
        var watch = Stopwatch.StartNew();
        double stepped = 0;
        while (!condition())
        {
            Assert.True(watch.Elapsed.TotalSeconds < 20, "It has not come true.");
            double now = watch.Elapsed.TotalSeconds;
            // On a busy machine too nothing happens all at once.
            Step(Math.Min((now - stepped) * 3, LongestStep));
            stepped = now;
            Thread.Yield();
        }
    }

    /// <summary>Lets time go by at once.</summary>
    public void Pass(double seconds)
    {
        for (double left = seconds; left > 0.0001; left -= LongestStep)
            Step(Math.Min(left, LongestStep));
    }

    private void Step(double seconds)
    {
        if (Server.Invitation is null)
            Server.Pump();
        GameLoop.Step(seconds);
    }
}
