namespace Game;

// The window that appears after the hero's death.
public partial class PlayerController
{
    /// <summary>Revives the hero so that he can continue the run. Charge the player before calling this.</summary>
    internal void ReviveHere() =>
        Revive(withLoading: true, respawnAtCheckPoint: true, reviveInEternalRift: true, reviveInLabyrinth: true, reviveInBossTower: true);

    private string? adviceAfterDeath;

    /// <summary>Whether the hero's last death was caused by damage, and not by his surroundings, such as water, a fall or cold.</summary>
    [NotAuthored] public bool isSlain;

    /// <summary>Returns a tip on how the player could have avoided the last death, or null. Each tip is returned only once.</summary>
    internal string? TakeAdviceAfterDeath()
    {
        string? advice = adviceAfterDeath;
        adviceAfterDeath = null;
        return advice;
    }

    private void ShowDeathPopUp()
    {
        const float adviceHeight = 130;
        var mode = ST.GameplayManager.ActiveMode;
        if ((mode is null ? DeathOffer.Plain : mode.OfferAfterDeath(this)) is not { } offer)
            return;
        List<GenericPopUp.PopUpButton> buttons =
        [
            new(ST.Text(offer.EndsRun ? "exit" : "revive"), offer.EndsRun ? ButtonGenericTypes.Negative : ButtonGenericTypes.Positive,
                () => Revive(withLoading: true, respawnAtCheckPoint: true)),
        ];
        if (offer.Revive is { } reviveButton)
            buttons.Add(reviveButton);
        string? advice = TakeAdviceAfterDeath();
        string message = offer.Message + DeathOffer.Advice;
        ST.UIManager.ShowGenericPopUp(
            ST.Text("you_died"), advice is null ? message : $"{advice}<br><br>{message}", buttons,
            advice is null ? offer.Height : offer.Height + adviceHeight, hideCloseButtons: true).MoveBelowHero();
    }
}
