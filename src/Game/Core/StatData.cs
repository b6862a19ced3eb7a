namespace Game;

/// <summary>What content says of every stat.</summary>
[DataFolder("stats")]
public sealed class StatData : DataAsset
{
    /// <summary>Every stat has an entry: its cap is read with every value.</summary>
    public Dictionary<Stat, StatConfig> StatConfigs = [];
}

public struct StatConfig
{
    public string descriptionTemplate;

    /// <summary>The cap.</summary>
    public float maxValue;
}
