using System.Globalization;
using System.Numerics;
using System.Runtime.InteropServices;
using Engine;
using Engine.Desktop;
using Protocol;
using Server;

// Starts the game, or shows a single part of it with --view.

SystemConsole.Join();
var options = Options.Read(args);
if (options is null)
    return 2;

bool hasErrors = false;
Log.Written += (level, text) =>
{
    hasErrors |= level == LogLevel.Error;
    if (level != LogLevel.Info)
        Console.Error.WriteLine(text);
    // Info messages are meant for developers, who use --view or --play.
    else if (options is not { View: null, Play: null })
        Console.WriteLine(text);
};
Authoring.Register(typeof(Game.RootManager).Assembly);
if (options.View is not null)
    OpenWorkshop();
if (options.Shot is not null)
    TextCulture.Current = TextCulture.Fixed;

string folder = options.Data
    ?? Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "Wanderer");
// If the system ends the game, for example because the user logs off, quit properly. This saves the game.
var signalHandlers = new[] { PosixSignal.SIGTERM, PosixSignal.SIGINT, PosixSignal.SIGHUP }.Select(signal => PosixSignalRegistration.Create(signal, context =>
{
    context.Cancel = true;
    GameLoop.RequestQuit();
})).ToArray();
bool hasFolder = options.View is null && GameSession.OpenFolder(folder);
// Start the server while the window opens, which takes a while.
var server = options is { View: null, Server: null } ? GameSession.StartServer(folder) : null;
var loading = Task.Run(Loader.Prepare);
if (!GameWindow.Open("Wanderer", options.Size))
    return 1;
loading.Wait();
DesktopDevice.Install();
if (options.Shot is null)
    SoundDevice.Open();
DeviceInput.Stick = options.Stick;
GameSession? session = null;
// Pages that use the online services need a server. This one keeps its data in memory only.
var viewServer = options.View is null ? null : new GameServer(new ServerOptions());
if (options.View is { } key)
{
    OutsideServices.Current = StandIns.For(viewServer!, new StandInOptions { Dialogs = new Game.TestDialogs(), Savings = 1_000 });
    await OutsideServices.Current.Accounts.SignInAnonymously();
    Viewer.Show(key, options.Clip, options.Turn);
}
else
{
    if (!hasFolder)
        return ShowStartError();
    MusicCache.Folder = Path.Combine(folder, "music");
    Game.CrashReports.Start(new Game.CrashReportBuildConfiguration());
    session = GameSession.Start(folder, options.Server, options.Player, server);
    if (session is null)
        return ShowStartError();
    GameWindow.IsRemembered = options.Size is null;
}
bool isShot = false;
var script = options.Play is { } steps ? new PlayScript(steps) : null;
GameWindow.Run(seconds =>
{
    viewServer?.Pump();
    if (script is not null)
        return script.GoOn();
    if (options.Shot is not { } file || seconds < options.After)
        return true;
    isShot = GameWindow.SavePicture(file);
    return false;
}, options switch
{
    { Play: not null } => 1.0 / 30,
    { View: not null, Shot: not null } => 0.05,
    _ => null,
});
GameWindow.Close();
session?.Dispose();
foreach (var handler in signalHandlers)
    handler.Dispose();
return hasErrors || options.Shot is not null && !isShot ? 1 : 0;

// This is a separate method so that the workshop's assembly is loaded only if it is needed.
void OpenWorkshop()
{
#if WORKSHOP
    Workshop.Workbench.Open();
    Viewer.IsStageReady = static () => Workshop.InterfaceStage.IsReady;
    if (options.Fight is { } names)
        Workshop.Workbench.SetUpFight(names);
    Workshop.TestGround.ChosenLevel = options.Level;
#else
    Log.Error("--view and --fight only work if the game was started from its source code.");
#endif
}

// Shows the last error in the window, because most players start the game without a console.
int ShowStartError()
{
    if (options is { Play: null, Shot: null })
    {
        Scene.AddNow("StartFailed");
        Scene.Find("Reason")!.Get<Label>()!.Text = RichText.Literal(Log.Entries.Last(entry => entry.Level == LogLevel.Error).Text);
        Scene.Find("CloseButton")!.Get<Button>()!.Click.Add(GameLoop.RequestQuit);
        GameWindow.Run();
    }
    GameWindow.Close();
    return 1;
}

internal sealed record Options
{
    public string? View { get; private set; }

    /// <summary>Folder for saves and settings, or null for the default one.</summary>
    public string? Data { get; private set; }

    /// <summary>Invitation to another person's server, or null to play on the game's own.</summary>
    public string? Server { get; private set; }

    /// <summary>Name of another account on this computer, or null for the default one.</summary>
    public string? Player { get; private set; }

    /// <summary>Names of enemies, affixes and jewels for the test arena, separated by commas. Null if it isn't used.</summary>
    public string? Fight { get; private set; }

    public int? Level { get; private set; }
    public string? Clip { get; private set; }
    public float Turn { get; private set; } = 25;
    public string? Shot { get; private set; }

    /// <summary>Steps for <see cref="PlayScript"/>, or null if nothing is played automatically.</summary>
    public string? Play { get; private set; }

    public double After { get; private set; } = 1;
    public Vector2 Stick { get; private set; }

    /// <summary>Size of the window, or null to open it where the player left it.</summary>
    public (int Width, int Height)? Size { get; private set; }

    private const string Help = $"""
        Usage: dotnet run --project src/Desktop -- [OPTION]...

        Play:
          --data DIR             Keep saves and settings in this folder. Two games that
                                 run at the same time need different folders.
          --server "INVITATION"  Play on a friend's server. The server printed the
                                 invitation when it started.
          --player NAME          Play as another player on this computer.
          --size WxH             Size of the window. By default it opens as you left it,
                                 or at 540x960 with --view, --fight, --shot or --play.

        Look at one part of the game (not in published games):
          --view KEY             Show a template, model or scene. Separate several
                                 models with commas.
          --clip STATE           Animation to play, such as Attack_Basic.
          --turn DEGREES         Rotation of the model; 0 faces you. Default: 25.
          --fight NAME,...       Fight these enemies in an arena. Add affixes to make the
                                 fight harder, and jewels to equip them.
          --level NUMBER         Level of the hero in test scenes.
          --stick X,Y            Hold the movement stick: 1,0 is right, 0,1 is up.

        Take a picture:
          --shot FILE            Save a picture (PNG) and quit.
          --after SECONDS        Seconds from the start to the picture. Default: 1.

        Play automatically:
          --play "STEP; STEP"    Run these steps and quit. With "-", read the steps from
                                 standard input and print "done" after each line.

        {PlayScript.Help}
        """;

    /// <summary>Reads the command line. Prints a message and returns null if it is invalid.</summary>
    public static Options? Read(string[] args)
    {
        var options = new Options();
        try
        {
            for (int i = 0; i < args.Length; i++)
            {
                string name = args[i];
                string Value() => ++i < args.Length ? args[i] : throw new FormatException($"{name} needs a value.");
                switch (name)
                {
                    case "--view":
                        options.View = Value();
                        break;
                    case "--data":
                        options.Data = Path.GetFullPath(Value());
                        break;
                    case "--server":
                        options.Server = Value();
                        break;
                    case "--player":
                        options.Player = Value();
                        break;
                    case "--clip":
                        options.Clip = Value();
                        break;
                    case "--fight":
                        (options.View, options.Fight) = ("Arena", Value());
                        break;
                    case "--level":
                        options.Level = int.Parse(Value(), CultureInfo.InvariantCulture);
                        break;
                    case "--turn":
                        options.Turn = float.Parse(Value(), CultureInfo.InvariantCulture);
                        break;
                    case "--shot":
                        options.Shot = Path.GetFullPath(Value());
                        break;
                    case "--play":
                        options.Play = Value();
                        break;
                    case "--after":
                        options.After = double.Parse(Value(), CultureInfo.InvariantCulture);
                        break;
                    case "--stick" when Value().Split(',') is [var x, var y]:
                        options.Stick = new(float.Parse(x, CultureInfo.InvariantCulture), float.Parse(y, CultureInfo.InvariantCulture));
                        break;
                    case "--size" when Value().Split('x') is [var width, var height]:
                        options.Size = (int.Parse(width, CultureInfo.InvariantCulture), int.Parse(height, CultureInfo.InvariantCulture));
                        break;
                    case "--help":
                        Console.WriteLine(Help);
                        Environment.Exit(0);
                        break;
                    default:
                        throw new FormatException($"Unknown option, or option with an invalid value: {name}");
                }
            }
            if (options is not { View: null, Shot: null, Play: null })
                options.Size ??= (540, 960);
            return options;
        }
        catch (Exception e) when (e is FormatException or ArgumentException)
        {
            Console.Error.WriteLine(e.Message);
            Console.Error.WriteLine(Help);
            return null;
        }
    }
}
