using System.Collections;

namespace Game;

/// <summary>The details of a consumable.</summary>
[NotBuilt]
public partial class ConsumableItemPopUp : Component
{
    [NotBuilt]
    public void SetData(QVInventory.QVConsumableItemData data) => NotBuilt.Report();

    [NotBuilt]
    public IEnumerator Show()
    {
        NotBuilt.Report();
        yield break;
    }
}
