namespace Game;

/// <summary>Covers the game during a scene change. It fades in before the change, and out when the next scene is ready.</summary>
public class SceneTransitionFader : Component
{
    private const float Pause = 0.25f;
    private const float FadeOutSeconds = 0.5f;

    public CanvasGroup? canvasGroup;

    private CanvasGroup Cover => canvasGroup ??= Get<CanvasGroup>()!;

    protected override void Created()
    {
        Object.SurvivesSceneLoads = true;
        Cover.Alpha = 0;
        ST.OnSceneTransitionComplete += OnSceneTransitionComplete;
    }

    public void FadeIn(float duration, Action? onComplete) =>
        Cover.TweenAlpha(1, duration).OnEnd(() => this.CallAfter(onComplete, Pause));

    /// <summary>Shows the cover immediately and fades it out, without waiting for a scene change.</summary>
    public void JustFadeOut()
    {
        ST.OnSceneTransitionComplete -= OnSceneTransitionComplete;
        Cover.Alpha = 1;
        this.CallAfter(FadeOut, Pause);
    }

    private void OnSceneTransitionComplete()
    {
        ST.OnSceneTransitionComplete -= OnSceneTransitionComplete;
        this.CallAfter(FadeOut, Pause);
    }

    private void FadeOut() => Cover.TweenAlpha(0, FadeOutSeconds).OnEnd(() => Object.Destroy());
}
