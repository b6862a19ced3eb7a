namespace Game;

/// <summary>Shows the page before a run, and closes it when the player is ready.</summary>
internal static class ModeStart
{
    public static void Appear(CanvasGroup page, RectTransform picture, UiSparks poof, Button ready, Action onReady)
    {
        Appear(page, ready, onReady);
        ST.AudioManager.PlaySound("Swing1", isForced: true);
        FallingImage.Drop(picture, poof);
    }

    /// <summary>Shows the page below a title with the names of the mode and the level.</summary>
    public static void Appear(CanvasGroup page, string mode, int level, Button ready, Action onReady)
    {
        var title = ST.ContentManager.InstantiatePrefabNonAsync("EternalRiftTitle", parent: ST.UIManager.OverlayCanvasRect)!.Get<AnimatedTitle>()!;
        title.SetText(0, mode);
        title.SetText(1, ST.Text("level_x", level));
        title.PlayIn();
        Appear(page, ready, () =>
        {
            title.PlayOut();
            title.Object.Destroy(1.4);
            onReady();
        });
    }

    private static void Appear(CanvasGroup page, Button ready, Action onReady)
    {
        page.TweenAlpha(1, 0.5).From(0).RealTime();
        ready.Transform.TweenScale(1, 0.5).From(0.25f).Delay(0.25).Ease(Ease.OutBack).RealTime();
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
