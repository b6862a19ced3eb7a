using System.Globalization;

namespace Server;

/// <summary>
/// The one time that all dates of the game follow: the machine's, plus an offset that testers set. Time-outs and access tokens run on the
/// machine's own time.
/// </summary>
internal sealed class ServerClock
{
    private const string OffsetSetting = "clock_offset", DaySetting = "calendar_day", SureSetting = "sure_day", DoubtSetting = "doubt_ends";
    private const int MostDaysOfDoubt = 14;

    private readonly Database data;
    private readonly TimeProvider time;
    private readonly long began;
    private TimeSpan offset;

    /// <summary>No time of this run lies before it.</summary>
    private DateTime earliest;

    public ServerClock(Database data, TimeProvider time)
    {
        this.data = data;
        this.time = time;
        offset = TimeSpan.FromTicks(Kept(OffsetSetting) ?? 0);
        began = time.GetTimestamp();
        if (LastDay is not { } last)
            return;
        var (day, sure) = (Day, SureDay);
        // An empty battery sets a machine back by years: the last day goes on, and nothing ends. A clock that is still there tomorrow is right.
        // One that was far ahead returns to about where it had been; a date nearer to the last day is wrong, too.
        if (day < last && (day < sure || day - sure > last - day))
        {
            Keep(SureSetting, day + 1);
            Keep(DoubtSetting, 0);
            sure = last;
        }
        earliest = DateTime.UnixEpoch.AddDays(sure);
    }

    /// <summary>The clock was set, forwards or back.</summary>
    public event Action? Moved;

    public DateTime UtcNow
    {
        get
        {
            var (now, least) = ((time.GetUtcNow() + offset).UtcDateTime, earliest + time.GetElapsedTime(began));
            return now > least ? now : least;
        }
    }

    /// <summary>The last day that has begun; null in a new world.</summary>
    public uint? LastDay => (uint?)Kept(DaySetting);

    /// <summary>The last day that has begun for certain, whatever the clock shows now. Days before it are over.</summary>
    public uint SureDay => (uint?)Kept(SureSetting) ?? LastDay ?? Day;

    /// <summary>Whole days since 1970-01-01 UTC. Everything daily counts by it.</summary>
    public uint Day => DayOf(UtcNow);

    /// <summary>Changes on Monday 00:00 UTC.</summary>
    public uint Week => WeekOf(UtcNow);

    public static uint DayOf(DateTime utc) => (uint)(utc - DateTime.UnixEpoch).Days;

    public static uint WeekOf(DateTime utc) => (DayOf(utc) + 3) / 7;

    public static DateTime StartOfWeek(uint week) => DateTime.UnixEpoch.AddDays(week * 7 - 3.0);

    /// <summary>
    /// Notes that a day has begun. Days that it skips may be an absence or come from a wrong clock: for as many more, two weeks at most, the clock may
    /// return from there.
    /// </summary>
    public void Begin(uint day)
    {
        long last = LastDay ?? day, doubtEnded = Kept(DoubtSetting) ?? 0, doubtEnds = day + Math.Min(day - last, MostDaysOfDoubt);
        if (day < last || doubtEnds > doubtEnded)
        {
            Keep(DoubtSetting, doubtEnds);
            // A second leap in the midst of a doubt makes the first one no surer.
            Keep(SureSetting, day <= last + 1 ? day : day < doubtEnded ? SureDay : last);
        }
        Keep(DaySetting, day);
    }

    public void Set(DateTime utc) => MoveTo(utc - time.GetUtcNow().UtcDateTime);

    public void Advance(TimeSpan span) => MoveTo(offset + span);

    public void Reset() => MoveTo(TimeSpan.Zero);

    private void MoveTo(TimeSpan newOffset)
    {
        var moved = time.GetUtcNow().UtcDateTime + newOffset;
        if (moved < DateTime.UnixEpoch)
            throw new ArgumentOutOfRangeException(nameof(newOffset), "The clock starts in 1970.");
        Keep(OffsetSetting, newOffset.Ticks);
        Keep(SureSetting, DayOf(moved));
        (offset, earliest) = (newOffset, default);
        Moved?.Invoke();
    }

    private long? Kept(string name) =>
        data.First("SELECT value FROM setting WHERE name = $1", row => row.GetString(0), name) is { } value ? long.Parse(value, CultureInfo.InvariantCulture) : null;

    private void Keep(string name, long value) => data.Run(
        "INSERT INTO setting (name, value) VALUES ($1, $2) ON CONFLICT (name) DO UPDATE SET value = excluded.value",
        name,
        value.ToString(CultureInfo.InvariantCulture));
}
