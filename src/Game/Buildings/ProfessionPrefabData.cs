namespace Game;

/// <summary>Data for the professions, their ranks and the resource nodes.</summary>
[DataFolder("professions")]
public sealed class ProfessionPrefabData : DataAsset
{
    /// <summary>The professions, in display order.</summary>
    public OrderedDictionary<ProfessionType, ProfessionDefinition> ProfessionDefinitions = [];

    public OrderedDictionary<ProfessionRank, ProfessionRankDefinition> ProfessionRankDefinitions = [];
    public OrderedDictionary<ResourceNodeType, ResourceNodeDefinition> ResourceNodeDefinitions = [];
    public OrderedDictionary<ItemRank, ResourceNodeRankDefinition> ResourceNodeRankDefinitions = [];

    public sealed class ProfessionDefinition
    {
        /// <summary>Template of the nodes. Their models come from <see cref="ResourceNodeDefinition.designPrefab"/>.</summary>
        public TemplateReference professionInteractablePrefab;

        /// <summary>Maximum number of this profession's nodes in a world at the same time.</summary>
        public int maxActiveNodeOnWorldDefault;

        /// <summary>Replaces <see cref="maxActiveNodeOnWorldDefault"/> in certain worlds. The key is the world number.</summary>
        public OrderedDictionary<int, int> maxActiveNodeOnWorldByID = [];

        /// <summary>Squared distance between the hero and the node beyond which he stops gathering.</summary>
        public float distanceToInteract;

        /// <summary>Factor for how much the hero's rank increases the chance of rare nodes.</summary>
        public float bonusChanceMultiplier = 1;

        public string animationName = "";
        public string iconKey = "";

        public TemplateReference animationHitVfx;

        public string animationHitSound = "";

        /// <summary>Icon for the window that announces a new rank.</summary>
        public Sprite? coloredIcon;

        public float skillGainMultiplier = 1;

        /// <summary>How long a novice takes to gather from a node, in seconds.</summary>
        public float skillDuration;

        public Stat statBonus;
        public float baseStatBonus;

        /// <summary>Currencies that this profession yields. The professions window shows how much of each the player has.</summary>
        public List<CurrencyType> relatedCurrencies = [];

        /// <summary>Id of the quest that teaches this profession.</summary>
        public int teachQuestId;

        public string notEnoughSkillTextKey = "";
        public string youDontKnowMessageKey = "";
        public string missionMessageKey = "";

        public float heroPowerMultiplier = 1;
    }

    public sealed class ProfessionRankDefinition
    {
        /// <summary>Experience needed to get from this rank to the next.</summary>
        public int requiredExperience;

        public float skillDurationReductionPercentage;

        /// <summary>Increases the chance of rare nodes. The values of all ranks up to the hero's are added together.</summary>
        public float betterRankResourceAppearanceChanceIncreasePercentage;

        /// <summary>Factor for <see cref="ProfessionDefinition.baseStatBonus"/>. The values of all ranks up to the hero's are added together.</summary>
        public float statBonusAdditiveMultiplier;

        public int heroPowerContribution;
    }

    public sealed class ResourceNodeDefinition
    {
        /// <summary>Template with the model and the effects of the node.</summary>
        public TemplateReference designPrefab;

        public int canAppearOnWorldIdMin;
        public int canAppearOnWorldIdMax = 2;
        public ItemRank nodeRank;

        /// <summary>Lowest rank at which the hero can gather from the node.</summary>
        public ProfessionRank requiredRank;

        public ProfessionType forProfession;
        public OrderedDictionary<CurrencyType, MinMaxPair> rewards = [];
    }

    /// <summary>A range of amounts, including both limits.</summary>
    public sealed record MinMaxPair
    {
        public int minAmount;
        public int maxAmount;
    }

    public sealed class ResourceNodeRankDefinition
    {
        public int xpReward;

        /// <summary>Weight of this rank when a node is chosen at random.</summary>
        public float baseAppearanceChance;
    }
}
