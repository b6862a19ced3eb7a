using Newtonsoft.Json;

namespace Game;

/// <summary>A named cooldown as the save keeps it, on the server's clock.</summary>
[method: JsonConstructor]
public sealed class Cooldown(string key, DateTime startTime, float durationSeconds)
{
    public string Key { get; } = key;

    public DateTime StartTime { get; } = startTime;

    public float DurationSeconds { get; } = durationSeconds;

    public bool IsExpired(DateTime now) => now >= End;

    /// <summary>Seconds; negative once it has expired.</summary>
    public float TimeRemaining(DateTime now) => (float)(End - now).TotalSeconds;

    private DateTime End => StartTime.AddSeconds(DurationSeconds);
}
