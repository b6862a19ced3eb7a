using Engine.Desktop;
using Server;

namespace Autopilot;

/// <summary>
/// Runs the game and its server in the same thread. Both use the game's time, so that a day of play is also a day on the server, however fast the game runs.
/// </summary>
internal sealed class Session : IDisposable
{
    private const double LongFrame = 0.2, MaxGameSecondsPerFrame = 0.1, SecondsBetweenLongFrames = 3;

    private readonly GameServer server;
    private readonly string pictureFolder;
    private readonly bool isSlow;
    private double secondsUntilPicture;

    public int FramesPerSecond => isSlow ? 15 : 30;

    /// <summary>Seconds of play between two pictures, or 0 for no pictures.</summary>
    private readonly double pictureInterval;

    /// <summary>Raised after each frame, also while the autopilot uses a window.</summary>
    public event Action? Stepped;

    /// <param name="isSlow">Whether to run the game as on a slow computer: with few frames, some of which take much longer.</param>
    public Session(Journey journey, double pictureInterval, (int Width, int Height)? size, bool isSlow)
    {
        var window = size ?? (pictureInterval > 0 ? (540, 960) : (1080, 1920));
        this.isSlow = isSlow;
        pictureFolder = Path.Combine(journey.Folder, "seen");
        if (pictureInterval > 0 && GameWindow.Open("Autopilot", window))
        {
            this.pictureInterval = pictureInterval;
            Directory.CreateDirectory(pictureFolder);
        }
        Screen.Resize(window.Width, window.Height);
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
        double frame = isSlow && Time.Frame % (SecondsBetweenLongFrames * FramesPerSecond) == 0 ? LongFrame : 1.0 / FramesPerSecond;
        if (pictureInterval <= 0 || (secondsUntilPicture -= frame) > 0)
            GameLoop.Step(frame, longestStep: MaxGameSecondsPerFrame);
        else
        {
            secondsUntilPicture = pictureInterval;
            GameLoop.Step(frame, GameWindow.Draw, MaxGameSecondsPerFrame);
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
