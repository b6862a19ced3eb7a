using Engine.Desktop;
using Server;

namespace Autopilot;

/// <summary>A whole game with its server in one thread. All of them live by the game's own time: while a day is played, a day passes on the server.</summary>
internal sealed class Session : IDisposable
{
    private const double Frame = 1 / 30.0;

    private readonly GameServer server;
    private readonly string pictures;
    private double untilPicture;

    /// <summary>Seconds of play between two pictures; 0 if nobody looks.</summary>
    private readonly double picturesEvery;

    public Session(Journey journey, double picturesEvery)
    {
        pictures = Path.Combine(journey.Folder, "seen");
        if (picturesEvery > 0 && GameWindow.Open("Autopilot", (540, 960)))
        {
            this.picturesEvery = picturesEvery;
            Directory.CreateDirectory(pictures);
            Screen.Resize(540, 960);
        }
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
        if (picturesEvery <= 0 || (untilPicture -= Frame) > 0)
        {
            GameLoop.Step(Frame);
            return;
        }
        untilPicture = picturesEvery;
        GameLoop.Step(Frame, GameWindow.Draw);
        GameWindow.SavePicture(Path.Combine(pictures, $"{Time.Frame:D7}.png"));
    }

    public void Dispose()
    {
        if (picturesEvery > 0)
            GameWindow.Close();
        else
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
