namespace Game;

/// <summary>The chances of a treasure chest.</summary>
[NotBuilt]
public partial class TreasureChestDropChancesPopUp : Component
{
    [NotBuilt]
    public void Initialize(ShopTreasureChestType chest) => NotBuilt.Report();
}
