using Engine.Desktop;
using Server;

namespace Autopilot;

/// <summary>
/// Runs the game and its server in the same thread. Both use the game's time, so that a day of play is also a day on the server, however fast the game runs.
/// </summary>
internal sealed class Session : IDisposable
{
    private const double Frame = 1 / 30.0;

    private readonly GameServer server;
    private readonly string pictureFolder;
    private double secondsUntilPicture;

    /// <summary>Seconds of play between two pictures, or 0 for no pictures.</summary>
    private readonly double pictureInterval;

    /// <summary>Raised after each frame, also while the autopilot uses a window.</summary>
    public event Action? Stepped;

    public Session(Journey journey, double pictureInterval)
    {
        pictureFolder = Path.Combine(journey.Folder, "seen");
        if (pictureInterval > 0 && GameWindow.Open("Autopilot", (540, 960)))
        {
            this.pictureInterval = pictureInterval;
            Directory.CreateDirectory(pictureFolder);
            Screen.Resize(540, 960);
        }
        Authoring.Register(typeof(RootManager).Assembly);
        Log.Written += (level, text) =>
        {
            if (level == LogLevel.Error)
                journey.AddError(text);
        };
        DataFiles.Open(journey.Folder);
        var time = new GameTime(journey.Now);
        server = new(new ServerOptions { DataFolder = Path.Combine(journey.Folder, "world"), Time = time });
        OutsideServices.Current = StandIns.For(server, new StandInOptions { Dialogs = new TestDialogs(), DataFolder = journey.Folder, Time = time });
        Scene.AddNow("Boot");
        TestInput.Step = Step;
    }

    public void Step()
    {
        server.Pump();
        if (pictureInterval <= 0 || (secondsUntilPicture -= Frame) > 0)
            GameLoop.Step(Frame);
        else
        {
            secondsUntilPicture = pictureInterval;
            GameLoop.Step(Frame, GameWindow.Draw);
            GameWindow.SavePicture(Path.Combine(pictureFolder, $"{Time.Frame:D7}.png"));
        }
        Stepped?.Invoke();
    }

    public void Dispose()
    {
        if (pictureInterval > 0)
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
