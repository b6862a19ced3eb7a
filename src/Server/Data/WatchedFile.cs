using System.Text.Json;
using System.Text.Json.Serialization;

namespace Server;

/// <summary>
/// A JSON file that can be edited while the server is running. Changes are loaded automatically. If the file can't be read, the last valid
/// value stays in use.
/// </summary>
internal sealed class WatchedFile<T>(string? path, T initial, ServerLog log)
{
    /// <summary>Minimum number of milliseconds between two checks of the file.</summary>
    private const long CheckInterval = 1000;

    private readonly Lock gate = new();
    private long checkedAt = -CheckInterval;
    private DateTime readAt;
    private T value = initial;

    public T Value
    {
        get
        {
            lock (gate)
            {
                long now = Environment.TickCount64;
                if (path is null || now - checkedAt < CheckInterval)
                    return value;
                checkedAt = now;
                if (File.GetLastWriteTimeUtc(path) is var changed && changed != readAt)
                    Read(path, changed);
                return value;
            }
        }
    }

    private void Read(string file, DateTime changed)
    {
        readAt = changed;
        try
        {
            value = JsonSerializer.Deserialize<T>(File.ReadAllText(file), ServerJson.Files) ?? value;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or JsonException)
        {
            log.Write($"{file} couldn't be loaded: {e.Message}");
        }
    }
}

internal static class ServerJson
{
    /// <summary>Options for files that people edit: comments and trailing commas are allowed.</summary>
    public static readonly JsonSerializerOptions Files = new(JsonSerializerDefaults.Web)
    {
        AllowTrailingCommas = true,
        ReadCommentHandling = JsonCommentHandling.Skip,
        WriteIndented = true,
        Converters = { new JsonStringEnumConverter() },
        Encoder = System.Text.Encodings.Web.JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
    };
}
