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

/// <summary>Tells the name of a button that has only a picture, while the mouse rests on it.</summary>
public sealed partial class MouseHint : Component
{
    private const float Delay = 0.35f, Gap = 8, Margins = 48;

    public RectTransform sign = null!;
    public Label words = null!;
    private Control? over;
    private double since;

    protected override void Frame()
    {
        if (MouseLight.Over != over || Pointer.WasPressed)
        {
            (over, since) = (MouseLight.Over, Time.RealNow);
            sign.Object.Active = false;
        }
        if (sign.Object.Active || over is not Button { Hint.Length: > 0 } button || Time.RealNow < since + Delay)
            return;
        words.TextKey = button.Hint;
        sign.Object.Active = true;
        sign.Width = words.PreferredWidth + Margins;
        var area = button.Rect.ScreenArea;
        var canvas = (RectTransform)Transform;
        sign.AnchoredPosition = canvas.FromScreen(new(area.Center.X, area.Y + area.Height)) + new System.Numerics.Vector2(0, Gap);
        ST.UIManager.KeepWithinScreen(sign, Gap);
    }
}
