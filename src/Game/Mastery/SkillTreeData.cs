using System.Numerics;

namespace Game;

/// <summary>Data for the skill tree: the active tree, and the properties of each kind of node.</summary>
[DataFolder("skilltree")]
public sealed class SkillTreeNodePresets : DataAsset
{
    public SkillTreeAsset activeSkillTreeAsset = new();
    public OrderedDictionary<SkillTreeNodePresetType, SkillTreeNodePreset> presets = [];

    public SkillTreeNodePreset? GetPreset(SkillTreeNodePresetType type)
    {
        if (presets.TryGetValue(type, out var preset))
            return preset;
        Log.Warning($"[Zavik] SkillTreeNodePreset bulunamadı: {type}");
        return null;
    }

    public static Color GetSkillNodeColor(SkillTreeNodeType nodeType) => Color.Parse(nodeType switch
    {
        SkillTreeNodeType.White => "#e6e6e6",
        SkillTreeNodeType.Red => "#cc3333",
        SkillTreeNodeType.Yellow => "#ffcc33",
        SkillTreeNodeType.Green => "#33cc66",
        _ => "#808080",
    });
}

/// <summary>A skill tree. Saves identify its nodes by index, so new nodes must be added at the end.</summary>
public sealed class SkillTreeAsset
{
    public List<NodeData> nodes = [];
    public List<ConnectionData> connections = [];

    public sealed class NodeData
    {
        /// <summary>Upper left corner of the node. The Y axis points down.</summary>
        public Vector2 position;
        public SkillTreeNodePresetType preset;

        /// <summary>Not used by the game, which takes the levels from the active preset.</summary>
        public int currentLevel;
    }

    /// <summary>Connects two nodes by index. Maxing out the first node unlocks the second.</summary>
    public sealed class ConnectionData
    {
        public int fromIndex, toIndex;
    }
}

public sealed class SkillTreeNodePreset
{
    public SkillTreeNodeTier nodeTier;
    public Stat statType;

    /// <summary>Stat bonus per point.</summary>
    public float baseValue;
    public Sprite? icon;

    public SkillTreeNodeType nodeType => TypeOf(statType);

    public int maxPoints => nodeTier is >= SkillTreeNodeTier.Minor and <= SkillTreeNodeTier.Major
        ? 5 - (int)nodeTier
        : throw new ArgumentOutOfRangeException(nameof(nodeTier), nodeTier, null);

    public float GetValue(int level) => baseValue * Math.Clamp(level, 1, maxPoints);

    public static SkillTreeNodeType TypeOf(Stat stat) =>
        StatCategories.IsAttackStat(stat) ? SkillTreeNodeType.Red
        : StatCategories.IsDefensiveStat(stat) ? SkillTreeNodeType.Green
        : StatCategories.IsUtilityStat(stat) ? SkillTreeNodeType.Yellow
        : SkillTreeNodeType.White;
}
