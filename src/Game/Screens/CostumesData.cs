namespace Game;

/// <summary>What content says of every costume.</summary>
[DataFolder("costumes")]
public sealed class CostumesData : DataAsset
{
    public OrderedDictionary<Costumes, CostumeDefinition> costumes = [];

    protected override void Loaded()
    {
        foreach (var (costume, look) in costumes)
            look.image ??= look.icon ??= Sprite.OfModel($"Costume{costume}");
    }

    public CostumeDefinition GetCostumeData(Costumes costume) => costumes[costume];

    public OrderedDictionary<Costumes, CostumeDefinition> GetCostumes() => costumes;

    public OrderedDictionary<Costumes, CostumeDefinition> GetHeroTabCostumes() => costumes;

    public sealed class CostumeDefinition
    {
        /// <summary>Among the generic texts.</summary>
        public string nameKey = "";

        /// <summary>Without one it is the picture of the costume's model.</summary>
        public Sprite? icon;
        public Sprite? image;

        /// <summary>Whose colours it wears.</summary>
        public ItemRank rank;

        public ItemSource source;

        /// <summary>For costumes that are won in an event: which one.</summary>
        public SeasonalEventType seasonalEventType;
    }
}
