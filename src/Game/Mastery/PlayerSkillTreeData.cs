namespace Game;

/// <summary>
/// The player's skill tree, as stored in the save: all soul gems ever earned, and the presets that spend them.
/// Each preset can spend the full amount, because points in the tree don't cost the player any currency.
/// </summary>
public partial class PlayerSkillTreeData
{
    public const int MaxPresetCount = 4;

    // Prices in soul gems: the first point of a color, the increase for each additional point, and the maximum per point.
    public const int baseCost = 100, stepCost = 100, costCap = 25000;

    /// <summary>Hero power per point, before the multipliers.</summary>
    public const float HERO_BASE_POINT = 15;

    /// <summary>Raised when another preset has become active.</summary>
    public Event OnPresetChanged = new();

    /// <summary>Raised when the points of the active preset have changed.</summary>
    public Event OnPresetUpdated = new();

    public Event OnSoulGemsChanged = new();

    public long playerEarnedSoulGems;

    /// <summary>Id of the active preset, or -1 if there is none.</summary>
    public int activePresetId = -1;

    public OrderedDictionary<int, PlayerSkillTreePreset> presets = [];

    private static SkillTreeNodePresets? Tree => ContentDatabase.SkillTreeImmutableData;

    public void OnPresetChangedTrigger() => OnPresetChanged.Raise();

    public void OnPresetUpdatedTrigger() => OnPresetUpdated.Raise();

    public bool PresetIdExists(int id) => presets.ContainsKey(id);

    /// <summary>Adds soul gems that the player has received. They count for the tree even after the player has spent them elsewhere.</summary>
    public void AddSoulGems(long amount)
    {
        if (amount < 1)
            return;
        playerEarnedSoulGems = amount > long.MaxValue - playerEarnedSoulGems ? long.MaxValue : playerEarnedSoulGems + amount;
        OnSoulGemsChanged.Raise();
    }

    public void SetSoulGems(long amount)
    {
        if (amount < 0)
        {
            Log.Error($"SetSoulGems: Cannot set negative amount: {amount}");
            return;
        }
        playerEarnedSoulGems = amount;
        OnSoulGemsChanged.Raise();
    }

    /// <summary>Returns the active preset. If there is none, activates the preset with the lowest id, and creates one first if necessary.</summary>
    public PlayerSkillTreePreset GetActivePreset()
    {
        if (presets.TryGetValue(activePresetId, out var active))
            return active;
        Log.Warning($"SkillTree: No active preset with ID {activePresetId}. Returning default preset.");
        if (presets.Count == 0)
            presets[0] = new() { name = ST.Text("new_preset") };
        activePresetId = presets.Keys.Min();
        ST.SaveManager.ForcedRemoteAndLocalSave();
        return presets[activePresetId];
    }

    /// <summary>Returns whether the player can add a point to the active preset.</summary>
    public bool AnyUpgradePossible()
    {
        if (Tree is not { } tree)
            return false;
        var rules = new SkillTreeRules(tree);
        int[] levels = rules.LevelsOf(GetActivePreset());
        var counts = rules.CountColors(levels);
        long remaining = playerEarnedSoulGems - counts.TotalCost;
        return remaining > 0 && Enumerable.Range(0, rules.Count).Any(i => rules.CanTakePoint(i, levels) && counts.NextCost(rules.Colors[i]) <= remaining);
    }

    /// <summary>Removes all points that the rules of the tree don't allow. Returns whether the preset has changed.</summary>
    public bool ValidatePreset(PlayerSkillTreePreset preset)
    {
        var rules = new SkillTreeRules(Tree!);
        int[] levels = rules.LevelsOf(preset);
        bool isChanged = preset.levelsByIndex.Any(entry => !rules.Contains(entry.Key) || levels[entry.Key] != entry.Value);
        for (int i = 0; i < levels.Length; i++)
            if (levels[i] > 0 && !rules.IsOpen(i, levels))
            {
                isChanged = true;
                Clear(i);
            }
        SkillTreeRules.Store(levels, preset);
        return isChanged;

        // Removes all points from a node and from the nodes that it leads to.
        void Clear(int node)
        {
            levels[node] = 0;
            foreach (int child in rules.Children[node])
                if (levels[child] > 0)
                    Clear(child);
        }
    }

    /// <summary>Removes points from a preset until the budget is sufficient. Returns whether the preset still has points.</summary>
    internal static bool ClampPresetToBudget(PlayerSkillTreePreset preset, long budget)
    {
        var rules = new SkillTreeRules(Tree!);
        int[] targetLevels = rules.LevelsOf(preset), boughtLevels = new int[targetLevels.Length];
        var counts = new SkillTreeColorCounts();
        long spent = 0;
        // Buy the points again in an order that the tree allows. A node may precede the one that unlocks it, and then gets its points in a later pass.
        for (bool isBuying = true; isBuying;)
        {
            isBuying = false;
            for (int i = 0; i < targetLevels.Length; i++)
                while (boughtLevels[i] < targetLevels[i] && rules.CanTakePoint(i, boughtLevels) && spent + counts.NextCost(rules.Colors[i]) <= budget)
                {
                    spent += counts.NextCost(rules.Colors[i]);
                    counts.Add(rules.Colors[i]);
                    boughtLevels[i]++;
                    isBuying = true;
                }
        }
        SkillTreeRules.Store(boughtLevels, preset);
        return preset.levelsByIndex.Count > 0;
    }

    public Dictionary<Stat, float> GetActivePresetStatBonuses()
    {
        var bonuses = new Dictionary<Stat, float>();
        foreach (var (kind, points) in Invested(GetActivePreset()))
            bonuses[kind.statType] = bonuses.GetValueOrDefault(kind.statType) + kind.GetValue(points);
        return bonuses;
    }

    /// <summary>Returns the kind and number of points of each node that has points in the preset.</summary>
    internal static IEnumerable<(SkillTreeNodePreset Kind, int Points)> Invested(PlayerSkillTreePreset preset)
    {
        if (Tree is not { } tree)
            yield break;
        var nodes = tree.activeSkillTreeAsset.nodes;
        foreach (var (node, points) in preset.levelsByIndex)
            if (points > 0 && node >= 0 && node < nodes.Count && tree.GetPreset(nodes[node].preset) is { } kind)
                yield return (kind, points);
    }

    /// <summary>Returns the hero power that the active preset gives, or 0 if the calculation fails.</summary>
    public int CalculateHeroPowerForActiveTree()
    {
        try
        {
            double power = 0;
            foreach (var (kind, points) in Invested(GetActivePreset()))
                power += PowerOf(kind) * Math.Min(points, kind.maxPoints);
            return (int)MathF.Round((float)power);
        }
        catch (Exception e)
        {
            Log.Exception(e, "HeroPower (SkillTree): calculation failed");
            return 0;
        }
    }

    /// <summary>Returns the text with the hero power of a node at a level. Rounds only the sum: three points of 7.5 give 22, not 24.</summary>
    public string BuildHeroPerPointText(int nodeIndex, int level)
    {
        var nodes = Tree?.activeSkillTreeAsset.nodes;
        float perPoint = nodes is not null && nodeIndex >= 0 && nodeIndex < nodes.Count && Tree!.GetPreset(nodes[nodeIndex].preset) is { } kind
            ? PowerOf(kind)
            : 0;
        return ST.HeroPowerText((long)MathF.Round(Math.Max(1, level) * perPoint));
    }

    private static float PowerOf(SkillTreeNodePreset kind) =>
        HERO_BASE_POINT * ColorMultiplier(kind.nodeType) * TierMultiplier(kind.nodeTier) * FinalHeroMultiplier(kind.statType);

    private static float ColorMultiplier(SkillTreeNodeType type) => type switch
    {
        SkillTreeNodeType.Red => 1.5f,
        SkillTreeNodeType.Yellow => 0.5f,
        SkillTreeNodeType.Green => 0.75f,
        _ => 1,
    };

    private static float TierMultiplier(SkillTreeNodeTier tier) => tier switch
    {
        SkillTreeNodeTier.Normal => 1.5f,
        SkillTreeNodeTier.Major => 2,
        _ => 1,
    };

    private static float FinalHeroMultiplier(Stat stat) => stat switch
    {
        Stat.Overkill or Stat.Slayer or Stat.ArmorPenetration or Stat.AllyDamage => 2,
        Stat.FireDotDamage or Stat.BleedDamage or Stat.PoisonDamage => 1.5f,
        _ => 1,
    };
}
