namespace Game;

/// <summary>The helpers that every system shares.</summary>
[NotBuilt]
public static partial class ST
{
    /// <summary>The developer's trace. It writes nothing, and nothing may depend on it.</summary>
    public static void CustomDebugLog(object? message) { }

    public static void CustomDebugLogError(object? message) { }

    /// <summary>So many percent of a number.</summary>
    public static float Percent(float number, float percentage) => percentage / 100 * number;

    /// <summary>A text in the player's language; the key itself when there is none.</summary>
    [NotBuilt]
    public static string GetLocalizedString(LocalizationTable table, string key, params object?[] args)
    {
        NotBuilt.Report();
        return key;
    }

    [NotBuilt]
    public static string FormatSeconds(int secondsToFormat, bool includeWeek = false, bool includeSeconds = true)
    {
        NotBuilt.Report();
        return secondsToFormat.ToString();
    }

    /// <summary>Runs an action once after a while. The tag can stop it.</summary>
    [NotBuilt]
    public static void CallAfterStringTag(Component owner, Action action, float duration, string tag, bool isTimeScaleDependent = true) =>
        NotBuilt.Report();

    /// <summary>Drops every pending call with the tag, whatever its owner.</summary>
    [NotBuilt]
    public static void StopCall(Component owner, string tag) => NotBuilt.Report();
}
