using System.Globalization;
using System.Text.RegularExpressions;

namespace Game;

public static partial class ST
{
    private static readonly string[] tableNames = [.. Enum.GetValues<LocalizationTable>().Select(t => t.ToFriendlyString())];

    [GeneratedRegex(@"</?color\b[^>]*>", RegexOptions.IgnoreCase)]
    private static partial Regex ColorTagRegex { get; }

    [GeneratedRegex(@"(\B[A-Z])")]
    private static partial Regex InnerCapital { get; }

    /// <summary>Returns the text for a key in the player's language, or the key itself if this fails.</summary>
    public static string GetLocalizedString(LocalizationTable table, string key, params ReadOnlySpan<object?> args)
    {
        string name = tableNames[(int)table];
        try
        {
            return StringTables.Get(name, key, args);
        }
        catch (FormatException e)
        {
            Log.Error($"[Localization Error] Format issue in key '{key}' of table '{name}': {e.Message}");
        }
        catch (Exception e)
        {
            Log.Exception(e, $"[Localization Error] Unexpected error in key '{key}' of table '{name}'");
        }
        return key;
    }

    /// <summary>Returns a text from the general table, which contains most of the game's texts.</summary>
    public static string Text(string key, params ReadOnlySpan<object?> args) => GetLocalizedString(LocalizationTable.Generic, key, args);

    /// <summary>Returns the name of an enum member with a space before each capital letter except the first.</summary>
    public static string ToFriendlyString(this Enum value) => InnerCapital.Replace(value.ToString(), " $1");

    /// <summary>Returns how many seconds players need to notice and read a text. They read about four words per second.</summary>
    public static float ReadingSeconds(string text) => 0.5f + 0.25f * text.Split(' ').Length;

    public static string StripColorTags(string s) => string.IsNullOrEmpty(s) ? s : ColorTagRegex.Replace(s, "");

    public static string FormatNumber(float number, bool ignoreDecimalsBelow1k = false) =>
        float.IsFinite(number) ? ProcessFormat(number, ignoreDecimalsBelow1k) : "0";

    public static string FormatNumber(int number) => ProcessFormat(number, ignoreDecimalsBelow1k: true);

    public static string FormatNumber(long number) => ProcessFormat(number, ignoreDecimalsBelow1k: true);

    /// <summary>Returns the icon for hero power, followed by the number with thousands separators.</summary>
    public static string HeroPowerText(long power) => $"<sprite name=heroPower> {power:N0}";

    /// <summary>Formats 1234567 as 1.234.567 in every culture.</summary>
    public static string FormatNumberWithPeriods(int number) => number.ToString("N0", periods);

    private static readonly NumberFormatInfo periods = new() { NumberGroupSeparator = "." };

    private static string ProcessFormat(float number, bool ignoreDecimalsBelow1k)
    {
        if (number < 1000f)
            return ignoreDecimalsBelow1k ? MathF.Floor(number).ToString("0") : number.ToString("0.##;-0.##;0");
        if (number < 10000f)
            return MathF.Floor(number).ToString("0");
        var (divisor, suffix) = number switch
        {
            >= 1e15f => (1e15, "q"),
            >= 1e12f => (1e12, "t"),
            >= 1e9f => (1e9, "b"),
            >= 1e6f => (1e6, "m"),
            _ => (1e3, "k"),
        };
        // Stored as a float, 16.3 trillion can become slightly less. Without this correction, it would be shown as 16.29t.
        const double roundingError = 6e-8;
        double hundredths = Math.Floor(number * 100.0 / divisor * (1 + roundingError));
        return (hundredths >= 10000 ? Math.Floor(hundredths / 100) : hundredths / 100).ToString("0.##") + suffix;
    }

    /// <summary>Not used by the game: formats a talent's value: without decimals if it is whole or greater than 100, otherwise with one.</summary>
    public static string FormatSmartTalent(float value) =>
        value % 1 == 0 ? value.ToString("0")
        : MathF.Abs(value) > 100 ? MathF.Floor(value).ToString("0")
        : value.ToString("0.0");

    public static float Percent(float number, float percentage) => percentage / 100f * number;

    public static float Percent(int number, float percentage) => percentage / 100f * number;

    /// <summary>Returns a price that doubles with each purchase. It can't exceed the largest possible number.</summary>
    public static long Doubled(long price, int times) => times < System.Numerics.BitOperations.LeadingZeroCount((ulong)price) ? price << times : long.MaxValue;

    public static long Percent(long number, float percentage) => (long)((decimal)percentage / 100m * number);

    // The following methods format durations. Incomplete units are dropped, not rounded.

    private static string Unit(string name) => Text("time_abbr_" + name);

    public static string FormatSeconds(int secondsToFormat, bool includeWeek = false, bool includeSeconds = true)
    {
        if (secondsToFormat <= 0)
            return "0" + Unit("second");
        var t = TimeSpan.FromSeconds(secondsToFormat);
        if (includeWeek && t.Days >= 7)
            return $"{t.Days / 7}{Unit("week")} {t.Days % 7}{Unit("day")} {t.Hours}{Unit("hour")}";
        if (t.Days >= 1)
            return $"{t.Days}{Unit("day")} {t.Hours}{Unit("hour")} {t.Minutes}{Unit("minute")}";
        string seconds = includeSeconds ? $" {t.Seconds}{Unit("second")}" : "";
        if (t.Hours >= 1)
            return $"{t.Hours}{Unit("hour")} {t.Minutes}{Unit("minute")}{seconds}";
        return t.Minutes >= 1 ? $"{t.Minutes}{Unit("minute")}{seconds}" : $"{t.Seconds}{Unit("second")}";
    }

    /// <summary>Returns the time that has passed since a server time, as text.</summary>
    public static string GetRelativeTime(DateTime date) => FormatSeconds((int)(ZavikTimeManager.ServerTime - date).TotalSeconds);

    /// <summary>Formats a duration with up to three units. Units whose value is 0 are left out.</summary>
    public static string FormatSecondsNoZero(int secondsToFormat)
    {
        if (secondsToFormat <= 0)
            return "0" + Unit("second");
        var t = TimeSpan.FromSeconds(secondsToFormat);
        (int Count, string Unit)[] parts = t.Days >= 7 ? [(t.Days / 7, "week"), (t.Days % 7, "day"), (t.Hours, "hour")]
            : t.Days >= 1 ? [(t.Days, "day"), (t.Hours, "hour"), (t.Minutes, "minute")]
            : [(t.Hours, "hour"), (t.Minutes, "minute"), (t.Seconds, "second")];
        return string.Join(' ', parts.Where(p => p.Count != 0).Select(p => p.Count + Unit(p.Unit)));
    }

    public static string FormatToMinutes(int seconds, bool abbreviated = false) =>
        !abbreviated ? Text("time_label_minutes", seconds / 60)
        : seconds < 60 ? seconds + Unit("second")
        : seconds / 60 + Unit("minute");

    public static string FormatSecondsToHours(int seconds) => seconds switch
    {
        < 60 => Text("time_label_seconds", seconds),
        < 3600 => Text("time_label_minutes", seconds / 60),
        _ => Text("time_label_hours", seconds / 3600),
    };

    /// <summary>Not used by the game: returns 1 if version A is higher, -1 if version B is higher, and 0 if they are equal. Missing parts count as 0.</summary>
    public static int CompareVersions(string versionA, string versionB)
    {
        var a = versionA.Split('.');
        var b = versionB.Split('.');
        for (int i = 0; i < Math.Max(a.Length, b.Length); i++)
        {
            int difference = Part(a, i).CompareTo(Part(b, i));
            if (difference != 0)
                return difference;
        }
        return 0;

        static int Part(string[] parts, int i) => i < parts.Length ? int.Parse(parts[i], CultureInfo.InvariantCulture) : 0;
    }
}
