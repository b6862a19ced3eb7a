namespace Game;

// What a dead player is offered.
public partial class PlayerController
{
    /// <summary>He has paid for going on where he fell.</summary>
    internal void ReviveHere() =>
        Revive(withLoading: true, respawnAtCheckPoint: true, reviveInEternalRift: true, reviveInLabyrinth: true, reviveInBossTower: true);

    private string? adviceAfterDeath;

    /// <summary>A blow felled him last time, not water, depth or frost.</summary>
    [NotAuthored] public bool isSlain;

    /// <summary>What would have saved him. Only the first window that asks tells it.</summary>
    internal string? TakeAdviceAfterDeath()
    {
        string? advice = adviceAfterDeath;
        adviceAfterDeath = null;
        return advice;
    }

    private void ShowDeathPopUp()
    {
        const float roomForAdvice = 130;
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
        string? advice = TakeAdviceAfterDeath();
        ST.UIManager.ShowGenericPopUp(
            ST.Text("you_died"), advice is null ? offer.Message : $"{advice}<br><br>{offer.Message}", buttons,
            advice is null ? offer.Height : offer.Height + roomForAdvice, hideCloseButtons: true).StandBelow();
    }
}
