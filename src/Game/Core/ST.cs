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
}
