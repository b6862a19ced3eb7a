namespace Game;

/// <summary>Shows a prompt while the hero is inside the object's trigger.</summary>
public abstract class ProximityPrompt : Component
{
    private BottomPopUpController? popUpController;

    protected abstract BottomPopUpController Offer();

    protected override void TriggerEntered(Collider other)
    {
        if (other.Object.IsHero() && !popUpController.Alive()
            && ST.GameplayManager.OrNull() is { gameState: GameState.InGame, player.JustTeleported: false })
            popUpController = Offer();
    }

    protected override void TriggerLeft(Collider other)
    {
        if (!other.Object.IsHero())
            return;
        popUpController.OrNull()?.Close();
        popUpController = null;
    }
}
