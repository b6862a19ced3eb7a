namespace Game;

/// <summary>All that is authored for the rift: looks, layouts, upgrades.</summary>
[DataFolder("rift")]
public sealed class EternalRiftSettingsData : DataAsset
{
    /// <summary>Eight that go round, and the two vaults.</summary>
    public OrderedDictionary<EternalRiftLevelEnvironment, EternalRiftController.EnvironmentSetting> EnvironmentPresets = [];

    public Dictionary<EternalRiftLevelType, List<EternalRiftLevelData>> LevelLayoutPresets = [];
    public OrderedDictionary<EternalRiftTemporaryUpgrade, ERTemporaryAbilityData> temporaryAbilityDatas = [];

    /// <summary>An ability and a stat that are both at their best become this.</summary>
    public OrderedDictionary<EternalRiftAbilityStatPair, EternalRiftTemporaryUpgrade> evolvedAbilityPairs = [];

    // Behind the title of a choice.
    public Sprite? abilityUpgradeTitleBg;
    public Sprite? statUpgradeTitleBg;
    public Sprite? evolvedUpgradeTitleBg;

    public TemplateReference temporaryUpgradePanelPrefab;

    /// <summary>Loaded on the way into the rift.</summary>
    public List<TemplateReference> addressableEternalRiftPrefabs = [];

    /// <summary>What an evolved ability has grown out of.</summary>
    public EternalRiftAbilityStatPair? GetAbilityStatPair(EternalRiftTemporaryUpgrade upgrade)
    {
        foreach (var (pair, evolved) in evolvedAbilityPairs)
            if (evolved == upgrade)
                return pair;
        return null;
    }
}

/// <summary>Content writes it as "Doomball + AmplifySpeed".</summary>
public readonly record struct EternalRiftAbilityStatPair(EternalRiftTemporaryUpgrade ability, EternalRiftTemporaryUpgrade stat)
{
    public static explicit operator EternalRiftAbilityStatPair(string text) => text.Split('+', StringSplitOptions.TrimEntries) is [var ability, var stat]
        ? new(Enum.Parse<EternalRiftTemporaryUpgrade>(ability), Enum.Parse<EternalRiftTemporaryUpgrade>(stat))
        : throw new FormatException($"\"{text}\" is no ability and stat.");
}

/// <summary>A layout: floors in the order of play, the boss on the last.</summary>
[DataFolder("riftlevels")]
public sealed class EternalRiftLevelData : DataAsset
{
    public List<FloorsGroup> floors = [];

    public sealed class FloorsGroup
    {
        public List<WavesGroup> waves = [];
    }

    /// <summary>Comes when the group before it is dead.</summary>
    public sealed class WavesGroup
    {
        public List<EternalRiftController.WaveLayout> subWaves = [];
    }

    /// <summary>For one run, which uses it up.</summary>
    public EternalRiftController.LevelLayout DeepCopy() =>
        new([.. floors.Select(static floor => new EternalRiftController.LevelFloor(
            [.. floor.waves.Select(static group => group.subWaves.ConvertAll(static wave => wave with { amount = wave.GetAmount() }))]))]);
}
