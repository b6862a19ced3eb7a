using System.Globalization;

namespace Server;

/// <summary>
/// The one time that all dates of the game follow: the machine's, plus an offset that testers set. Time-outs and access tokens run on the
/// machine's own time.
/// </summary>
internal sealed class ServerClock
{
    private const string OffsetSetting = "clock_offset";

    private readonly Database data;
    private readonly TimeProvider time;
    private TimeSpan offset;

    public ServerClock(Database data, TimeProvider time)
    {
        this.data = data;
        this.time = time;
        string? kept = data.First("SELECT value FROM setting WHERE name = $1", row => row.GetString(0), OffsetSetting);
        offset = TimeSpan.FromTicks(kept is null ? 0 : long.Parse(kept, CultureInfo.InvariantCulture));
    }

    /// <summary>The clock was set, forwards or back.</summary>
    public event Action? Moved;

    public DateTime UtcNow => (time.GetUtcNow() + offset).UtcDateTime;

    /// <summary>Whole days since 1970-01-01 UTC. Everything daily counts by it.</summary>
    public uint Day => DayOf(UtcNow);

    /// <summary>Changes on Monday 00:00 UTC.</summary>
    public uint Week => WeekOf(UtcNow);

    public static uint DayOf(DateTime utc) => (uint)(utc - DateTime.UnixEpoch).Days;

    public static uint WeekOf(DateTime utc) => (DayOf(utc) + 3) / 7;

    public static DateTime StartOfWeek(uint week) => DateTime.UnixEpoch.AddDays(week * 7 - 3.0);

    public void Set(DateTime utc) => MoveTo(utc - time.GetUtcNow().UtcDateTime);

    public void Advance(TimeSpan span) => MoveTo(offset + span);

    public void Reset() => MoveTo(TimeSpan.Zero);

    private void MoveTo(TimeSpan newOffset)
    {
        var moved = time.GetUtcNow().UtcDateTime + newOffset;
        if (moved < DateTime.UnixEpoch)
            throw new ArgumentOutOfRangeException(nameof(newOffset), "The clock starts in 1970.");
        data.Run(
            "INSERT INTO setting (name, value) VALUES ($1, $2) ON CONFLICT (name) DO UPDATE SET value = excluded.value",
            OffsetSetting,
            newOffset.Ticks.ToString(CultureInfo.InvariantCulture));
        offset = newOffset;
        Moved?.Invoke();
    }
}
