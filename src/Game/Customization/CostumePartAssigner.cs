namespace Game;

/// <summary>Names the parts of a costume that hang on bones of whoever wears it. They go when the costume goes.</summary>
public sealed class CostumePartAssigner : Component
{
    public OrderedDictionary<BoneTransformId, Transform> objectToAttach = [];

    protected override void Destroyed()
    {
        foreach (var part in objectToAttach.Values)
            part.OrNull()?.Object.Destroy();
    }
}
