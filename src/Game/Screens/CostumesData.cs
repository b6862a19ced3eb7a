namespace Game;

/// <summary>What content says of every costume.</summary>
[DataFolder("costumes")]
public sealed class CostumesData : DataAsset
{
    public OrderedDictionary<Costumes, CostumeDefinition> costumes = [];

    public CostumeDefinition GetCostumeData(Costumes costume) => costumes[costume];

    public OrderedDictionary<Costumes, CostumeDefinition> GetCostumes() => costumes;

    public OrderedDictionary<Costumes, CostumeDefinition> GetHeroTabCostumes() => costumes;

    public sealed class CostumeDefinition
    {
        /// <summary>Among the generic texts.</summary>
        public string nameKey = "";

        public Sprite? image;
        public Sprite? icon;

        /// <summary>Whose colours it wears.</summary>
        public ItemRank rank;

        public ItemSource source;

        /// <summary>Of costumes won in events.</summary>
        public SeasonalEventType seasonalEventType;
    }
}
