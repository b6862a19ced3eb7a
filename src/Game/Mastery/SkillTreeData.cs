using System.Numerics;

namespace Game;

/// <summary>The tree in use, and what each kind of node gives.</summary>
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

/// <summary>One tree. Saves hold the places of its nodes in the list: new ones go to its end.</summary>
public sealed class SkillTreeAsset
{
    public List<NodeData> nodes = [];
    public List<ConnectionData> connections = [];

    public sealed class NodeData
    {
        /// <summary>On the tree's canvas, growing downwards.</summary>
        public Vector2 position;
        public SkillTreeNodePresetType preset;

        /// <summary>Before the active preset is applied.</summary>
        public int currentLevel;
    }

    /// <summary>A full node opens the one it leads to.</summary>
    public sealed class ConnectionData
    {
        public int fromIndex, toIndex;
    }
}

public sealed class SkillTreeNodePreset
{
    public SkillTreeNodeTier nodeTier;
    public Stat statType;

    /// <summary>The value of one point.</summary>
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
