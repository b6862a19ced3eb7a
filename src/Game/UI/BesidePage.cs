namespace Game;

/// <summary>The dusk beside a page. A click there does what Escape does. As long as a page is open, header and footer are as wide as it.</summary>
public sealed partial class BesidePage : FollowsWindow, IClickHandler
{
    private RectTransform Page => (RectTransform)Transform.Parent!;

    void IClickHandler.Clicked(PointerEvent e) => ST.UIManager.GoBack();

    protected override void Activated()
    {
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
