using System.Numerics;

namespace Game;

// Where cut-out, text and finger stand.
public partial class TutorialManager
{
    private const float FingerSpeed = 10;
    private const float FingerFadeSpeed = 7;
    private const float FingerLength = 230;
    private const float SignSize = 110;

    /// <summary>Distance that the text keeps from the edges of the screen, and what it is moved by beyond that.</summary>
    private const float ScreenMargin = 10, ScreenInset = 4;

    /// <summary>Half his width, and what lies between his feet and words below them.</summary>
    private const float HeroHalfWidth = 60, UnderFeet = 50;

    private const float HeroHeight = 2;

    private const float BesideLight = 20;

    /// <summary>Room between the words and the edge of their paper.</summary>
    private static readonly Vector2 notePadding = new(64, 40);

    /// <summary>Stands in the hand's place where nothing is to be touched.</summary>
    private static readonly Sprite sign = Sprite.Icon("ChevronDoubleUp:gold");

    /// <summary>As the template shows it.</summary>
    private (Sprite? Picture, Vector2 Place, Vector2 Size) hand;

    /// <summary>A hand always means "touch this"; what one only looks at is shown by a sign.</summary>
    private void Dress(TutorialData step)
    {
        var picture = fingerImage.Rect;
        if (hand.Picture is null)
            hand = (fingerImage.Sprite, picture.AnchoredPosition, picture.Size);
        (fingerImage.Sprite, picture.AnchoredPosition, picture.Size) = step.WantsTouch ? hand : (sign, Vector2.Zero, new(SignSize));
    }

    private void SnapActiveStepToCalculatedPosition()
    {
        if (activeTutorialSequence.Count == 0)
            return;
        var step = activeTutorialSequence[0];
        var place = step.GetPosition() + step.anchorPosOffset;
        var size = step.GetSize();
        focusArea.Size = size;
        focusArea.AnchoredPosition = place;
        var half = size / 2;
        // Things of the world stand in a round light; what lies at the edge of the screen has its whole ring on it.
        bool isOfWorld = step.targetType == TutorialTargetType.TransformWorld;
        var light = isOfWorld ? step.light : Vector4.Min(step.light, RoomAround(place, half));
        focusAreaVisual.Rect.Insets = -light;
        focusAreaVisual.cornerRadius = isOfWorld ? 1000 : 36;
        dimmer.SetHole(focusArea, light, focusAreaVisual.cornerRadius);
        // As large as the finished sentence: nothing jumps while it is being written.
        float textWidth = MathF.Min(title.PreferredWidth + 1, step.textWidth);
        note.Size = new Vector2(textWidth, title.HeightFor(textWidth)) + notePadding;
        var room = RoomAround(place, half);
        var side = step.textPlacement;
        if (side == TextPlacement.Right && room.Z < note.Size.X + BesideLight && room.X > room.Z)
            side = TextPlacement.Left;
        var (offset, pivot) = side switch
        {
            TextPlacement.Above => (new Vector2(0, half.Y + 50), new Vector2(0.5f, 0)),
            TextPlacement.Below => (new Vector2(0, -(half.Y + 50)), new Vector2(0.5f, 1)),
            TextPlacement.Left => (new Vector2(-(half.X + BesideLight), 0), new Vector2(1, 0.5f)),
            TextPlacement.Right => (new Vector2(half.X + BesideLight, 0), new Vector2(0, 0.5f)),
            _ => throw new ArgumentOutOfRangeException(nameof(step.textPlacement)),
        };
        // What lies at the lower edge would be covered by its own words: they stand over the finger.
        if (step.textPlacement == TextPlacement.Below && room.W < note.Size.Y && room.Y > FingerLength + note.Size.Y)
            (offset, pivot) = (new(0, half.Y + 1.2f * FingerLength), new(0.5f, 0));
        // At the upper edge the hand would be out of the window: it points from below, over the words.
        bool isUnderEdge = !isOfWorld && step.WantsTouch && step.textPlacement == TextPlacement.Below
            && room.Y < 100 + FingerLength / 2 && room.W > 1.2f * FingerLength + note.Size.Y;
        if (isUnderEdge)
            (offset, pivot) = (new(0, -(half.Y + 1.2f * FingerLength)), new(0.5f, 1));
        note.Pivot = pivot;
        note.AnchoredPosition = place + offset;
        if (isOfWorld && step.textPlacement == TextPlacement.Below)
            KeepTextOffTheHero();
        // From above unless the text stands there, or the screen ends.
        bool pointsUp = isUnderEdge || step.textPlacement == TextPlacement.Above || step.textPlacement != TextPlacement.Below && room.Y < FingerLength;
        var tip = place + new Vector2(25, pointsUp ? -(half.Y + 100) : half.Y + 100);
        // In a low window it reaches into the light rather than out of the screen.
        float lowest = FingerLength / 2 - ST.UIManager.GetSize().Y / 2;
        if (pointsUp && tip.Y < lowest && place.Y - FingerLength / 2 > lowest)
            tip.Y = lowest;
        float share = Math.Clamp(Time.Step * FingerSpeed, 0, 1);
        finger.AnchoredPosition = Vector2.Lerp(finger.AnchoredPosition, tip, share);
        finger.LocalEulerAngles = Vector3.Lerp(finger.LocalEulerAngles, new(0, 0, pointsUp ? 0 : 180), share);
        fingerImage.Color = Color.Lerp(fingerImage.Color, Color.White.WithAlpha(step.fingerAlpha), Math.Clamp(Time.Step * FingerFadeSpeed, 0, 1));
    }

    /// <summary>Words under something behind him stand below his feet, not on his face.</summary>
    private void KeepTextOffTheHero()
    {
        if (ST.Hero is not { } hero)
            return;
        var stands = hero.Transform.Position;
        var feet = TutorialData.FromWorld(stands);
        float head = TutorialData.FromWorld(stands + HeroHeight * Vector3.UnitY).Y;
        float top = note.AnchoredPosition.Y + (1 - note.Pivot.Y) * note.Size.Y;
        bool isBeside = MathF.Abs(note.AnchoredPosition.X - feet.X) > note.Size.X / 2 + HeroHalfWidth;
        if (!isBeside && top > feet.Y - UnderFeet && top - note.Size.Y < head)
            (note.Pivot, note.AnchoredPosition) = (new(0.5f, 1), new(note.AnchoredPosition.X, feet.Y - UnderFeet));
    }

    /// <summary>From a rectangle to the edges of the screen: left, top, right, bottom.</summary>
    private static Vector4 RoomAround(Vector2 middle, Vector2 half)
    {
        var edge = ST.UIManager.GetSize() / 2 - half - new Vector2(ScreenMargin);
        return new(edge.X + middle.X, edge.Y - middle.Y, edge.X - middle.X, edge.Y + middle.Y);
    }

    private void KeepTextWithinTheScreen()
    {
        var screen = ST.UIManager.GetSize();
        var half = note.Size / 2 + new Vector2(ScreenMargin);
        // From the pivot to the middle, and from the middle of the screen to its corner.
        var shift = note.Size * (new Vector2(0.5f) - note.Pivot) + screen / 2;
        var middle = note.AnchoredPosition + shift;
        note.AnchoredPosition = new Vector2(Held(middle.X, half.X, screen.X), Held(middle.Y, half.Y, screen.Y)) - shift;

        static float Held(float at, float half, float end) =>
            at + half > end ? end - half - ScreenInset
            : at - half < 0 ? half + ScreenInset
            : at;
    }
}
