using System.Numerics;

namespace Game;

// Positions of the cut-out, the text and the finger.
public partial class TutorialManager
{
    private const float FingerSpeed = 10;
    private const float FingerFadeSpeed = 7;
    private const float FingerLength = 230;
    private const float SignSize = 110;

    /// <summary>Distance that the text keeps from the edges of the screen, and the additional distance if it had to be moved there.</summary>
    private const float ScreenMargin = 10, ScreenInset = 4;

    /// <summary>Half the width of the hero on the screen, and the distance between his feet and a text below them.</summary>
    private const float HeroHalfWidth = 60, FeetDistance = 50;

    private const float HeroHeight = 2;

    /// <summary>Distance between the cut-out and a text next to it.</summary>
    private const float SideDistance = 20;

    /// <summary>Difference between the size of the note and that of its text.</summary>
    private static readonly Vector2 notePadding = new(64, 40);

    /// <summary>Replaces the finger in steps that don't ask for a click.</summary>
    private static readonly Sprite sign = Sprite.Icon("ChevronDoubleUp:gold");

    /// <summary>The finger's image, position and size in the template.</summary>
    private (Sprite? Picture, Vector2 Position, Vector2 Size) fingerDefaults;

    /// <summary>Shows the finger if the player should click the target, and otherwise a neutral sign.</summary>
    private void SetFingerImage(TutorialData step)
    {
        var picture = fingerImage.Rect;
        if (fingerDefaults.Picture is null)
            fingerDefaults = (fingerImage.Sprite, picture.AnchoredPosition, picture.Size);
        (fingerImage.Sprite, picture.AnchoredPosition, picture.Size) = step.WantsClick ? fingerDefaults : (sign, Vector2.Zero, new(SignSize));
    }

    private void SnapActiveStepToCalculatedPosition()
    {
        if (activeTutorialSequence.Count == 0)
            return;
        var step = activeTutorialSequence[0];
        var position = step.GetPosition() + step.anchorPosOffset;
        var size = step.GetSize();
        focusArea.Size = size;
        focusArea.AnchoredPosition = position;
        var half = size / 2;
        // Targets in the world get a round cut-out. For other targets, the bright area is limited so that its edge stays on the screen.
        bool isOfWorld = step.targetType == TutorialTargetType.TransformWorld;
        var light = isOfWorld ? step.light : Vector4.Min(step.light, SpaceAround(position, half));
        focusAreaVisual.Rect.Insets = -light;
        focusAreaVisual.cornerRadius = isOfWorld ? 1000 : 36;
        dimmer.SetHole(focusArea, light, focusAreaVisual.cornerRadius);
        // The note immediately has the size of the complete text. Otherwise it would move while the text is being written.
        float textWidth = MathF.Min(title.PreferredWidth + 1, step.textWidth);
        note.Size = new Vector2(textWidth, title.HeightFor(textWidth)) + notePadding;
        var space = SpaceAround(position, half);
        var side = step.textPlacement;
        if (side == TextPlacement.Right && space.Z < note.Size.X + SideDistance && space.X > space.Z)
            side = TextPlacement.Left;
        var (offset, pivot) = side switch
        {
            TextPlacement.Above => (new Vector2(0, half.Y + 50), new Vector2(0.5f, 0)),
            TextPlacement.Below => (new Vector2(0, -(half.Y + 50)), new Vector2(0.5f, 1)),
            TextPlacement.Left => (new Vector2(-(half.X + SideDistance), 0), new Vector2(1, 0.5f)),
            TextPlacement.Right => (new Vector2(half.X + SideDistance, 0), new Vector2(0, 0.5f)),
            _ => throw new ArgumentOutOfRangeException(nameof(step.textPlacement)),
        };
        // If there is no space for the text below the target, it appears above the target and the finger.
        if (step.textPlacement == TextPlacement.Below && space.W < note.Size.Y && space.Y > FingerLength + note.Size.Y)
        {
            offset = new(0, half.Y + 1.2f * FingerLength);
            pivot = new(0.5f, 0);
        }
        // The finger points from below if it fits there, because what is above a button usually explains it. The text is below the finger or next to it.
        bool isBelow = !isOfWorld && step.WantsClick && step.textPlacement == TextPlacement.Below && space.W > 1.2f * FingerLength;
        if (isBelow)
            (offset, pivot) = space.W > 1.2f * FingerLength + note.Size.Y
                ? (new Vector2(0, -(half.Y + 1.2f * FingerLength)), new Vector2(0.5f, 1))
                : (new(FingerLength / 2, -(half.Y + 0.7f * FingerLength)), new(0, 0.5f));
        note.Pivot = pivot;
        note.AnchoredPosition = position + offset;
        if (isOfWorld && step.textPlacement == TextPlacement.Below)
            KeepTextOffTheHero();
        // Otherwise the finger points down from above, unless the text is there or the finger wouldn't fit.
        bool pointsUp = isBelow || step.textPlacement == TextPlacement.Above || step.textPlacement != TextPlacement.Below && space.Y < FingerLength;
        var tip = position + new Vector2(25, pointsUp ? -(half.Y + 100) : half.Y + 100);
        // In a short window, the finger covers part of the target instead of leaving the screen.
        float lowest = FingerLength / 2 - ST.UIManager.GetSize().Y / 2;
        if (pointsUp && tip.Y < lowest && position.Y - FingerLength / 2 > lowest)
            tip.Y = lowest;
        float share = Math.Clamp(Time.Step * FingerSpeed, 0, 1);
        finger.AnchoredPosition = Vector2.Lerp(finger.AnchoredPosition, tip, share);
        finger.LocalEulerAngles = Vector3.Lerp(finger.LocalEulerAngles, new(0, 0, pointsUp ? 0 : 180), share);
        fingerImage.Color = Color.Lerp(fingerImage.Color, Color.White.WithAlpha(step.fingerAlpha), Math.Clamp(Time.Step * FingerFadeSpeed, 0, 1));
    }

    /// <summary>If the text would cover the hero, moves it below his feet.</summary>
    private void KeepTextOffTheHero()
    {
        if (ST.Hero is not { } hero)
            return;
        var position = hero.Transform.Position;
        var feet = TutorialData.FromWorld(position);
        float head = TutorialData.FromWorld(position + HeroHeight * Vector3.UnitY).Y;
        float top = note.AnchoredPosition.Y + (1 - note.Pivot.Y) * note.Size.Y;
        bool isBeside = MathF.Abs(note.AnchoredPosition.X - feet.X) > note.Size.X / 2 + HeroHalfWidth;
        if (!isBeside && top > feet.Y - FeetDistance && top - note.Size.Y < head)
            (note.Pivot, note.AnchoredPosition) = (new(0.5f, 1), new(note.AnchoredPosition.X, feet.Y - FeetDistance));
    }

    /// <summary>Returns the distances from the sides of a rectangle to the edges of the screen: left, top, right, bottom.</summary>
    private static Vector4 SpaceAround(Vector2 center, Vector2 half)
    {
        var edge = ST.UIManager.GetSize() / 2 - half - new Vector2(ScreenMargin);
        return new(edge.X + center.X, edge.Y - center.Y, edge.X - center.X, edge.Y + center.Y);
    }

    private void KeepTextWithinTheScreen()
    {
        var screen = ST.UIManager.GetSize();
        var half = note.Size / 2 + new Vector2(ScreenMargin);
        // The sign at the lower right corner extends beyond the note.
        var sign = activeTutorialSequence is [{ ShowsContinueSign: true }, ..] ? ((RectTransform)continueSign.Transform).Size / 2 : default;
        // Offset between the note's position and its center, measured from the corner of the screen.
        var shift = note.Size * (new Vector2(0.5f) - note.Pivot) + screen / 2;
        var center = note.AnchoredPosition + shift;
        note.AnchoredPosition = new Vector2(Clamped(center.X, half.X, 0, screen.X - sign.X), Clamped(center.Y, half.Y, sign.Y, screen.Y)) - shift;

        static float Clamped(float at, float half, float start, float end) =>
            at + half > end ? end - half - ScreenInset
            : at - half < start ? start + half + ScreenInset
            : at;
    }
}
