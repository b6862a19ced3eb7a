namespace Game;

/// <summary>
/// Darkens the world on both sides of a page. A click there does the same as Escape. While the page is open, the hero can't be attacked, and the header and
/// footer are as wide as the page.
/// </summary>
public sealed class BesidePage : FollowsWindow, IClickHandler
{
    public SceneObject left = null!, right = null!;

    private RectTransform Page => (RectTransform)Transform.Parent!;

    void IClickHandler.Clicked(PointerEvent e) => ST.UIManager.GoBack();

    /// <summary>Hides the dark sides. Call this when the page starts to slide out. Otherwise they would cover the next page until this page is gone.</summary>
    public void HideSides() => left.Active = right.Active = false;

    /// <summary>
    /// Fades in the dark sides. Call this when the page starts to slide in. Otherwise they would cover the previous page while it slides out.
    /// </summary>
    public void FadeIn(float seconds)
    {
        foreach (var side in new[] { left, right })
            side.Get<Image>()!.TweenAlpha(1, seconds).From(0).Ease(Ease.InQuad);
    }

    protected override void Activated()
    {
        left.Active = right.Active = true;
        if (ST.UIManager.OrNull() is { } ui)
        {
            ui.openPages.Add(Page);
            // The sides disappear before a page has slid out, and the hero can act again from then on.
            ui.coveredByWindow.While(left.Get<Image>()!);
        }
        base.Activated();
    }

    protected override void Deactivated()
    {
        ST.UIManager.OrNull()?.openPages.Remove(Page);
        Follow();
    }

    protected override void Follow() => ST.UIManager.OrNull()?.FitBars();
}
