namespace Game;

/// <summary>Lets the player leave a game mode early, after a confirmation. The game is paused until the player has answered.</summary>
internal static class ModeExit
{
    /// <summary>
    /// Returns whether the hero is in this mode and may leave it now. A dead hero may not, because he would stay dead. He can leave with the pop-up
    /// that appears after his death.
    /// </summary>
    public static bool IsOpen(IGameMode mode) => ST.GameplayManager.OrNull() is { player.IsDead: false } hub && hub.ActiveMode == mode && mode.MayLeave;

    /// <param name="beforeLeaving">Called when the player has confirmed, before the hero leaves the mode.</param>
    public static void Ask(IGameMode mode, Action beforeLeaving)
    {
        var question = ST.UIManager.ShowGenericPopUpForced(
            ST.Text("exit"), ST.Text("exit_game_mode", mode.Title),
            [
                new(ST.Text("cancel"), ButtonGenericTypes.Neutral),
                new(ST.Text("exit"), ButtonGenericTypes.Negative, () =>
                {
                    Resume();
                    beforeLeaving();
                    mode.Leave();
                }),
            ],
            350, hideCloseButtons: true);
        ST.GameplayManager.Pause(mode, true);
        question.OnClose += Resume;

        void Resume() => ST.GameplayManager.Pause(mode, false);
    }
}
