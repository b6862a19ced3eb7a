namespace Game;

/// <summary>Leaving a mode before its end, after a question. The game stands still until it is answered.</summary>
internal static class ModeExit
{
    /// <summary>The hero is in this mode and may go. Whoever has just died is asked in a moment: gone by another way he would stay dead.</summary>
    public static bool IsOpen(IGameMode mode) => ST.GameplayManager is { player.IsDead: false } hub && hub.ActiveMode == mode && mode.MayLeave;

    /// <param name="beforeLeaving">Runs once the player has agreed.</param>
    public static void Ask(IGameMode mode, Action beforeLeaving)
    {
        var question = ST.UIManager.ShowGenericPopUpForced(
            ST.Text("exit"), ST.Text("exit_game_mode", mode.Title),
            [
                new(ST.Text("cancel"), ButtonGenericTypes.Neutral),
                new(ST.Text("exit"), ButtonGenericTypes.Negative, () =>
                {
                    GoOn();
                    beforeLeaving();
                    mode.Leave();
                }),
            ],
            350, hideCloseButtons: true);
        ST.GameplayManager.Pause(mode, true);
        question.OnClose += GoOn;

        void GoOn() => ST.GameplayManager.Pause(mode, false);
    }
}
