namespace Server;

/// <summary>How often somebody may do something a day. Kept in memory: a server that starts anew forgives.</summary>
internal sealed class DailyLimit(ServerClock clock, int most)
{
    private readonly Dictionary<string, int> counts = [];
    private uint day;

    /// <summary>Counts once more, or answers false when it was too often.</summary>
    public bool Take(string who)
    {
        if (day != clock.Day)
        {
            day = clock.Day;
            counts.Clear();
        }
        int done = counts.GetValueOrDefault(who);
        if (done >= most)
            return false;
        counts[who] = done + 1;
        return true;
    }
}
