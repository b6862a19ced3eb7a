using Newtonsoft.Json;

namespace Game;

/// <summary>A named cooldown, as stored in the save. Uses server time.</summary>
[method: JsonConstructor]
public sealed class Cooldown(string key, DateTime startTime, float durationSeconds)
{
    public string Key { get; } = key;

    public DateTime StartTime { get; } = startTime;

    public float DurationSeconds { get; } = durationSeconds;

    public bool IsExpired(DateTime now) => now >= End;

    /// <summary>Returns the remaining seconds. The result is negative after the end of the cooldown.</summary>
    public float TimeRemaining(DateTime now) => (float)(End - now).TotalSeconds;

    private DateTime End => StartTime.AddSeconds(DurationSeconds);
}
