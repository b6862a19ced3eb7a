namespace Game;

/// <summary>The twenty tiers. Saves name a task by its place in its tier: the order of a tier's tasks stays as it is.</summary>
[DataFolder("prestige")]
public sealed class PrestigeSettings : DataAsset
{
    /// <summary>By tier.</summary>
    public List<PrestigeLevel> prestigeTiers = [];

    // Worn items that a task about them asks for.
    public int requiredForgeAndEquipItemCount;
    public int requiredRefineAndEquipItemCount;
    public int requiredAugmentAndEquipItemCount;

    public sealed class PrestigeLevel
    {
        public List<PrestigeTask> tasks = [];
        public PrestigeRewards rewards = new();
        public int perTaskGemReward;
        public int heroPower;
    }

    public sealed class PrestigeTask
    {
        public PrestigeController.PrestigeTaskType type;

        /// <summary>A count or level; else the number of a rank, quality or enemy, or a part in percent.</summary>
        public int target;
    }

    public sealed class PrestigeRewards
    {
        /// <summary>Stats that the hero keeps for good.</summary>
        public OrderedDictionary<Stat, float> stats = [];

        /// <summary>Paid once.</summary>
        public OrderedDictionary<CurrencyType, long> currencies = [];
    }
}
