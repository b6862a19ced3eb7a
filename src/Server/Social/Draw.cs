namespace Server;

/// <summary>
/// Random number generator for the simulated population. Its numbers depend only on the world's seed and the given values, so they are the
/// same after every restart.
/// </summary>
internal struct Draw
{
    private ulong state;

    public Draw(long seed, params ReadOnlySpan<long> values)
    {
        state = (ulong)seed;
        foreach (long value in values)
            state = Next() ^ (ulong)value;
    }

    /// <summary>Returns a value from 0 up to, but not including, 1.</summary>
    public double Sample() => (Next() >> 11) * (1.0 / (1UL << 53));

    public double Between(double low, double high) => low + Sample() * (high - low);

    /// <summary>Returns a value from 0 to <paramref name="count"/> - 1.</summary>
    public int Next(int count) => (int)(Sample() * count);

    public T Pick<T>(IReadOnlyList<T> among) => among[Next(among.Count)];

    private ulong Next()
    {
        ulong mixed = state += 0x9E3779B97F4A7C15;
        mixed = (mixed ^ (mixed >> 30)) * 0xBF58476D1CE4E5B9;
        mixed = (mixed ^ (mixed >> 27)) * 0x94D049BB133111EB;
        return mixed ^ (mixed >> 31);
    }
}
