namespace Game;

/// <summary>A mode that can be left before its end, after a question.</summary>
/// <param name="nameKey">Its name in the texts.</param>
internal sealed class ModeExit(GameMode mode, string nameKey, Func<bool> mayLeave, Action leave)
{
    public static readonly ModeExit EternalRift = new(
        GameMode.EternalRift, "eternal_rift",
        static () => Hub.eternalRiftController is { canExit: true, activeRiftEnded: false },
        static () => Hub.eternalRiftController.ExitEternalRift(null));

    public static readonly ModeExit Labyrinth = new(
        GameMode.Labyrinth, "labyrinth", static () => Hub.labyrinthController.canExit, static () => Hub.labyrinthController.ExitLabyrinth(null, false));

    public static readonly ModeExit ProvingGrounds = new(
        GameMode.ProvingGrounds, "proving_grounds", static () => Hub.provingGroundsController.canExit, static () => Hub.provingGroundsController.OnPlayerExitClick());

    private static GameplayManager Hub => ST.GameplayManager;

    /// <summary>The hero is in the mode and may go.</summary>
    public bool IsOpen => Hub.gameMode == mode && mayLeave();

    /// <param name="beforeLeaving">Runs once the player has agreed.</param>
    public void Ask(Action? onCancel, Action beforeLeaving)
    {
        ST.UIManager.ShowGenericPopUpForced(
            ST.Text("exit"), ST.Text("exit_game_mode", ST.Text(nameKey)),
            [
                new(ST.Text("cancel"), ButtonGenericTypes.Neutral, onCancel, false, false),
                new(ST.Text("exit"), ButtonGenericTypes.Negative, () =>
                {
                    beforeLeaving();
                    leave();
                }, false, false),
            ],
            350, hideCloseButtons: true);
    }
}
