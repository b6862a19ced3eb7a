using System.Numerics;

namespace Game;

// Where cut-out, text and finger stand.
public partial class TutorialManager
{
    private const float FingerSpeed = 10;
    private const float FingerFadeSpeed = 7;

    /// <summary>Distance that the text keeps from the edges of the screen, and what it is moved by beyond that.</summary>
    private const float ScreenMargin = 10, ScreenInset = 4;

    private void SnapActiveStepToCalculatedPosition()
    {
        if (activeTutorialSequence.Count == 0)
            return;
        var step = activeTutorialSequence[0];
        var place = step.GetPosition() + step.anchorPosOffset;
        var size = step.GetSize();
        focusArea.Size = size;
        focusArea.AnchoredPosition = place;
        focusAreaVisual.Rect.Insets = -step.light;
        dimmer.SetHole(focusArea, step.light);
        var half = size / 2;
        var (offset, pivot, align) = step.textPlacement switch
        {
            TextPlacement.Above => (new Vector2(0, half.Y + 50), new Vector2(0.5f, 0), TextAlign.Bottom),
            TextPlacement.Below => (new Vector2(0, -(half.Y + 50)), new Vector2(0.5f, 1), TextAlign.Top),
            TextPlacement.Left => (new Vector2(-(half.X + 20), 0), new Vector2(1, 0.5f), TextAlign.Right),
            TextPlacement.Right => (new Vector2(half.X + 20, 0), new Vector2(0, 0.5f), TextAlign.Left),
            _ => throw new ArgumentOutOfRangeException(nameof(step.textPlacement)),
        };
        var text = title.Rect;
        text.Pivot = pivot;
        text.AnchoredPosition = place + offset;
        title.Align = align;
        bool pointsUp = step.textPlacement == TextPlacement.Above;
        var tip = place + new Vector2(25, pointsUp ? -(half.Y + 100) : half.Y + 100);
        float share = Math.Clamp(Time.Step * FingerSpeed, 0, 1);
        text.Width = float.Lerp(text.Width, step.textWidth, share);
        finger.AnchoredPosition = Vector2.Lerp(finger.AnchoredPosition, tip, share);
        finger.LocalEulerAngles = Vector3.Lerp(finger.LocalEulerAngles, new(0, 0, pointsUp ? 0 : 180), share);
        fingerImage.Color = Color.Lerp(fingerImage.Color, Color.White.WithAlpha(step.fingerAlpha), Math.Clamp(Time.Step * FingerFadeSpeed, 0, 1));
    }

    private void KeepTextWithinTheScreen()
    {
        var screen = ST.UIManager.GetSize();
        var half = title.Rect.Size / 2 + new Vector2(ScreenMargin);
        var place = AnchoredPositionToLocal();
        title.Rect.AnchoredPosition = LocalToAnchoredPosition(new(Held(place.X, half.X, screen.X), Held(place.Y, half.Y, screen.Y)));

        static float Held(float at, float half, float end) =>
            at + half > end ? end - half - ScreenInset
            : at - half < 0 ? half + ScreenInset
            : at;
    }

    /// <summary>The text's place, counted from the lower left corner of the screen.</summary>
    private Vector2 AnchoredPositionToLocal() => title.Rect.AnchoredPosition + TextOrigin;

    private Vector2 LocalToAnchoredPosition(Vector2 localPosition) => localPosition - TextOrigin;

    private Vector2 TextOrigin
    {
        get
        {
            var rect = title.Rect;
            return ST.UIManager.GetSize() * (rect.AnchorMin + (rect.AnchorMax - rect.AnchorMin) / 2);
        }
    }
}
