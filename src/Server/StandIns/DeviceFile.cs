using System.Text;
using Newtonsoft.Json;

namespace Server;

/// <summary>What belongs to this device and not to the world: the cached session, receipts and planned notifications.</summary>
internal sealed class DeviceFile
{
    private readonly string? path;
    private readonly ServerLog log;

    /// <param name="path">Null keeps everything in memory.</param>
    public DeviceFile(string? path, ServerLog log)
    {
        (this.path, this.log) = (path, log);
        if (path is not null)
            Content = Read(path, log) ?? Read(CopyOf(path), log) ?? Content;
    }

    public DeviceContent Content { get; } = new();

    /// <summary>Changes the content and keeps it.</summary>
    public void Change(Action<DeviceContent> change)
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
            return text.Contains('\0') ? throw new JsonException("There are zeros in it.") : JsonConvert.DeserializeObject<DeviceContent>(text);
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
    public CachedSession? Session { get; set; }

    /// <summary>What the platform sign-ins of this device prove themselves with; survives a sign-out.</summary>
    public string PlatformSecret { get; set; } = Secrets.Text(43);

    public NotificationPermission? NotificationPermission { get; set; }

    public List<LocalNotification> Notifications { get; set; } = [];

    /// <summary>By player and product.</summary>
    public Dictionary<string, string> Receipts { get; set; } = [];

    /// <summary>Receipts of what was paid a moment ago: the game may not have saved it yet.</summary>
    public List<string> Unsettled { get; set; } = [];
}

internal sealed record CachedSession(string Player, string? Secret);
