namespace Game;

/// <summary>The moments at which the calendar begins anew, always after the given one.</summary>
internal static class Resets
{
    public static DateTime Daily(DateTime now) => now.Date.AddDays(1);

    /// <summary>Monday, 0:00.</summary>
    public static DateTime Weekly(DateTime now) => now.Date.AddDays(7 - ((int)now.DayOfWeek + 6) % 7);

    public static DateTime Monthly(DateTime now) => now.Date.AddDays(1 - now.Day).AddMonths(1);
}
