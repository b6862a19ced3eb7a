namespace Game;

/// <summary>Gem packs over the price that somebody could not pay; he goes on there once he has bought one.</summary>
public partial class GemsPopUp : GenericPopUpBehaviour
{
    protected override void Activated() => ZavikIAPManager.OnAnyPurchaseComplete += Close;

    protected override void Deactivated() => ZavikIAPManager.OnAnyPurchaseComplete -= Close;
}
