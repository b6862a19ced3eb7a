namespace Game;

/// <summary>Raises the rank of an item: a view of the hero's tab.</summary>
[NotBuilt]
public partial class ForgingController : Component
{
    /// <summary>Puts a slot's item on the forge.</summary>
    /// <param name="coolDownCheck">Ignores touches that follow too fast.</param>
    [NotBuilt]
    public void ItemSelected(ItemContainer itemContainer, bool coolDownCheck) => NotBuilt.Report();

    [NotBuilt]
    public void FadeIn() => NotBuilt.Report();

    [NotBuilt]
    public void FadeOut() => NotBuilt.Report();
}
