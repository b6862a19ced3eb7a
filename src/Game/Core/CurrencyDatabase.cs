namespace Game;

/// <summary>Looks and caps of all currencies.</summary>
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
        /// <summary>Without one it is the picture of the model with the currency's name.</summary>
        public Sprite icon = null!;

        /// <summary>Name of the picture inside texts.</summary>
        public string tag = "";

        /// <summary>The rank whose colours the currency wears.</summary>
        public ItemRank grade;

        /// <summary>What lies on the ground.</summary>
        public TemplateReference prefab;

        /// <summary>The most that the wallet may hold; below 1 there is no limit.</summary>
        public long cap;
    }
}
