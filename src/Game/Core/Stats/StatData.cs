namespace Game;

/// <summary>Data for all stats.</summary>
[DataFolder("stats")]
public sealed class StatData : DataAsset
{
    /// <summary>Must contain every stat, because each value is compared with its maximum.</summary>
    public Dictionary<Stat, StatConfig> StatConfigs = [];
}

public struct StatConfig
{
    /// <summary>Not used by the game.</summary>
    public string descriptionTemplate;

    public float maxValue;
}
