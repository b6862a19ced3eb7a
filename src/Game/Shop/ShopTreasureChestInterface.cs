namespace Game;

/// <summary>Opens chests of the shop.</summary>
[NotBuilt]
public partial class ShopTreasureChestInterface : Component
{
    [NotBuilt]
    public void SetUp(ShopTreasureChestType chestType, int amount, bool countTowardsReset, bool isIncreaseAmount, bool animated) => NotBuilt.Report();
}
