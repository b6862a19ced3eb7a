namespace Game;

/// <summary>On a shot out of a bursting bomb: tells whom it flies through.</summary>
public sealed class BlastingVolley : Component
{
    [NotAuthored] public Action<Collider>? onTriggerEnter;

    protected override void TriggerEntered(Collider other) => onTriggerEnter?.Invoke(other);
}
