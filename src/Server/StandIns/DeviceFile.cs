using System.Text;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Server;

/// <summary>Stores what belongs to this device and not to the server: the cached session, receipts and scheduled notifications.</summary>
internal sealed class DeviceFile
{
    private readonly string? path, server;
    private readonly ServerLog log;
    private readonly Lock gate = new();

    /// <param name="path">Path of the file, or null to keep everything in memory.</param>
    /// <param name="server">Identifies another person's server. Null for the game's own server.</param>
    public DeviceFile(string? path, string? server, ServerLog log)
    {
        this.path = path;
        this.server = server;
        this.log = log;
        if (path is null)
            return;
        var (original, copy) = (Read(path, log), Read(CopyOf(path), log));
        Content = (original is { HasSession: false } && copy is { HasSession: true } ? copy : original ?? copy) ?? Content;
        // In files from older versions, the session of another server can be in the place of the session of the game's own server. If the game has no world
        // of its own, the stored session must be from the other server.
        if (server is not null && Content.Session is { } misplaced && Session is null && !Directory.Exists(Path.Combine(Path.GetDirectoryName(path)!, "world")))
        {
            Content.Session = null;
            Content.Elsewhere[server] = misplaced;
        }
    }

    public DeviceContent Content { get; } = new() { IsNew = true };

    /// <summary>
    /// The session that is cached for the current server, or null if there is none. Each server has its own, so that a visit to a friend's
    /// server doesn't affect the hero at home.
    /// </summary>
    public CachedSession? Session
    {
        get => server is null ? Content.Session : Content.Elsewhere.GetValueOrDefault(server);
        set => Change(content =>
        {
            if (server is null)
            {
                content.Session = value;
                content.IsNew = false;
            }
            else if (value is null)
                content.Elsewhere.Remove(server);
            else
                content.Elsewhere[server] = value;
        });
    }

    /// <summary>Changes the content and writes it to the file.</summary>
    public void Change(Action<DeviceContent> change)
    {
        lock (gate)
        {
            change(Content);
            if (path is null)
                return;
            byte[] text = Encoding.UTF8.GetBytes(JsonConvert.SerializeObject(Content, Formatting.Indented));
            try
            {
                AtomicFile.Write(path, text, secret: true);
                AtomicFile.Write(CopyOf(path), text, secret: true);
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                // A full disk shouldn't keep the player from playing. The next change writes everything again.
                log.Write($"{path} couldn't be written: {e.Message}");
            }
        }
    }

    /// <summary>
    /// Writes the file again if it was deleted while the game was running. The game also writes its save again, but only this file says
    /// which account the save belongs to.
    /// </summary>
    public void BringBack()
    {
        if (path is not null && !File.Exists(path) && !File.Exists(CopyOf(path)))
            Change(static _ => { });
    }

    /// <summary>Returns the path of the file's backup copy. A player who loses the session also loses the account, so the file is stored twice.</summary>
    private static string CopyOf(string path) => path + ".copy";

    private static DeviceContent? Read(string path, ServerLog log)
    {
        if (!File.Exists(path))
            return null;
        try
        {
            string text = File.ReadAllText(path);
            // After a crash of the computer, a file often contains only zeros, which can be read as text.
            if (text.Contains('\0'))
                throw new JsonException("It contains zeros.");
            return JsonConvert.DeserializeObject<JObject>(text) is { HasValues: true } content
                ? content.ToObject<DeviceContent>()
                : throw new JsonException("It is empty.");
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            log.Write($"{path} can't be read: {e.Message}");
            return null;
        }
        catch (JsonException e)
        {
            string damagedFile = path + ".damaged";
            File.Move(path, damagedFile, overwrite: true);
            log.Write($"{path} is damaged ({e.Message}). It was moved to {damagedFile}.");
            return null;
        }
    }
}

internal sealed class DeviceContent
{
    /// <summary>Whether nobody has signed in to the game's own server since the file was created. It may have replaced a lost one.</summary>
    public bool IsNew { get; set; }

    /// <summary>Session on the game's own server, or null if there is none.</summary>
    public CachedSession? Session { get; set; }

    /// <summary>Sessions on other servers, by server.</summary>
    public Dictionary<string, CachedSession> Elsewhere { get; set; } = [];

    [JsonIgnore]
    public bool HasSession => Session is not null || Elsewhere.Count > 0;

    /// <summary>Secret that identifies this device to the platforms. Signing out doesn't change it.</summary>
    public string PlatformSecret { get; set; } = Secrets.Text(43);

    [JsonIgnore]
    public string GoogleCode => "play-" + PlatformSecret;

    [JsonIgnore]
    public string FacebookCode => "social-" + PlatformSecret;

    public NotificationPermission? NotificationPermission { get; set; }

    public List<LocalNotification> Notifications { get; set; } = [];

    /// <summary>Receipts by player and product.</summary>
    public Dictionary<string, string> Receipts { get; set; } = [];

    /// <summary>
    /// Receipts of products that may be missing in the save. The next start delivers them. Only files from versions until December 25, 2026
    /// contain such receipts. Remove this when nobody has such an old file.
    /// </summary>
    public List<string> Unsettled { get; set; } = [];

    /// <summary>Copies of the players' play money, by player, in case the server loses its data.</summary>
    public Dictionary<string, Purse> Purses { get; set; } = [];
}

internal sealed record CachedSession(string Player, string? Secret);
