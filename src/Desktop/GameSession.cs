using Engine;
using Game;
using Protocol;
using Server;

/// <summary>One run of the game: its server, everything outside it, and the first scene.</summary>
internal sealed class GameSession : IDisposable
{
    private readonly GameServer? server;

    private GameSession(GameServer? server) => this.server = server;

    /// <summary>The game's own server, made on another core: the window can open meanwhile.</summary>
    public static Task<GameServer> StartServer(string folder) =>
        Task.Run(() => GameServer.Start(new ServerOptions { DataFolder = Path.Combine(folder, "world"), Log = Log.Warning }));

    /// <summary>What the person at the machine can do about a start that has failed; null for a fault of the program's own.</summary>
    public static string? Explain(Exception e, string folder) => e switch
    {
        FolderInUseException => "The game is already running.",
        ServerStartException or FormatException => e.Message,
        IOException when IsDiskFull(e) => "The disk is full. Please free some space, then start the game again.",
        IOException or UnauthorizedAccessException =>
            $"The game keeps your saves in {folder} and cannot write there. Please allow it to change that folder, then start it again.",
        _ => null,
    };

    /// <summary>By the system's own number.</summary>
    private static bool IsDiskFull(Exception e) => e.HResult == (OperatingSystem.IsWindows() ? unchecked((int)0x80070070) : 28);

    /// <summary>False after a log line when saves and settings cannot lie there.</summary>
    public static bool OpenFolder(string folder)
    {
        try
        {
            DataFiles.Open(folder);
            return true;
        }
        catch (Exception e) when (Explain(e, folder) is { } reason)
        {
            Log.Warning(e.Message);
            Log.Error(reason);
            return false;
        }
    }

    /// <summary>Null after a log line when the game cannot start: the folder is in use, the invitation is wrong.</summary>
    /// <param name="invitation">The text that another server's host has printed; without it the game starts its own.</param>
    /// <param name="player">Another account on the same machine.</param>
    /// <param name="starting">The own server, if it has been started already.</param>
    /// <param name="savings">Play money for tests.</param>
    public static GameSession? Start(string folder, string? invitation, string? player, Task<GameServer>? starting = null, decimal savings = 0)
    {
        try
        {
            var standIns = new StandInOptions
            {
                Dialogs = new TestDialogs(),
                DataFolder = folder,
                PlayerName = player,
                Log = Log.Warning,
                Savings = savings,
            };
            GameServer? own = null;
            if (invitation is null)
            {
                own = (starting ?? StartServer(folder)).GetAwaiter().GetResult();
                OutsideServices.Current = StandIns.For(own, standIns);
            }
            else
                OutsideServices.Current = ServerInvitation.TryParse(invitation, out var host)
                    ? StandIns.For(host, new Faults(), standIns)
                    : throw new FormatException("That is no invitation. Copy the whole text that the server's host has printed.");
            LanguageDropdownControllerLocaleSetter.Restore();
            Scene.AddNow("Boot");
            return new(own);
        }
        catch (Exception e) when (Explain(e, folder) is { } reason)
        {
            Log.Warning(e.Message);
            Log.Error(reason);
            return null;
        }
    }

    public void Dispose() => server?.Dispose();
}
