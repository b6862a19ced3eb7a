namespace Game;

/// <summary>Tells once that the hero has come to fetch it.</summary>
[NotBuilt]
public partial class OnPickUpTrigger : Component
{
    [NotAuthored] public bool isPickedUp;

    public event Action? OnPickUp;
}
