using System.Globalization;

namespace Server;

/// <summary>
/// The server time, which all dates in the game use: the computer's time plus an offset that testers can set. Timeouts and access tokens
/// use the computer's time.
/// </summary>
internal sealed class ServerClock
{
    private const string OffsetSetting = "clock_offset", DaySetting = "calendar_day", CertainDaySetting = "sure_day", DoubtSetting = "doubt_ends";
    private const int MaxUncertainDays = 14;

    private readonly Database data;
    private readonly TimeProvider time;
    private readonly long began;
    private TimeSpan offset;

    /// <summary>
    /// Minimum server time at the moment the server started. The minimum then advances in real time, even if the computer's clock is
    /// behind.
    /// </summary>
    private DateTime earliest;

    public ServerClock(Database data, TimeProvider time)
    {
        this.data = data;
        this.time = time;
        offset = TimeSpan.FromTicks(ReadSetting(OffsetSetting) ?? 0);
        began = time.GetTimestamp();
        if (LastDay is not { } last)
            return;
        var (day, certain) = (Day, CertainDay);
        // If the date is before the last day that has begun, the clock is either wrong now, or was ahead before and has been corrected. It
        // counts as corrected if the date is in the first half of the time between the last certain day and the last day. Otherwise the
        // last day continues, so that nothing ends. From the next day on, however, such a date counts as right, hence day + 1.
        if (day < last && (day < certain || day - certain > last - day))
        {
            WriteSetting(CertainDaySetting, day + 1);
            WriteSetting(DoubtSetting, 0);
            certain = last;
        }
        earliest = DateTime.UnixEpoch.AddDays(certain);
    }

    /// <summary>Raised when a tester has changed the server time.</summary>
    public event Action? Moved;

    public DateTime UtcNow
    {
        get
        {
            var (now, min) = ((time.GetUtcNow() + offset).UtcDateTime, earliest + time.GetElapsedTime(began));
            return now > min ? now : min;
        }
    }

    /// <summary>The last day that has begun, or null in a new world.</summary>
    public uint? LastDay => (uint?)ReadSetting(DaySetting);

    /// <summary>The last day that has certainly begun, even if the clock is wrong now. All days before it are over.</summary>
    public uint CertainDay => (uint?)ReadSetting(CertainDaySetting) ?? LastDay ?? Day;

    /// <summary>Current server day: full days since 1970-01-01 (UTC). Everything that happens daily uses it.</summary>
    public uint Day => DayOf(UtcNow);

    /// <summary>Current server week, which starts on Monday at 00:00 (UTC).</summary>
    public uint Week => WeekOf(UtcNow);

    public static uint DayOf(DateTime utc) => (uint)(utc - DateTime.UnixEpoch).Days;

    public static uint WeekOf(DateTime utc) => (DayOf(utc) + 3) / 7;

    public static DateTime StartOfWeek(uint week) => DateTime.UnixEpoch.AddDays(week * 7 - 3.0);

    /// <summary>
    /// Records that a day has begun. If days were skipped, either the server was off or the clock is wrong. The clock may therefore return
    /// to the time before the gap. This is possible for as many days as were skipped, but at most for two weeks.
    /// </summary>
    public void Begin(uint day)
    {
        long last = LastDay ?? day, doubtEnded = ReadSetting(DoubtSetting) ?? 0, doubtEnds = day + Math.Min(day - last, MaxUncertainDays);
        if (day < last || doubtEnds > doubtEnded)
        {
            WriteSetting(DoubtSetting, doubtEnds);
            // If more days are skipped before the first gap is certain, the last certain day stays the same.
            WriteSetting(CertainDaySetting, day <= last + 1 ? day : day < doubtEnded ? CertainDay : last);
        }
        WriteSetting(DaySetting, day);
    }

    public void Set(DateTime utc) => MoveTo(utc - time.GetUtcNow().UtcDateTime);

    public void Advance(TimeSpan span) => MoveTo(offset + span);

    public void Reset() => MoveTo(TimeSpan.Zero);

    private void MoveTo(TimeSpan newOffset)
    {
        var moved = time.GetUtcNow().UtcDateTime + newOffset;
        // The server also calculates later dates, so the last possible year isn't allowed.
        if (moved < DateTime.UnixEpoch || moved.Year == DateTime.MaxValue.Year)
            throw new ArgumentOutOfRangeException(nameof(newOffset), "The clock starts in 1970 and ends in 9998.");
        WriteSetting(OffsetSetting, newOffset.Ticks);
        WriteSetting(CertainDaySetting, DayOf(moved));
        offset = newOffset;
        earliest = default;
        Moved?.Invoke();
    }

    private long? ReadSetting(string name) =>
        data.First("SELECT value FROM setting WHERE name = $1", row => row.GetString(0), name) is { } value ? long.Parse(value, CultureInfo.InvariantCulture) : null;

    private void WriteSetting(string name, long value) => data.Run(
        "INSERT INTO setting (name, value) VALUES ($1, $2) ON CONFLICT (name) DO UPDATE SET value = excluded.value",
        name,
        value.ToString(CultureInfo.InvariantCulture));
}
