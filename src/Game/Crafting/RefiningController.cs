namespace Game;

/// <summary>Raises the refinement of an item: a view of the hero's tab.</summary>
[NotBuilt]
public partial class RefiningController : Component
{
    [NotBuilt]
    public void ItemSelected(ItemContainer itemContainer) => NotBuilt.Report();
}
