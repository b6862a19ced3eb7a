namespace Game;

/// <summary>A fireball in flight.</summary>
public class FireballController : Component
{
    public Event<FireballController, Collider> OnTrigger = new();

    protected override void TriggerEntered(Collider other) => OnTrigger.Raise(this, other);
}
