using System.Text.Json;
using System.Text.Json.Serialization;

namespace Server;

/// <summary>A text file that people edit, read again when it has changed. One that cannot be read leaves the last good value in force.</summary>
internal sealed class WatchedFile<T>(string? path, T initial, ServerLog log)
{
    /// <summary>Milliseconds between two looks at the disk.</summary>
    private const long LookEvery = 1000;

    private readonly Lock gate = new();
    private long lookedAt = -LookEvery;
    private DateTime readAt;
    private T value = initial;

    public T Value
    {
        get
        {
            lock (gate)
            {
                long now = Environment.TickCount64;
                if (path is null || now - lookedAt < LookEvery)
                    return value;
                lookedAt = now;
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
            log.Write($"{file} is left out: {e.Message}");
        }
    }
}

internal static class ServerJson
{
    /// <summary>Forgiving towards people: comments and trailing commas are allowed.</summary>
    public static readonly JsonSerializerOptions Files = new(JsonSerializerDefaults.Web)
    {
        AllowTrailingCommas = true,
        ReadCommentHandling = JsonCommentHandling.Skip,
        WriteIndented = true,
        Converters = { new JsonStringEnumConverter() },
        Encoder = System.Text.Encodings.Web.JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
    };
}
