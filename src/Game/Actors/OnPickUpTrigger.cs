namespace Game;

/// <summary>Raises an event once, when the hero touches the object.</summary>
public class OnPickUpTrigger : Component
{
    public SpriteRenderer? spriteRenderer;
    [NotAuthored] public bool isPickedUp;

    public Event OnPickUp = new();

    protected override void TriggerEntered(Collider other)
    {
        if (isPickedUp || !other.Object.IsHero())
            return;
        OnPickUp.Raise();
        isPickedUp = true;
    }
}
