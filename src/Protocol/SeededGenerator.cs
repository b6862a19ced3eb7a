using System.Globalization;

namespace Protocol;

/// <summary>
/// Random number generator for everything that must be the same for all players, such as the affixes of the day. Its sequences must never
/// change: otherwise players with different versions of the game would see different worlds.
/// </summary>
public sealed class SeededGenerator
{
    private const int Largest = int.MaxValue;
    private const int FirstSeed = 161_803_398;
    private const int Length = 55;

    private readonly int[] table = new int[Length + 1];
    private int first;
    private int second = 21;

    public SeededGenerator(int seed)
    {
        int current = FirstSeed - (seed == int.MinValue ? Largest : Math.Abs(seed));
        int next = 1;
        table[Length] = current;
        for (int i = 1; i < Length; i++)
        {
            int index = 21 * i % Length;
            table[index] = next;
            next = Wrap(current - next);
            current = table[index];
        }
        for (int round = 0; round < 4; round++)
            for (int i = 1; i <= Length; i++)
                table[i] = Wrap(table[i] - table[1 + (i + 30) % Length]);
    }

    /// <summary>Returns a raw value from 0 to 2,147,483,646.</summary>
    public int Next()
    {
        first = first == Length ? 1 : first + 1;
        second = second == Length ? 1 : second + 1;
        int value = table[first] - table[second];
        return table[first] = Wrap(value == Largest ? value - 1 : value);
    }

    /// <summary>Returns a value from 0 up to, but not including, 1.</summary>
    public double Sample() => Next() * (1.0 / Largest);

    /// <summary>Returns a value from 0 to <paramref name="count"/> - 1.</summary>
    public int Next(int count) => (int)(Sample() * count);

    /// <summary>Returns a hash of a text that is the same on every device.</summary>
    public static int Hash(string text)
    {
        int even = 5381, odd = 5381;
        for (int i = 0; i < text.Length; i++)
            if (i % 2 == 0)
                even = (even * 33) ^ text[i];
            else
                odd = (odd * 33) ^ text[i];
        return even + odd * 1_566_083_941;
    }

    /// <summary>Returns a date as eight digits, whatever the device's calendar. Used for seeds.</summary>
    public static string DayText(DateTime time) => time.ToString("yyyyMMdd", CultureInfo.InvariantCulture);

    /// <summary>
    /// Returns a hash of a date. Doesn't use <see cref="DateTime.GetHashCode"/>, because all versions of the game must get the same result.
    /// </summary>
    public static int DayHash(DateTime time)
    {
        long ticks = time.Date.Ticks;
        return (int)ticks ^ (int)(ticks >> 32);
    }

    private static int Wrap(int value) => value < 0 ? value + Largest : value;
}
