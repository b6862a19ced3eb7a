using System.Collections.Concurrent;
using System.Diagnostics;

namespace Game.Tests;

/// <summary>Runs the real server in memory, with simulated outside services and a player who answers their dialogs.</summary>
internal sealed class OnlineGame : ITestDialogs, IDisposable
{
    private const double MaxStep = 0.05;

    /// <param name="overSocket">Whether the server runs on its own threads and is reached through its TLS socket.</param>
    public OnlineGame(bool overSocket = false)
    {
        TestGame.Reset();
        var options = new ServerOptions { Log = ServerLog.Enqueue, SimulatedPlayers = false };
        Server = overSocket ? GameServer.Start(options) : new GameServer(options);
        // Always start at noon. Close to midnight, a new day could begin during a test.
        RunServerCommand($"time set {TestGame.StartTime:s}");
        Services = StandIns.For(Server, new StandInOptions { Dialogs = this, Savings = 10_000 });
        OutsideServices.Current = Services;
    }

    public GameServer Server { get; }

    public OutsideServices Services { get; }

    public ConcurrentQueue<string> ServerLog { get; } = new();

    /// <summary>Whether the player confirms purchases and watches videos to the end.</summary>
    public bool AcceptsDialogs { get; set; } = true;

    /// <summary>The game's connection to the server. Null until <see cref="LogIn"/> is called.</summary>
    public GameServerManager Connection { get; private set; } = null!;

    public void Dispose()
    {
        GameLoop.Reset();
        OutsideServices.Current = null!;
        RootManager.gameServerManager = null!;
        RootManager.cloudManager = null!;
        RootManager.iapManager = null!;
        RootManager.adsManager = null!;
        Server.Dispose();
    }

    Task<bool> ITestDialogs.ConfirmPurchase(StoreProduct product, PlayMoney money) => Task.FromResult(AcceptsDialogs);

    Task<bool> ITestDialogs.ShowVideo(string placement, TimeSpan watchTime) => Task.FromResult(AcceptsDialogs);

    /// <summary>Runs a command in the server's console.</summary>
    public void RunServerCommand(string line) => new ServerConsole(Server).Execute(line).GetAwaiter().GetResult();

    /// <summary>The pop-up in front, or null if there is none.</summary>
    public static GenericPopUp? TopPopUp =>
        Scene.FindAll<GenericPopUp>().Where(popUp => !popUp.isDone).MaxBy(popUp => popUp.Transform.SiblingIndex);

    public void SignIn()
    {
        Services.Accounts.SignInAnonymously().Forget();
        RunUntil(() => Services.Accounts.IsSignedIn);
    }

    /// <summary>Connects to the server and logs in with the save of a new player.</summary>
    /// <param name="subscribe">Called before the connection is opened, so that it can subscribe to events.</param>
    public void LogIn(Action<GameServerManager>? subscribe = null)
    {
        SignIn();
        Connection = Templates.Get("GameServer")!.Instantiate().Get<GameServerManager>()!;
        subscribe?.Invoke(Connection);
        Connection.Initialize();
        Connection.OnOpen += LogInOnce;
        Connection.OnLoginSuccess += _ => ZavikTimeManager.Initialize();
        Connection.ConnectToWebSocket().Forget();
        RunUntil(() => Connection.ConnectedAndLoggedIn);

        void LogInOnce()
        {
            Connection.OnOpen -= LogInOnce;
            Connection.Login(Services.Accounts.AccessToken!, SaveManager.DefaultCombinedPlayerSaveData());
        }
    }

    /// <summary>
    /// Runs the game until a condition is true. Game time passes faster than real time, but slowly enough that requests don't time out before the
    /// server and other threads have finished their work.
    /// </summary>
    public void RunUntil(Func<bool> condition)
    {
        var watch = Stopwatch.StartNew();
        double stepped = 0;
        while (!condition())
        {
            Assert.True(watch.Elapsed.TotalSeconds < 20, "The condition wasn't met within 20 seconds.");
            double now = watch.Elapsed.TotalSeconds;
            // Limits the step, so that the game doesn't jump ahead on a busy machine.
            Step(Math.Min((now - stepped) * 3, MaxStep));
            stepped = now;
            Thread.Yield();
        }
    }

    /// <summary>Advances the game by a number of seconds without waiting for them to pass.</summary>
    public void Run(double seconds)
    {
        for (double remaining = seconds; remaining > 0.0001; remaining -= MaxStep)
            Step(Math.Min(remaining, MaxStep));
    }

    private void Step(double seconds)
    {
        if (Server.Invitation is null)
            Server.Pump();
        GameLoop.Step(seconds);
    }
}
