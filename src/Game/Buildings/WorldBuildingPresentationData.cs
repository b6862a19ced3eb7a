namespace Game;

/// <summary>What content says of a kind of building. Its lists are shown in their order.</summary>
[DataFolder("buildings")]
public sealed class WorldBuildingPresentationData : DataAsset
{
    public WorldBuildingType buildingType;
    public Sprite icon = null!;

    /// <summary>Where its site is.</summary>
    public int world = 1;

    /// <summary>Behind the icon.</summary>
    public Color uiGlowColor = Color.White;

    /// <summary>Models by stage: 0, 1 and 2.</summary>
    public OrderedDictionary<int, TemplateReference> buildingPrefabs = [];

    public OrderedDictionary<CurrencyType, GenerationData> baseGeneration = [];
    public OrderedDictionary<CurrencyType, BuildingCostData> buildingCost = [];
    public OrderedDictionary<Stat, BuildingStatBuffData> buildingStatBuffs = [];

    protected override int Rank => (int)buildingType;

    public sealed record GenerationData
    {
        /// <summary>The first level that earns it.</summary>
        public int unlockLevel = 1;

        /// <summary>Each time, at that level.</summary>
        public int baseAmount;

        /// <summary>Grows by a fixed amount every so many levels.</summary>
        public bool isFixedIncrement;
        public int fixedIncrementAmount;
        public int fixedIncrementLevelInterval;
    }

    public sealed record BuildingCostData
    {
        /// <summary>Levels above this one ask for it.</summary>
        public int afterLevel;
        public int baseAmount;
    }

    public sealed record BuildingStatBuffData
    {
        /// <summary>The first level that gives it.</summary>
        public int afterLevel = 1;
        public float baseAmount;
    }
}

/// <summary>All kinds of buildings, and how they look while they are built.</summary>
[DataFolder("buildingconfig")]
public sealed class BuildingPresentationsConfig : DataAsset
{
    public OrderedDictionary<WorldBuildingType, WorldBuildingPresentationData> buildingPresentations = [];

    /// <summary>Material of finished buildings; null leaves them as they are painted.</summary>
    public Material? defaultMaterial;

    public Material? constructionMaterial;

    public WorldBuildingPresentationData GetBuildingPresentation(WorldBuildingType building) => buildingPresentations[building];
}
