using System.Text.RegularExpressions;

namespace Game;

public static partial class ST
{
    /// <summary>A text in the player's language; the key itself when there is none.</summary>
    public static string GetLocalizedString(LocalizationTable table, string key, params object?[] args)
    {
        string collection = ToFriendlyString(table);
        try
        {
            return StringTables.Get(collection, key, args);
        }
        catch (FormatException e)
        {
            Log.Error($"[Localization Error] Format issue in key '{key}' of table '{collection}': {e.Message}");
            return key;
        }
    }

    /// <summary>A member's name in words.</summary>
    public static string ToFriendlyString(Enum value) => InnerCapital().Replace(value.ToString(), " $1");

    /// <summary>A duration in its two or three largest units.</summary>
    public static string FormatSeconds(int secondsToFormat, bool includeWeek = false, bool includeSeconds = true)
    {
        var time = TimeSpan.FromSeconds(secondsToFormat);
        if (secondsToFormat <= 0)
            return "0" + Unit("second");
        if (includeWeek && time.Days >= 7)
            return $"{time.Days / 7}{Unit("week")} {time.Days % 7}{Unit("day")} {time.Hours}{Unit("hour")}";
        if (time.Days > 0)
            return $"{time.Days}{Unit("day")} {time.Hours}{Unit("hour")} {time.Minutes}{Unit("minute")}";
        string seconds = includeSeconds ? $" {time.Seconds}{Unit("second")}" : "";
        if (time.Hours > 0)
            return $"{time.Hours}{Unit("hour")} {time.Minutes}{Unit("minute")}{seconds}";
        return time.Minutes > 0 ? $"{time.Minutes}{Unit("minute")}{seconds}" : $"{time.Seconds}{Unit("second")}";
    }

    private static string Unit(string name) => GetLocalizedString(LocalizationTable.Generic, "time_abbr_" + name);

    [GeneratedRegex(@"(\B[A-Z])")]
    private static partial Regex InnerCapital();
}
