namespace Game;

/// <summary>Values that are set from afar. Only keys with a default can be read; the default counts until something else was fetched.</summary>
public partial class ConfigManager : Component
{
    private static readonly OrderedDictionary<string, object> defaults = new()
    {
        // Levels added to the enemies of a world.
        ["w1_monster_level_modifier"] = 0,
        ["w2_monster_level_modifier"] = 0,
        ["w3_monster_level_modifier"] = 0,

        // The version line names a variant that is not "default".
        ["variant_id"] = "default",
        ["discord_invite"] = "https://discord.example/invite",

        // Shown once for every id above 0.
        ["announcement_id"] = 0,
        ["announcement_minLevel"] = 20,
        ["announcement_message"] = "",
        ["treasure_chest_gem_multiplier"] = 1f,
        ["mastery_xp_multiplier"] = 1f,
        ["char_xp_multiplier"] = 1f,
    };

    public static IReadOnlyDictionary<string, object> DefaultConfigData => defaults;

    public static bool DefaultConfigKeyExists(string key) => defaults.ContainsKey(key);

    protected override void Created() => RootManager.configManager = this;

    public int GetConfigInt(string key) => Read(key, 0, (values, fallback) => values.GetInt(key, fallback));

    public float GetConfigFloat(string key) => Read(key, 0f, (values, fallback) => values.GetFloat(key, fallback));

    public string? GetConfigString(string key) => Read<string?>(key, null, (values, fallback) => values.GetString(key, fallback!));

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
