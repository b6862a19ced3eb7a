namespace Game;

/// <summary>The choice of an item cache.</summary>
[NotBuilt]
public partial class ItemCacheController : Component
{
    [NotBuilt]
    public void Setup(ItemCacheContent itemCacheContent, Action? onSelected, Action? onClose) => NotBuilt.Report();
}
