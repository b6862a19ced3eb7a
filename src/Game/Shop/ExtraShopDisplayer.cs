namespace Game;

/// <summary>A small shop of one kind of packs.</summary>
[NotBuilt]
public partial class ExtraShopDisplayer : Component
{
    [NotBuilt]
    public void SetUp(ExtraShopType shopId) => NotBuilt.Report();
}
