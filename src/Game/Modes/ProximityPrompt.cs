namespace Game;

/// <summary>Shows a prompt while the hero is inside the object's trigger.</summary>
public abstract partial class ProximityPrompt : Component
{
    private BottomPopUpController? popUpController;

    /// <summary>Whether the hero's arrival has been handled.</summary>
    private bool isHeroHere;

    protected abstract BottomPopUpController Offer();

    protected override void TriggerEntered(Collider other)
    {
        if (other.Object.IsHero())
            isHeroHere = false;
    }

    // Not `TriggerEntered`, because the hero may already be standing here when the game starts.
    protected override void TriggerStayed(Collider other)
    {
        if (isHeroHere || !other.Object.IsHero() || ST.GameplayManager.OrNull() is not { gameState: GameState.InGame } hub)
            return;
        isHeroHere = true;
        if (!hub.player.JustTeleported)
            popUpController = Offer();
    }

    protected override void TriggerLeft(Collider other)
    {
        if (!other.Object.IsHero())
            return;
        popUpController.OrNull()?.Close();
    }
}
