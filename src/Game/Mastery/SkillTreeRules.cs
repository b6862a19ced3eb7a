namespace Game;

/// <summary>Number of points spent on nodes of each color. Points on white nodes aren't counted.</summary>
public record struct SkillTreeColorCounts(int red, int yellow, int green)
{
    private const int BaseCost = PlayerSkillTreeData.baseCost, StepCost = PlayerSkillTreeData.stepCost, CostCap = PlayerSkillTreeData.costCap;

    /// <summary>Number of points of one color after which the price no longer rises.</summary>
    private const long PointsAtMaxPrice = CostCap / StepCost;

    public readonly int Of(SkillTreeNodeType type) => type switch
    {
        SkillTreeNodeType.Red => red,
        SkillTreeNodeType.Yellow => yellow,
        SkillTreeNodeType.Green => green,
        _ => 0,
    };

    public void Add(SkillTreeNodeType type, int points = 1)
    {
        switch (type)
        {
            case SkillTreeNodeType.Red:
                red += points;
                break;
            case SkillTreeNodeType.Yellow:
                yellow += points;
                break;
            case SkillTreeNodeType.Green:
                green += points;
                break;
        }
    }

    /// <summary>Returns the price of the next point of a color, in soul gems.</summary>
    public readonly int NextCost(SkillTreeNodeType type) => (int)Math.Min((long)StepCost * Of(type) + BaseCost, CostCap);

    public readonly long TotalCost => TotalCostOf(red) + TotalCostOf(yellow) + TotalCostOf(green);

    /// <summary>Returns the total price of this many points of one color.</summary>
    public static long TotalCostOf(int points) => points switch
    {
        < 1 => 0,
        <= (int)PointsAtMaxPrice => StepCost / 2 * (long)points * (points + 1),
        _ => (long)CostCap * points - StepCost / 2 * PointsAtMaxPrice * (PointsAtMaxPrice - 1),
    };
}

/// <summary>The rules of the active skill tree: which nodes unlock which, and how many points each can take. Nodes are identified by their index.</summary>
public sealed class SkillTreeRules
{
    public readonly int[] MaxPoints;
    public readonly SkillTreeNodeType[] Colors;
    public readonly List<int>[] Parents, Children;

    /// <exception cref="InvalidOperationException">The data of a node kind is missing. Valid points would then be removed from presets.</exception>
    public SkillTreeRules(SkillTreeNodePresets presets)
    {
        var nodes = presets.activeSkillTreeAsset.nodes;
        var kinds = nodes.ConvertAll(n => presets.GetPreset(n.preset)
            ?? throw new InvalidOperationException($"There is no data for the node kind {n.preset}."));
        MaxPoints = [.. kinds.Select(k => k.maxPoints)];
        Colors = [.. kinds.Select(k => k.nodeType)];
        Parents = [.. nodes.Select(_ => new List<int>())];
        Children = [.. nodes.Select(_ => new List<int>())];
        foreach (var edge in presets.activeSkillTreeAsset.connections)
            if (Contains(edge.fromIndex) && Contains(edge.toIndex))
            {
                Parents[edge.toIndex].Add(edge.fromIndex);
                Children[edge.fromIndex].Add(edge.toIndex);
            }
    }

    public int Count => MaxPoints.Length;

    public bool Contains(int node) => node >= 0 && node < Count;

    public int[] LevelsOf(PlayerSkillTreePreset preset)
    {
        int[] levels = new int[Count];
        foreach (var (node, points) in preset.levelsByIndex)
            if (Contains(node))
                levels[node] = Math.Clamp(points, 0, MaxPoints[node]);
        return levels;
    }

    public SkillTreeColorCounts CountColors(int[] levels)
    {
        var counts = new SkillTreeColorCounts();
        for (int i = 0; i < levels.Length; i++)
            counts.Add(Colors[i], levels[i]);
        return counts;
    }

    public bool IsFull(int node, int[] levels) => MaxPoints[node] > 0 && levels[node] >= MaxPoints[node];

    /// <summary>Returns whether the node is unlocked: it has no parents, or at least one of them is maxed out.</summary>
    public bool IsOpen(int node, int[] levels)
    {
        var parents = Parents[node];
        foreach (int parent in parents)
            if (IsFull(parent, levels))
                return true;
        return parents.Count == 0;
    }

    public bool CanTakePoint(int node, int[] levels) => levels[node] < MaxPoints[node] && IsOpen(node, levels);

    /// <summary>Stores the levels in a preset, without nodes that have no points.</summary>
    public static void Store(int[] levels, PlayerSkillTreePreset preset)
    {
        preset.levelsByIndex.Clear();
        for (int i = 0; i < levels.Length; i++)
            if (levels[i] > 0)
                preset.levelsByIndex[i] = levels[i];
    }
}
