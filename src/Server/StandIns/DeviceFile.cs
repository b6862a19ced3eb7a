using System.Text;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Server;

/// <summary>What belongs to this device and not to the world: the cached session, receipts and planned notifications.</summary>
internal sealed class DeviceFile
{
    private readonly string? path, server;
    private readonly ServerLog log;
    private readonly Lock writing = new();

    /// <param name="path">Null keeps everything in memory.</param>
    /// <param name="server">What tells another server from all others; null for the game's own.</param>
    public DeviceFile(string? path, string? server, ServerLog log)
    {
        (this.path, this.server, this.log) = (path, server, log);
        if (path is null)
            return;
        var (first, copy) = (Read(path, log), Read(CopyOf(path), log));
        Content = (first is { HasSession: false } && copy is { HasSession: true } ? copy : first ?? copy) ?? Content;
        // Sessions of other servers once stood in the place of the own one, which is missed only where the game has a world.
        if (server is not null && Content.Session is { } only && Session is null && !Directory.Exists(Path.Combine(Path.GetDirectoryName(path)!, "world")))
            (Content.Session, Content.Elsewhere[server]) = (null, only);
    }

    public DeviceContent Content { get; } = new() { IsNew = true };

    /// <summary>Each server has its own: a visit to a friend leaves the hero at home as he is.</summary>
    public CachedSession? Session
    {
        get => server is null ? Content.Session : Content.Elsewhere.GetValueOrDefault(server);
        set => Change(content =>
        {
            if (server is null)
                (content.Session, content.IsNew) = (value, false);
            else if (value is null)
                content.Elsewhere.Remove(server);
            else
                content.Elsewhere[server] = value;
        });
    }

    /// <summary>Changes the content and keeps it.</summary>
    public void Change(Action<DeviceContent> change)
    {
        lock (writing)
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
                // A full disk is no reason to keep the player out; the next change writes it all.
                log.Write($"{path} could not be written: {e.Message}");
            }
        }
    }

    /// <summary>If somebody has emptied the folder while the game runs, the save comes back there by itself; only this file tells whose it is.</summary>
    public void BringBack()
    {
        if (path is not null && !File.Exists(path) && !File.Exists(CopyOf(path)))
            Change(static _ => { });
    }

    /// <summary>Whoever loses the session loses the account: there are two of this file.</summary>
    private static string CopyOf(string path) => path + ".copy";

    private static DeviceContent? Read(string path, ServerLog log)
    {
        if (!File.Exists(path))
            return null;
        try
        {
            string text = File.ReadAllText(path);
            // What a crash of the machine leaves of a file is mostly zeros, and those pass for text.
            if (text.Contains('\0'))
                throw new JsonException("There are zeros in it.");
            return JsonConvert.DeserializeObject<JObject>(text) is { HasValues: true } content
                ? content.ToObject<DeviceContent>()
                : throw new JsonException("There is nothing in it.");
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            log.Write($"{path} cannot be read: {e.Message}");
            return null;
        }
        catch (JsonException e)
        {
            string aside = path + ".damaged";
            File.Move(path, aside, overwrite: true);
            log.Write($"{path} is damaged ({e.Message}). It is kept as {aside}.");
            return null;
        }
    }
}

internal sealed class DeviceContent
{
    /// <summary>The file was made anew, and nobody has signed in at home since: an earlier one may have been lost.</summary>
    public bool IsNew { get; set; }

    /// <summary>At home.</summary>
    public CachedSession? Session { get; set; }

    /// <summary>By server.</summary>
    public Dictionary<string, CachedSession> Elsewhere { get; set; } = [];

    [JsonIgnore]
    public bool HasSession => Session is not null || Elsewhere.Count > 0;

    /// <summary>What the platform sign-ins of this device prove themselves with; survives a sign-out.</summary>
    public string PlatformSecret { get; set; } = Secrets.Text(43);

    [JsonIgnore]
    public string GoogleCode => "play-" + PlatformSecret;

    [JsonIgnore]
    public string FacebookCode => "social-" + PlatformSecret;

    public NotificationPermission? NotificationPermission { get; set; }

    public List<LocalNotification> Notifications { get; set; } = [];

    /// <summary>By player and product.</summary>
    public Dictionary<string, string> Receipts { get; set; } = [];

    /// <summary>Receipts that a game of up to 25 December 2026 had no time to save; his next start empties it. Can go when nobody has so old a game.</summary>
    public List<string> Unsettled { get; set; } = [];

    /// <summary>By player: copies, in case the world is damaged.</summary>
    public Dictionary<string, Purse> Purses { get; set; } = [];
}

internal sealed record CachedSession(string Player, string? Secret);
