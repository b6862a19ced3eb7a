namespace Game;

/// <summary>Tells the name of a button or switch that has only a picture, while the mouse rests on it.</summary>
public sealed partial class MouseHint : Component
{
    private const float Delay = 0.35f, Gap = 8, Margins = 48;

    public RectTransform sign = null!;
    public Label words = null!;
    private Control? over;
    private double since;

    protected override void Frame()
    {
        // Not by `!=`, for which a destroyed button equals none.
        if (!ReferenceEquals(MouseLight.Over, over) || Pointer.WasPressed)
        {
            (over, since) = (MouseLight.Over, Time.RealNow);
            sign.Object.Active = false;
        }
        if (sign.Object.Active || over is not { Hint.Length: > 0 } control || Time.RealNow < since + Delay)
            return;
        words.TextKey = control.Hint;
        sign.Object.Active = true;
        sign.Width = words.PreferredWidth + Margins;
        var area = control.Rect.ScreenArea;
        var canvas = (RectTransform)Transform;
        sign.AnchoredPosition = canvas.FromScreen(new(area.Center.X, area.Y + area.Height)) + new System.Numerics.Vector2(0, Gap);
        UIManager.KeepWithin(canvas.Size, sign, Gap, allowance: 0);
    }
}
