namespace Game;

/// <summary>Loot that lies on the ground.</summary>
[NotBuilt]
public partial class ItemDropController : Component
{
    [NotAuthored] public ItemDropType dropType;
    [NotAuthored] public SecureEnum<ItemRank> itemGrade;
    [NotAuthored] public SecureEnum<CurrencyType> currencyType;
    [NotAuthored] public SecureInt currencyAmount;
}
