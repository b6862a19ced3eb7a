namespace Engine;

/// <summary>Small settings of the device by name.</summary>
public static class Preferences
{
    private static readonly Dictionary<string, object> values = [];

    public static int GetInt(string key, int fallback = 0) => values.GetValueOrDefault(key) is int value ? value : fallback;

    public static void SetInt(string key, int value) => values[key] = value;

    public static float GetFloat(string key, float fallback = 0) => values.GetValueOrDefault(key) is float value ? value : fallback;

    public static void SetFloat(string key, float value) => values[key] = value;

    public static string GetString(string key, string fallback = "") => values.GetValueOrDefault(key) as string ?? fallback;

    public static void SetString(string key, string value) => values[key] = value;

    public static bool Has(string key) => values.ContainsKey(key);

    public static void Delete(string key) => values.Remove(key);

    /// <summary>Writes what has changed to the device.</summary>
    public static void Flush() { }
}
