namespace Server;

/// <summary>Limits how often something can be done per day. The counts are kept in memory, so a restart of the server resets them.</summary>
internal sealed class DailyLimit(ServerClock clock, int max)
{
    private readonly Dictionary<string, int> counts = [];
    private uint day;

    /// <summary>Counts one more use. Returns false if the limit has been reached.</summary>
    /// <param name="key">Identifies who does what. Each key has its own count.</param>
    public bool Take(string key)
    {
        if (day != clock.Day)
        {
            day = clock.Day;
            counts.Clear();
        }
        int count = counts.GetValueOrDefault(key);
        if (count >= max)
            return false;
        counts[key] = count + 1;
        return true;
    }
}
