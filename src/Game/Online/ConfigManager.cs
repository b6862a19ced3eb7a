namespace Game;

/// <summary>Settings that can be changed remotely. Each key needs a default value, which applies unless another value has been downloaded.</summary>
public class ConfigManager : Component
{
    private static readonly OrderedDictionary<string, object> defaults = new()
    {
        // Added to the levels of all enemies in a world.
        ["w1_monster_level_modifier"] = 0,
        ["w2_monster_level_modifier"] = 0,
        ["w3_monster_level_modifier"] = 0,

        // Shown after the version number, unless it is "default".
        ["variant_id"] = "default",
        ["discord_invite"] = "https://discord.example/invite",

        // The announcement is shown once for each id greater than 0.
        ["announcement_id"] = 0,
        ["announcement_minLevel"] = 20,
        ["announcement_message"] = "",
        ["treasure_chest_gem_multiplier"] = 1f,
        ["mastery_xp_multiplier"] = 1f,
        ["char_xp_multiplier"] = 1f,
    };

    /// <summary>Not used by the game.</summary>
    public static IReadOnlyDictionary<string, object> DefaultConfigData => defaults;

    /// <summary>Not used by the game.</summary>
    public static bool DefaultConfigKeyExists(string key) => defaults.ContainsKey(key);

    protected override void Created() => RootManager.configManager = this;

    public int GetConfigInt(string key) => Read(key, 0, (values, fallback) => values.GetInt(key, fallback));

    public float GetConfigFloat(string key) => Read(key, 0f, (values, fallback) => values.GetFloat(key, fallback));

    public string? GetConfigString(string key) => Read<string?>(key, neutral: null, (values, fallback) => values.GetString(key, fallback!));

    private static T Read<T>(string key, T neutral, Func<IRemoteConfiguration, T, T> ask)
    {
        if (!defaults.TryGetValue(key, out object? fallback))
        {
            Log.Warning("Config key '" + key + "' not found.");
            return neutral;
        }
        return OutsideServices.AreSet ? ask(OutsideServices.Current.Configuration, (T)fallback) : (T)fallback;
    }
}
