namespace Game;

/// <summary>An area in which the hero can't mark places in the Book of Places.</summary>
public class UnmarkableAreaController : Component
{
    protected override void TriggerEntered(Collider other) => Mark(other, true);

    protected override void TriggerStayed(Collider other) => Mark(other, true);

    protected override void TriggerLeft(Collider other) => Mark(other, false);

    protected override void Deactivated() => ST.Hero?.cantMarkThisArea = false;

    private static void Mark(Collider other, bool isForbidden)
    {
        if (other.Object.IsHero())
            ST.GameplayManager.player.cantMarkThisArea = isForbidden;
    }
}
