namespace Game;

// What a dead player is offered.
public partial class PlayerController
{
    /// <summary>He has paid for going on where he fell.</summary>
    internal void ReviveHere() =>
        Revive(withLoading: true, respawnAtCheckPoint: true, reviveInEternalRift: true, reviveInLabyrinth: true, reviveInBossTower: true);

    private void ShowDeathPopUp()
    {
        var mode = ST.GameplayManager.ActiveMode;
        if ((mode is null ? DeathOffer.Plain : mode.OfferAfterDeath(this)) is not { } offer)
            return;
        List<GenericPopUp.PopUpButton> buttons =
        [
            new(ST.Text(offer.EndsRun ? "exit" : "revive"), offer.EndsRun ? ButtonGenericTypes.Negative : ButtonGenericTypes.Positive,
                () => Revive(withLoading: true, respawnAtCheckPoint: true)),
        ];
        if (offer.Revive is { } here)
            buttons.Add(here);
        ST.UIManager.ShowGenericPopUp(ST.Text("you_died"), offer.Message, buttons, offer.Height, hideCloseButtons: true);
    }
}
