namespace Game;

/// <summary>A fireball in flight.</summary>
public class FireballController : Component
{
    public event Action<FireballController, Collider>? OnTrigger;

    protected override void TriggerEntered(Collider other) => OnTrigger?.Invoke(this, other);
}
