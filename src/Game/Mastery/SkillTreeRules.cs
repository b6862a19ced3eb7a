namespace Game;

/// <summary>Points on the nodes of each colour. White ones have no counter.</summary>
public record struct SkillTreeColorCounts(int red, int yellow, int green)
{
    private const int BaseCost = PlayerSkillTreeData.baseCost, StepCost = PlayerSkillTreeData.stepCost, CostCap = PlayerSkillTreeData.costCap;

    /// <summary>Points of one colour from which on every further one costs the same.</summary>
    private const long Flat = CostCap / StepCost;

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

    /// <summary>The price in soul gems of the next point of a colour.</summary>
    public readonly int NextCost(SkillTreeNodeType type) => (int)Math.Min((long)StepCost * Of(type) + BaseCost, CostCap);

    public readonly long TotalCost => TotalCostOf(red) + TotalCostOf(yellow) + TotalCostOf(green);

    /// <summary>The price of all points of one colour up to this number.</summary>
    public static long TotalCostOf(int points) => points switch
    {
        < 1 => 0,
        <= (int)Flat => StepCost / 2 * (long)points * (points + 1),
        _ => (long)CostCap * points - StepCost / 2 * Flat * (Flat - 1),
    };
}

/// <summary>The active tree with its rules: who opens whom, how many points a node holds and what they cost.</summary>
public sealed class SkillTreeRules
{
    public readonly int[] Most;
    public readonly SkillTreeNodeType[] Colors;
    public readonly List<int>[] Parents, Children;

    /// <exception cref="InvalidOperationException">A node's kind is not described: nobody's points may be judged by such a tree.</exception>
    public SkillTreeRules(SkillTreeNodePresets presets)
    {
        var nodes = presets.activeSkillTreeAsset.nodes;
        var kinds = nodes.ConvertAll(n => presets.GetPreset(n.preset) ?? throw new InvalidOperationException($"The node kind {n.preset} is missing."));
        Most = [.. kinds.Select(k => k.maxPoints)];
        Colors = [.. kinds.Select(k => k.nodeType)];
        Parents = [.. nodes.Select(_ => new List<int>())];
        Children = [.. nodes.Select(_ => new List<int>())];
        foreach (var edge in presets.activeSkillTreeAsset.connections)
            if (Holds(edge.fromIndex) && Holds(edge.toIndex))
            {
                Parents[edge.toIndex].Add(edge.fromIndex);
                Children[edge.fromIndex].Add(edge.toIndex);
            }
    }

    public int Count => Most.Length;

    public bool Holds(int node) => node >= 0 && node < Count;

    public int[] LevelsOf(PlayerSkillTreePreset preset)
    {
        int[] levels = new int[Count];
        foreach (var (node, points) in preset.levelsByIndex)
            if (Holds(node))
                levels[node] = Math.Clamp(points, 0, Most[node]);
        return levels;
    }

    public SkillTreeColorCounts CountColors(int[] levels)
    {
        var counts = new SkillTreeColorCounts();
        for (int i = 0; i < levels.Length; i++)
            counts.Add(Colors[i], levels[i]);
        return counts;
    }

    public bool IsFull(int node, int[] levels) => Most[node] > 0 && levels[node] >= Most[node];

    /// <summary>A way leads to it, along a full node.</summary>
    public bool IsOpen(int node, int[] levels)
    {
        var parents = Parents[node];
        foreach (int parent in parents)
            if (IsFull(parent, levels))
                return true;
        return parents.Count == 0;
    }

    public bool CanTakePoint(int node, int[] levels) => levels[node] < Most[node] && IsOpen(node, levels);

    /// <summary>Keeps what holds points, in the order of the nodes.</summary>
    public static void Store(int[] levels, PlayerSkillTreePreset preset)
    {
        preset.levelsByIndex.Clear();
        for (int i = 0; i < levels.Length; i++)
            if (levels[i] > 0)
                preset.levelsByIndex[i] = levels[i];
    }
}
