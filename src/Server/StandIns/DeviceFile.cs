using Newtonsoft.Json;

namespace Server;

/// <summary>What belongs to this device and not to the world: the cached session, receipts and planned notifications.</summary>
internal sealed class DeviceFile
{
    private readonly string? path;

    /// <param name="path">Null keeps everything in memory.</param>
    public DeviceFile(string? path, ServerLog log)
    {
        this.path = path;
        if (path is null || !File.Exists(path))
            return;
        try
        {
            Content = JsonConvert.DeserializeObject<DeviceContent>(File.ReadAllText(path)) ?? new();
        }
        catch (JsonException e)
        {
            string aside = path + ".damaged";
            File.Move(path, aside, overwrite: true);
            log.Write($"{path} is damaged ({e.Message}). It is kept as {aside}; the device starts anew.");
        }
    }

    public DeviceContent Content { get; } = new();

    /// <summary>Changes the content and keeps it.</summary>
    public void Change(Action<DeviceContent> change)
    {
        change(Content);
        if (path is not null)
            AtomicFile.Write(path, System.Text.Encoding.UTF8.GetBytes(JsonConvert.SerializeObject(Content, Formatting.Indented)), secret: true);
    }
}

internal sealed class DeviceContent
{
    public CachedSession? Session { get; set; }

    /// <summary>What the platform sign-ins of this device prove themselves with; survives a sign-out.</summary>
    public string PlatformSecret { get; set; } = Secrets.Text(43);

    public NotificationPermission? NotificationPermission { get; set; }

    public List<LocalNotification> Notifications { get; set; } = [];

    /// <summary>By product id.</summary>
    public Dictionary<string, string> Receipts { get; set; } = [];
}

internal sealed record CachedSession(string Player, string? Secret);
