namespace Game;

/// <summary>Offers what lies behind it while the hero stands in it.</summary>
public abstract partial class ProximityPrompt : Component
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
