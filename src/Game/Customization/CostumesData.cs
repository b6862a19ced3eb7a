namespace Game;

/// <summary>Data for all costumes.</summary>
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

    /// <summary>Not used by the game.</summary>
    public OrderedDictionary<Costumes, CostumeDefinition> GetCostumes() => costumes;

    /// <summary>Not used by the game.</summary>
    public OrderedDictionary<Costumes, CostumeDefinition> GetHeroTabCostumes() => costumes;

    public sealed class CostumeDefinition
    {
        /// <summary>Key of the name in the text table "Generic".</summary>
        public string nameKey = "";

        /// <summary>By default an image of the costume's 3D model.</summary>
        public Sprite? icon;
        public Sprite? image;

        /// <summary>Determines the color in which the costume is shown.</summary>
        public ItemRank rank;

        public ItemSource source;

        /// <summary>The seasonal event in which the costume can be won, if there is one.</summary>
        public SeasonalEventType seasonalEventType;
    }
}
