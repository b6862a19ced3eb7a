namespace Game;

/// <summary>Data for all currencies.</summary>
[DataFolder("currencies")]
public sealed class CurrencyDatabase : DataAsset
{
    public OrderedDictionary<CurrencyType, GameCurrency> AvailableCurrencies = [];

    protected override void Loaded()
    {
        foreach (var (type, currency) in AvailableCurrencies)
            currency.icon ??= Sprite.OfModel(type.ToString());
    }

    public sealed class GameCurrency
    {
        /// <summary>Defaults to a picture of the model that has the currency's name.</summary>
        public Sprite icon = null!;

        /// <summary>Name of the currency's icon in the sprite tags of texts.</summary>
        public string tag = "";

        /// <summary>Rank whose colors are used for the currency.</summary>
        public ItemRank grade;

        /// <summary>Model of the currency when it is on the ground.</summary>
        public TemplateReference prefab;

        /// <summary>Maximum amount that the player can have. Below 1, there is no limit.</summary>
        public long cap;
    }
}
