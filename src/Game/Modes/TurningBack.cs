namespace Game;

/// <summary>The way home from a mode's first page, for who has come by mistake. The entry is spent.</summary>
public sealed partial class TurningBack : Component
{
    public Button closeButton = null!;
    public CanvasGroup canvasGroup = null!;

    protected override void Started() => closeButton.Click.Add(() =>
    {
        // Not once he is ready.
        if (canvasGroup.Interactable && ST.GameplayManager.ActiveMode is { } mode)
            ModeExit.Ask(mode, Leave, ST.GameplayManager.TurnBack);
    });

    private void Leave()
    {
        const float seconds = 0.4f;
        canvasGroup.Interactable = false;
        canvasGroup.TweenAlpha(0, seconds);
        Object.Destroy(seconds);
        // Its title hangs beside the page.
        Scene.FindFirst<AnimatedTitle>()?.Object.Destroy();
    }
}
