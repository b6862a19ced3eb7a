namespace Game;

/// <summary>Shows the page before a run, and closes it when the player is ready.</summary>
internal static class ModeStart
{
    public static void Appear(CanvasGroup page, RectTransform picture, UiSparks poof, Button ready, Action onReady)
    {
        page.TweenAlpha(1, 0.5).From(0).RealTime();
        ready.Transform.TweenScale(1, 0.5).From(0.25f).Delay(0.25).Ease(Ease.OutBack).RealTime();
        ST.AudioManager.PlaySound("Swing1", isForced: true);
        FallingImage.Drop(picture, poof);
        ready.Click.Add(() =>
        {
            page.Interactable = false;
            ready.Transform.TweenScale(0.25f, 0.4).RealTime();
            page.TweenAlpha(0, 0.4).RealTime();
            page.Object.Destroy(0.41, realTime: true);
            onReady();
        });
    }
}
