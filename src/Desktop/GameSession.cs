using Engine;
using Game;
using Protocol;
using Server;

/// <summary>Starts the game with its server, the outside services and the first scene, and stops the server at the end.</summary>
internal sealed class GameSession : IDisposable
{
    private readonly GameServer? server;

    private GameSession(GameServer? server) => this.server = server;

    /// <summary>Starts the game's own server on another thread, so that the window can open in the meantime.</summary>
    public static Task<GameServer> StartServer(string folder) =>
        Task.Run(() => GameServer.Start(new ServerOptions { DataFolder = Path.Combine(folder, "world"), Log = Log.Warning }));

    /// <summary>Returns what the player can do about an error during startup, or null if the program itself is at fault.</summary>
    public static string? Explain(Exception e, string folder) => e switch
    {
        FolderInUseException => "The game is already running.",
        ServerStartException or FormatException => e.Message,
        IOException when IsDiskFull(e) => "The disk is full. Please free some space, then start the game again.",
        IOException or UnauthorizedAccessException =>
            $"The game can't write to {folder}, which contains your saves. Please make this folder writable, then start the game again.",
        _ => null,
    };

    /// <summary>Returns whether the operating system reports a full disk.</summary>
    private static bool IsDiskFull(Exception e) => e.HResult == (OperatingSystem.IsWindows() ? unchecked((int)0x80070070) : 28);

    /// <summary>Opens the folder for saves and settings. Logs the reason and returns false if it can't be used.</summary>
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

    /// <summary>
    /// Starts the game. Logs the reason and returns null if that fails, for example because the folder is in use or the invitation is
    /// wrong.
    /// </summary>
    /// <param name="invitation">Text that another person's server has printed, or null to start the game's own server.</param>
    /// <param name="player">Name of another account on this computer, or null for the default one.</param>
    /// <param name="starting">The game's own server if it is already starting, or null to start it now.</param>
    /// <param name="savings">Additional play money, for tests.</param>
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
            GameServer? ownServer = null;
            if (invitation is null)
            {
                ownServer = (starting ?? StartServer(folder)).GetAwaiter().GetResult();
                OutsideServices.Current = StandIns.For(ownServer, standIns);
            }
            else
                OutsideServices.Current = ServerInvitation.TryParse(invitation, out var host)
                    ? StandIns.For(host, new Faults(), standIns)
                    : throw new FormatException("This invitation isn't valid. Please copy the whole text that the server printed when it started.");
            LanguageDropdownControllerLocaleSetter.Restore();
            Scene.AddNow("Boot");
            return new(ownServer);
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
