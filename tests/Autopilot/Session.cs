using Server;

namespace Autopilot;

/// <summary>A whole game with its server in one thread. All of them live by the game's own time: while a day is played, a day passes on the server.</summary>
internal sealed class Session : IDisposable
{
    private const double Frame = 1 / 30.0;

    private readonly GameServer server;

    public Session(Journey journey)
    {
        Authoring.Register(typeof(RootManager).Assembly);
        Log.Written += (level, text) =>
        {
            if (level == LogLevel.Error)
                journey.Err(text);
        };
        DataFiles.Open(journey.Folder);
        var time = new GameTime(journey.Now);
        server = new(new ServerOptions { DataFolder = Path.Combine(journey.Folder, "world"), Time = time });
        OutsideServices.Current = StandIns.For(server, new StandInOptions { Dialogs = new TestDialogs(), DataFolder = journey.Folder, Time = time });
        Scene.AddNow("Boot");
    }

    public void Step()
    {
        server.Pump();
        GameLoop.Step(Frame);
    }

    public void Dispose()
    {
        GameLoop.Shutdown();
        server.Pump();
        server.Dispose();
    }

    private sealed class GameTime(DateTimeOffset begin) : TimeProvider
    {
        public override long TimestampFrequency => TimeSpan.TicksPerSecond;

        public override DateTimeOffset GetUtcNow() => begin.AddSeconds(Time.RealNow);

        public override long GetTimestamp() => (long)(Time.RealNow * TimestampFrequency);
    }
}
