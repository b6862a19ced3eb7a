using System.Numerics;

namespace Game;

/// <summary>Shows the name of a button or switch without text while the mouse is over it.</summary>
public sealed class MouseHint : Component
{
    private const float Delay = 0.35f, Gap = 8, Margins = 48;

    public RectTransform sign = null!;
    public Label words = null!;
    private Control? over;
    private double since;

    protected override void Frame()
    {
        // Don't compare with `!=`, because it considers a destroyed control equal to null.
        if (!ReferenceEquals(MouseLight.Over, over) || Pointer.WasPressed)
        {
            // After a click, don't show the name until the mouse has moved to another control.
            over = MouseLight.Over;
            since = Pointer.WasPressed ? double.MaxValue : Time.RealNow;
            sign.Object.Active = false;
        }
        if (sign.Object.Active || over is not { Hint.Length: > 0 } control || Time.RealNow < since + Delay)
            return;
        words.TextKey = control.Hint;
        sign.Object.Active = true;
        sign.Width = words.PreferredWidth + Margins;
        var area = control.Rect.ScreenArea;
        var canvas = (RectTransform)Transform;
        var position = canvas.FromScreen(new(area.Center.X, area.Y + area.Height)) + new Vector2(0, Gap);
        if (control.HintIsBelow || position.Y + sign.Height > canvas.Size.Y / 2)
            position.Y = canvas.FromScreen(new(area.Center.X, area.Y)).Y - Gap - sign.Height;
        sign.AnchoredPosition = position;
        UIManager.KeepWithin(canvas.Size, sign, Gap, allowance: 0);
    }
}
