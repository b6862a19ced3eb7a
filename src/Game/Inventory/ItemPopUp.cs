using System.Collections;

namespace Game;

/// <summary>The details of an item.</summary>
[NotBuilt]
public partial class ItemPopUp : Component
{
    /// <summary>What it opens goes on the overlay canvas, too.</summary>
    [NotAuthored] public bool openOverlay;

    [NotBuilt]
    public void SetData(QVInventory.QVItemData item) => NotBuilt.Report();

    [NotBuilt]
    public IEnumerator Show()
    {
        NotBuilt.Report();
        yield break;
    }
}
