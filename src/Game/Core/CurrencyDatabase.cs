namespace Game;

/// <summary>Looks and caps of all currencies.</summary>
[NotBuilt]
[DataFolder("currencies")]
public partial class CurrencyDatabase : DataAsset
{
    public partial class GameCurrency
    {
        public Sprite? icon;

        /// <summary>The rank whose colours the currency wears.</summary>
        public ItemRank grade;
    }
}
