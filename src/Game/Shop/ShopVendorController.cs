namespace Game;

/// <summary>A vendor's window.</summary>
[NotBuilt]
public partial class ShopVendorController : Component
{
    [NotBuilt]
    public void Close() => NotBuilt.Report();
}
