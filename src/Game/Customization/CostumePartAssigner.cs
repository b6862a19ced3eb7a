namespace Game;

/// <summary>Lists the parts of a costume that are attached to the wearer's bones. Destroys them together with the costume.</summary>
public sealed class CostumePartAssigner : Component
{
    public OrderedDictionary<BoneTransformId, Transform> objectToAttach = [];

    protected override void Destroyed()
    {
        foreach (var part in objectToAttach.Values)
            part.OrNull()?.Object.Destroy();
    }
}
