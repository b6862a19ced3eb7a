namespace Game;

/// <summary>Not used by the game: a drawbridge on a tile. It opens when the hero comes near.</summary>
public class LabyrinthBridge : Component
{
    public Collider colliderSet = null!;
    public Transform animatedPart = null!;

    [NotAuthored] public bool isOpened;

    protected override void TriggerEntered(Collider other)
    {
        if (other.Object.IsHero())
            Open();
    }

    public void Open()
    {
        if (isOpened)
            return;
        isOpened = true;
        colliderSet.Enabled = colliderSet.Object.Active = false;
        animatedPart.TweenRotation(Rotations.FromEuler(-90, 180, 0), 1).Ease(Ease.OutBack);
    }
}
