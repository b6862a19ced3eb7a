namespace Game;

/// <summary>Data for one kind of building. The entries of each list are shown in file order.</summary>
[DataFolder("buildings")]
public sealed class WorldBuildingPresentationData : DataAsset
{
    public WorldBuildingType buildingType;
    public Sprite icon = null!;

    /// <summary>Number of the world the building site is in.</summary>
    public int world = 1;

    /// <summary>Color of the glow behind the icon.</summary>
    public Color uiGlowColor = Color.White;

    /// <summary>Model templates by stage: 0 below level 10, 1 from level 10, 2 from level 20.</summary>
    public OrderedDictionary<int, TemplateReference> buildingPrefabs = [];

    public OrderedDictionary<CurrencyType, GenerationData> baseGeneration = [];
    public OrderedDictionary<CurrencyType, BuildingCostData> buildingCost = [];
    public OrderedDictionary<Stat, BuildingStatBuffData> buildingStatBuffs = [];

    protected override int Rank => (int)buildingType;

    public sealed record GenerationData
    {
        /// <summary>First building level that produces this currency.</summary>
        public int unlockLevel = 1;

        /// <summary>Amount per interval at <see cref="unlockLevel"/>.</summary>
        public int baseAmount;

        /// <summary>
        /// Whether the amount grows by <see cref="fixedIncrementAmount"/> every <see cref="fixedIncrementLevelInterval"/> levels,
        /// instead of by a percentage per level.
        /// </summary>
        public bool isFixedIncrement;
        public int fixedIncrementAmount;
        public int fixedIncrementLevelInterval;
    }

    public sealed record BuildingCostData
    {
        /// <summary>Highest building level that doesn't cost this currency.</summary>
        public int afterLevel;
        public int baseAmount;
    }

    public sealed record BuildingStatBuffData
    {
        /// <summary>First building level that gives this bonus.</summary>
        public int afterLevel = 1;
        public float baseAmount;
    }
}

/// <summary>All kinds of buildings, and their materials during and after construction.</summary>
[DataFolder("buildingconfig")]
public sealed class BuildingPresentationsConfig : DataAsset
{
    public OrderedDictionary<WorldBuildingType, WorldBuildingPresentationData> buildingPresentations = [];

    /// <summary>Material of finished buildings. If null, the model keeps its own materials.</summary>
    public Material? defaultMaterial;

    public Material? constructionMaterial;

    public WorldBuildingPresentationData GetBuildingPresentation(WorldBuildingType building) => buildingPresentations[building];
}
