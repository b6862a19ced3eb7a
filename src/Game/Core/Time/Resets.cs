namespace Game;

/// <summary>Calculates the next daily, weekly and monthly reset. The result is always later than the given time.</summary>
internal static class Resets
{
    public static DateTime Daily(DateTime now) => now.Date.AddDays(1);

    /// <summary>Returns the start of the next Monday.</summary>
    public static DateTime Weekly(DateTime now) => now.Date.AddDays(7 - ((int)now.DayOfWeek + 6) % 7);

    public static DateTime Monthly(DateTime now) => now.Date.AddDays(1 - now.Day).AddMonths(1);
}
