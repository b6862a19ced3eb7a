namespace Game;

/// <summary>Lets the player return to the open world from the first page of a game mode. The player hasn't been charged for the run yet.</summary>
public sealed class LeaveAtEntrance : Component
{
    public Button closeButton = null!;
    public CanvasGroup canvasGroup = null!;

    protected override void FirstFrame() => closeButton.Click.Add(() =>
    {
        // Once the player has started the run, it is too late to turn back.
        if (!canvasGroup.Interactable || ST.GameplayManager.ActiveMode is null)
            return;
        Leave();
        ST.GameplayManager.TurnBack();
    });

    protected override void Activated() => ST.GameplayManager.OrNull()?.OnGameModeChange.While(this, OnGameModeChange);

    /// <summary>If the hero dies before the run has started, he can return to the open world without this page. The page must then close as well.</summary>
    private void OnGameModeChange(GameMode mode)
    {
        if (mode == GameMode.OpenWorld && canvasGroup.Interactable)
            Leave();
    }

    private void Leave()
    {
        const float seconds = 0.4f;
        canvasGroup.Interactable = false;
        canvasGroup.TweenAlpha(0, seconds).RealTime();
        Object.Destroy(seconds, realTime: true);
        // The title isn't a child of the page.
        Scene.FindFirst<AnimatedTitle>()?.Object.Destroy();
    }
}
