namespace Game;

/// <summary>What content says of professions, their ranks, and what can be gathered.</summary>
[DataFolder("professions")]
public sealed class ProfessionPrefabData : DataAsset
{
    /// <summary>In the order in which they are shown.</summary>
    public OrderedDictionary<ProfessionType, ProfessionDefinition> ProfessionDefinitions = [];

    public OrderedDictionary<ProfessionRank, ProfessionRankDefinition> ProfessionRankDefinitions = [];
    public OrderedDictionary<ResourceNodeType, ResourceNodeDefinition> ResourceNodeDefinitions = [];
    public OrderedDictionary<ItemRank, ResourceNodeRankDefinition> ResourceNodeRankDefinitions = [];

    public sealed class ProfessionDefinition
    {
        /// <summary>The node that carries what is gathered.</summary>
        public TemplateReference professionInteractablePrefab;

        /// <summary>The most nodes that stand in a world at once.</summary>
        public int maxActiveNodeOnWorldDefault;

        /// <summary>By world level, instead of the default.</summary>
        public OrderedDictionary<int, int> maxActiveNodeOnWorldByID = [];

        /// <summary>Further away he stops. Squared.</summary>
        public float distanceToInteract;

        /// <summary>How much a rank helps to find rare things.</summary>
        public float bonusChanceMultiplier = 1;

        public string animationName = "";
        public string iconKey = "";

        /// <summary>At each stroke.</summary>
        public TemplateReference animationHitVfx;

        /// <summary>At each stroke.</summary>
        public string animationHitSound = "";

        /// <summary>On the screen of a new rank.</summary>
        public Sprite? coloredIcon;

        public float skillGainMultiplier = 1;

        /// <summary>Seconds for one gathering.</summary>
        public float skillDuration;

        public Stat statBonus;
        public float baseStatBonus;

        /// <summary>Shown as its stock.</summary>
        public List<CurrencyType> relatedCurrencies = [];

        /// <summary>The quest that teaches it.</summary>
        public int teachQuestId;

        // Keys of texts.
        public string notEnoughSkillTextKey = "";
        public string youDontKnowMessageKey = "";
        public string missionMessageKey = "";

        public float heroPowerMultiplier = 1;
    }

    public sealed class ProfessionRankDefinition
    {
        /// <summary>To leave this rank for the next.</summary>
        public int requiredExperience;

        public float skillDurationReductionPercentage;

        /// <summary>Those of all ranks reached add up.</summary>
        public float betterRankResourceAppearanceChanceIncreasePercentage;

        /// <summary>Those of all ranks reached add up.</summary>
        public float statBonusAdditiveMultiplier;

        public int heroPowerContribution;
    }

    public sealed class ResourceNodeDefinition
    {
        /// <summary>What is seen of it.</summary>
        public TemplateReference designPrefab;

        public int canAppearOnWorldIdMin;
        public int canAppearOnWorldIdMax = 2;
        public ItemRank nodeRank;

        /// <summary>Who is below it cannot gather it.</summary>
        public ProfessionRank requiredRank;

        public ProfessionType forProfession;
        public OrderedDictionary<CurrencyType, MinMaxPair> rewards = [];
    }

    /// <summary>Both are possible.</summary>
    public sealed record MinMaxPair
    {
        public int minAmount;
        public int maxAmount;
    }

    public sealed class ResourceNodeRankDefinition
    {
        public int xpReward;

        /// <summary>Against the other ranks.</summary>
        public float baseAppearanceChance;
    }
}
