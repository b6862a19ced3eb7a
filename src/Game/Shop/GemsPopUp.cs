namespace Game;

/// <summary>Offers gem packs to a player who can't afford a price in gems. Closes after a purchase, so that the player can continue.</summary>
public class GemsPopUp : GenericPopUpBehaviour
{
    protected override void Activated() => ZavikIAPManager.OnAnyPurchaseComplete.While(this, Close);
}
