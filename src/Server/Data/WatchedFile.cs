using System.Text.Json;

namespace Server;

/// <summary>A text file that people edit, read again when it has changed. One that cannot be read leaves the last good value in force.</summary>
internal sealed class WatchedFile<T>(string? path, T initial, ServerLog log)
{
    private readonly Lock gate = new();
    private DateTime readAt;
    private T value = initial;

    public T Value
    {
        get
        {
            lock (gate)
            {
                if (path is not null && File.GetLastWriteTimeUtc(path) is var changed && changed != readAt)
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
        Encoder = System.Text.Encodings.Web.JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
    };
}
