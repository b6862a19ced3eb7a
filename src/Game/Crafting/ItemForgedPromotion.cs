namespace Game;

/// <summary>An item fresh from the forge.</summary>
[NotBuilt]
public partial class ItemForgedPromotion : Component
{
    [NotBuilt]
    public void Open(QVInventory.QVItemData itemData) => NotBuilt.Report();
}
