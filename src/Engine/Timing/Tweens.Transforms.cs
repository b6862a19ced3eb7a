using System.Numerics;

namespace Engine;

public enum TurnMode : byte
{
    /// <summary>Rotates each angle in the shorter direction.</summary>
    Shortest,

    /// <summary>Uses the angles as given, even above 360 degrees.</summary>
    Literal,

    /// <summary>Adds the angles to the current rotation.</summary>
    Added,
}

/// <summary>Tweens for position, rotation and scale.</summary>
public static class TransformTweens
{
    public static Tween TweenPosition(this Transform t, Vector3 to, double seconds) =>
        Tweens.Make(t, t, static o => ((Transform)o).Position, static (o, v) => ((Transform)o).Position = v.Vector3, to, seconds);

    public static Tween TweenY(this Transform t, float to, double seconds) =>
        Tweens.Make(
            t, t, static o => ((Transform)o).Position.Y, static (o, v) => ((Transform)o).Position = ((Transform)o).Position.WithY(v.Float), to, seconds);

    public static Tween TweenLocalPosition(this Transform t, Vector3 to, double seconds) =>
        Tweens.Make(t, t, static o => ((Transform)o).LocalPosition, static (o, v) => ((Transform)o).LocalPosition = v.Vector3, to, seconds);

    public static Tween TweenLocalX(this Transform t, float to, double seconds) =>
        Tweens.Make(
            t, t, static o => ((Transform)o).LocalPosition.X,
            static (o, v) => ((Transform)o).LocalPosition = ((Transform)o).LocalPosition.WithX(v.Float), to, seconds);

    public static Tween TweenLocalY(this Transform t, float to, double seconds) =>
        Tweens.Make(
            t, t, static o => ((Transform)o).LocalPosition.Y,
            static (o, v) => ((Transform)o).LocalPosition = ((Transform)o).LocalPosition.WithY(v.Float), to, seconds);

    public static Tween TweenLocalZ(this Transform t, float to, double seconds) =>
        Tweens.Make(
            t, t, static o => ((Transform)o).LocalPosition.Z,
            static (o, v) => ((Transform)o).LocalPosition = ((Transform)o).LocalPosition.WithZ(v.Float), to, seconds);

    public static Tween TweenScale(this Transform t, Vector3 to, double seconds) =>
        Tweens.Make(t, t, static o => ((Transform)o).LocalScale, static (o, v) => ((Transform)o).LocalScale = v.Vector3, to, seconds);

    public static Tween TweenScale(this Transform t, float to, double seconds) => t.TweenScale(new Vector3(to), seconds);

    public static Tween TweenScaleX(this Transform t, float to, double seconds) =>
        Tweens.Make(
            t, t, static o => ((Transform)o).LocalScale.X, static (o, v) => ((Transform)o).LocalScale = ((Transform)o).LocalScale.WithX(v.Float), to, seconds);

    public static Tween TweenScaleY(this Transform t, float to, double seconds) =>
        Tweens.Make(
            t, t, static o => ((Transform)o).LocalScale.Y, static (o, v) => ((Transform)o).LocalScale = ((Transform)o).LocalScale.WithY(v.Float), to, seconds);

    public static Tween TweenScaleZ(this Transform t, float to, double seconds) =>
        Tweens.Make(
            t, t, static o => ((Transform)o).LocalScale.Z, static (o, v) => ((Transform)o).LocalScale = ((Transform)o).LocalScale.WithZ(v.Float), to, seconds);

    public static Tween TweenRotation(this Transform t, Quaternion to, double seconds) =>
        Tweens.Turn(t, t, static o => ((Transform)o).Rotation, static (o, v) => ((Transform)o).Rotation = v.Quaternion, to, seconds);

    public static Tween TweenLocalRotation(this Transform t, Quaternion to, double seconds) =>
        Tweens.Turn(t, t, static o => ((Transform)o).LocalRotation, static (o, v) => ((Transform)o).LocalRotation = v.Quaternion, to, seconds);

    /// <param name="degrees">Pitch, yaw and roll.</param>
    public static Tween TweenRotation(this Transform t, Vector3 degrees, double seconds, TurnMode mode = TurnMode.Shortest) =>
        mode == TurnMode.Added
            ? Added(t, degrees, seconds, static t => t.Rotation, static (t, q) => t.Rotation = q)
            : Angles(
                Tweens.Make(t, t, static o => ((Transform)o).EulerAngles, static (o, v) => ((Transform)o).EulerAngles = v.Vector3, degrees, seconds), mode);

    /// <inheritdoc cref="TweenRotation(Transform, Vector3, double, TurnMode)"/>
    public static Tween TweenLocalRotation(this Transform t, Vector3 degrees, double seconds, TurnMode mode = TurnMode.Shortest) =>
        mode == TurnMode.Added
            ? Added(t, degrees, seconds, static t => t.LocalRotation, static (t, q) => t.LocalRotation = q)
            : Angles(
                Tweens.Make(t, t, static o => ((Transform)o).LocalEulerAngles, static (o, v) => ((Transform)o).LocalEulerAngles = v.Vector3, degrees, seconds),
                mode);

    private static Tween Angles(Tween tween, TurnMode mode)
    {
        ((ValueMotion)tween.Live!).TakesShortestRotation = mode == TurnMode.Shortest;
        return tween;
    }

    private static Tween Added(Transform t, Vector3 degrees, double seconds, Func<Transform, Quaternion> get, Action<Transform, Quaternion> set)
    {
        Quaternion? start = null;
        return Tweens.Progress(t, seconds, progress => set(t, (start ??= get(t)) * Rotations.FromEuler(degrees * progress)));
    }

    /// <summary>Moves the object to a point in another object's local space. The destination moves along with the other object.</summary>
    public static Tween TweenFollow(this Transform t, Transform other, Vector3 localPoint, double seconds)
    {
        Vector3? start = null;
        return Tweens.Progress(t, seconds, progress =>
        {
            start ??= t.Position;
            if (other.Alive())
                t.Position = start.Value + (other.Point(localPoint) - start.Value) * progress;
        });
    }

    public static Tween TweenAnchored(this RectTransform t, Vector2 to, double seconds) =>
        Tweens.Make(t, t, static o => ((RectTransform)o).AnchoredPosition, static (o, v) => ((RectTransform)o).AnchoredPosition = v.Vector2, to, seconds);

    public static Tween TweenAnchoredX(this RectTransform t, float to, double seconds) =>
        Tweens.Make(t, t, static o => ((RectTransform)o).AnchoredPosition.X,
            static (o, v) => ((RectTransform)o).AnchoredPosition = new(v.Float, ((RectTransform)o).AnchoredPosition.Y), to, seconds);

    public static Tween TweenAnchoredY(this RectTransform t, float to, double seconds) =>
        Tweens.Make(t, t, static o => ((RectTransform)o).AnchoredPosition.Y,
            static (o, v) => ((RectTransform)o).AnchoredPosition = new(((RectTransform)o).AnchoredPosition.X, v.Float), to, seconds);

    /// <summary>Tweens <see cref="RectTransform.ExtraSize"/>.</summary>
    public static Tween TweenSize(this RectTransform t, Vector2 to, double seconds) =>
        Tweens.Make(t, t, static o => ((RectTransform)o).ExtraSize, static (o, v) => ((RectTransform)o).ExtraSize = v.Vector2, to, seconds);

    public static Tween TweenPosition(this Body body, Vector3 to, double seconds) =>
        Tweens.Make(body, body, static o => ((Body)o).Position, static (o, v) => ((Body)o).Position = v.Vector3, to, seconds);
}
