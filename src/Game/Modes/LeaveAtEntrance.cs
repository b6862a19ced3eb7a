namespace Game;

/// <summary>The way home from a mode's first page, for who has come by mistake. Nothing is spent yet.</summary>
public sealed partial class LeaveAtEntrance : Component
{
    public Button closeButton = null!;
    public CanvasGroup canvasGroup = null!;

    protected override void Started() => closeButton.Click.Add(() =>
    {
        // Not once he is ready.
        if (!canvasGroup.Interactable || ST.GameplayManager.ActiveMode is null)
            return;
        Leave();
        ST.GameplayManager.TurnBack();
    });

    protected override void Activated() => ST.GameplayManager.OrNull()?.OnGameModeChange += OnGameModeChange;

    protected override void Deactivated() => ST.GameplayManager.OrNull()?.OnGameModeChange -= OnGameModeChange;

    /// <summary>Whoever dies before the start and does not rise there comes home in another way: then the page closes, too.</summary>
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
        // Its title hangs beside the page.
        Scene.FindFirst<AnimatedTitle>()?.Object.Destroy();
    }
}
