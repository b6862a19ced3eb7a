namespace Game;

/// <summary>A cover that fades in before a scene change, outlives it, and fades out when the next scene stands.</summary>
public partial class SceneTransitionFader : Component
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

    protected override void Deactivated() => ST.OnSceneTransitionComplete -= OnSceneTransitionComplete;

    public void FadeIn(float duration, Action? onComplete) =>
        Cover.TweenAlpha(1, duration).OnEnd(() => this.CallAfter(onComplete, Pause));

    /// <summary>Shows the cover at once and fades it out, whatever scenes do.</summary>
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
