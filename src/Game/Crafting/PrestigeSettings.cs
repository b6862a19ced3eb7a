namespace Game;

/// <summary>Data for the prestige tiers. Saves identify a task by its index in the tier, so the order of tasks must not change.</summary>
[DataFolder("prestige")]
public sealed class PrestigeSettings : DataAsset
{
    /// <summary>All tiers, lowest first.</summary>
    public List<PrestigeLevel> prestigeTiers = [];

    // Number of equipped items required by the tasks for forging, refining and augmenting.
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

        /// <summary>
        /// The required count, level or percentage. Some types store the value of an enum instead: the required rank or quality, or the enemy to
        /// defeat.
        /// </summary>
        public int target;
    }

    public sealed class PrestigeRewards
    {
        /// <summary>Permanent stat bonuses.</summary>
        public OrderedDictionary<Stat, float> stats = [];

        /// <summary>Currencies that the player receives once.</summary>
        public OrderedDictionary<CurrencyType, long> currencies = [];
    }
}
