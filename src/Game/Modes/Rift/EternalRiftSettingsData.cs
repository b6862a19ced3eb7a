namespace Game;

/// <summary>Data for the Eternal Rift: environments, level layouts and upgrades.</summary>
[DataFolder("rift")]
public sealed class EternalRiftSettingsData : DataAsset
{
    /// <summary>Eight environments that the levels use in turn, and two for vaults.</summary>
    public OrderedDictionary<EternalRiftLevelEnvironment, EternalRiftController.EnvironmentSetting> EnvironmentPresets = [];

    public Dictionary<EternalRiftLevelType, List<EternalRiftLevelData>> LevelLayoutPresets = [];
    public OrderedDictionary<EternalRiftTemporaryUpgrade, ERTemporaryAbilityData> temporaryAbilityDatas = [];

    /// <summary>Evolved abilities. The key is the ability and the stat upgrade that must both reach their maximum level.</summary>
    public OrderedDictionary<EternalRiftAbilityStatPair, EternalRiftTemporaryUpgrade> evolvedAbilityPairs = [];

    // Backgrounds for the titles of upgrades.
    public Sprite? abilityUpgradeTitleBg;
    public Sprite? statUpgradeTitleBg;
    public Sprite? evolvedUpgradeTitleBg;

    public TemplateReference temporaryUpgradePanelPrefab;

    /// <summary>Templates that are loaded when the hero enters the rift.</summary>
    public List<TemplateReference> addressableEternalRiftPrefabs = [];

    /// <summary>Returns the ability and the stat upgrade that an evolved ability comes from, or null for all other upgrades.</summary>
    public EternalRiftAbilityStatPair? GetAbilityStatPair(EternalRiftTemporaryUpgrade upgrade)
    {
        foreach (var (pair, evolved) in evolvedAbilityPairs)
            if (evolved == upgrade)
                return pair;
        return null;
    }
}

/// <summary>An ability and the stat upgrade that it evolves with. Written as "Doomball + AmplifySpeed", for example, in content files.</summary>
public readonly record struct EternalRiftAbilityStatPair(EternalRiftTemporaryUpgrade ability, EternalRiftTemporaryUpgrade stat)
{
    public static explicit operator EternalRiftAbilityStatPair(string text) => text.Split('+', StringSplitOptions.TrimEntries) is [var ability, var stat]
        ? new(Enum.Parse<EternalRiftTemporaryUpgrade>(ability), Enum.Parse<EternalRiftTemporaryUpgrade>(stat))
        : throw new FormatException($"\"{text}\" isn't valid. Expected an ability and a stat upgrade, such as \"Doomball + AmplifySpeed\".");
}

/// <summary>A level layout. Its floors are in playing order, with the boss on the last one.</summary>
[DataFolder("riftlevels")]
public sealed class EternalRiftLevelData : DataAsset
{
    public List<FloorsGroup> floors = [];

    public sealed class FloorsGroup
    {
        public List<WavesGroup> waves = [];
    }

    /// <summary>Waves that appear together when the previous group has been defeated.</summary>
    public sealed class WavesGroup
    {
        public List<EternalRiftController.WaveLayout> subWaves = [];
    }

    /// <summary>
    /// Returns a copy for one run. Floors and waves are removed from it as the hero progresses. The numbers of enemies are already adjusted to the difficulty,
    /// and <see cref="EternalRiftController.WaveLayout.GetAmount"/> intentionally adjusts them once more.
    /// </summary>
    public EternalRiftController.LevelLayout DeepCopy() =>
        new([.. floors.Select(static floor => new EternalRiftController.LevelFloor(
            [.. floor.waves.Select(static group => group.subWaves.ConvertAll(static wave => wave with { amount = wave.GetAmount() }))]))]);
}
