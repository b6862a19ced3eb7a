namespace Game;

/// <summary>The dusk beside a page. A click there does what Escape does. As long as a page is open, header and footer are as wide as it.</summary>
public sealed partial class BesidePage : FollowsWindow, IClickHandler
{
    public SceneObject left = null!, right = null!;

    private RectTransform Page => (RectTransform)Transform.Parent!;

    void IClickHandler.Clicked(PointerEvent e) => ST.UIManager.GoBack();

    /// <summary>While its page slides out: its dusk would lie over what comes, until it is gone at once.</summary>
    public void MakeWay() => left.Active = right.Active = false;

    /// <summary>While its page slides in: all at once it would lie over the one that goes.</summary>
    public void FadeIn(float seconds)
    {
        foreach (var side in new[] { left, right })
            side.Get<Image>()!.TweenAlpha(1, seconds).From(0).Ease(Ease.InQuad);
    }

    protected override void Activated()
    {
        left.Active = right.Active = true;
        ST.UIManager.OrNull()?.openPages.Add(Page);
        base.Activated();
    }

    protected override void Deactivated()
    {
        base.Deactivated();
        ST.UIManager.OrNull()?.openPages.Remove(Page);
        Follow();
    }

    protected override void Follow() => ST.UIManager.OrNull()?.FitBars();
}
