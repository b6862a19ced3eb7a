namespace Game;

/// <summary>A projectile that flies out of an exploding sticky bomb. Reports the colliders that it passes through.</summary>
public sealed class BlastingVolley : Component
{
    public Event<Collider> onTriggerEnter = new();

    protected override void TriggerEntered(Collider other) => onTriggerEnter.Raise(other);
}
