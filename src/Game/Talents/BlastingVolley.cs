namespace Game;

/// <summary>A projectile that flies out of an exploding sticky bomb. Reports the colliders that it passes through.</summary>
public sealed class BlastingVolley : Component
{
    [NotAuthored] public Action<Collider>? onTriggerEnter;

    protected override void TriggerEntered(Collider other) => onTriggerEnter?.Invoke(other);
}
