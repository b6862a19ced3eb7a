namespace Game;

/// <summary>The one slot for items, currencies, consumables, jewels, chests and rewards.</summary>
[NotBuilt]
public partial class ItemContainer : Component
{
    /// <summary>The shown item.</summary>
    [NotAuthored] public QVInventory.QVItemData? itemData;

    [NotBuilt]
    public void SetData(QVInventory.QVItemData itemData, bool ignoreJewelSockets = false) => NotBuilt.Report();

    [NotBuilt]
    public void SetData(CurrencyType currencyType, long quantity, TutorialTargetType targetType = TutorialTargetType.RectTransformSSOverlay) => NotBuilt.Report();

    [NotBuilt]
    public void SetData(QVInventory.QVConsumableItemData consumableItemData) => NotBuilt.Report();

    /// <summary>Experience of the hero or of a mastery.</summary>
    [NotBuilt]
    public void SetData(int xpAmount, bool masteryXp) => NotBuilt.Report();

    [NotBuilt]
    public void SetData(ItemRank jewelTier, JewelFamily jewelFamily) => NotBuilt.Report();

    [NotBuilt]
    public void RemoveOnClick() => NotBuilt.Report();
}
