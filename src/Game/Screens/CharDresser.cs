namespace Game;

/// <summary>Dresses a body and knows where its hands are.</summary>
[NotBuilt]
public partial class CharDresser : Component
{
    /// <summary>Weapons and tools hang there.</summary>
    public Transform GetHandTransform(Hand hand) =>
        GetInChildren<Skeleton>()?.SocketOf(hand == Hand.Left ? "LeftGrip" : "RightGrip")?.Transform ?? Transform;

    /// <summary>Body, hair, beard, costume and colours.</summary>
    [NotBuilt]
    public Task WearOutfit(Outfit outfit, bool ignoreCostume)
    {
        NotBuilt.Report();
        return Task.CompletedTask;
    }

    /// <summary>Dresses the body with what is worn, a moment later.</summary>
    [NotBuilt]
    public void WearEquipmentSet(OrderedDictionary<EquipmentSlot, QVInventory.QVItemData?> equipmentSet) => NotBuilt.Report();
}
