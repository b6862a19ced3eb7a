using System.Numerics;

namespace Game;

/// <summary>
/// The part of the screen that health bars and damage numbers leave free during a fight, so that players always see the hero. All values are measured in
/// units along the camera's right and up axes.
/// </summary>
internal static class HeroSpace
{
    /// <summary>Half the width and height of the space.</summary>
    public static readonly Vector2 HalfSize = new(0.6f, 1);

    /// <summary>Height of the center above the hero's feet, or above his saddle.</summary>
    private const float CenterHeight = 1.1f;

    /// <summary>Returns the center of the space, or null if the hero isn't fighting.</summary>
    public static Vector2? Center(Transform camera) =>
        ST.Hero is { isDead: false, inCombat: true } hero && hero.Transform.Position + Vector3.UnitY * (CenterHeight + CameraRig.HeroLift) is var middle
            ? new(Vector3.Dot(middle, camera.Right), Vector3.Dot(middle, camera.Up))
            : null;

    /// <summary>Returns the shortest way out of the space for a bar or number, or zero if it is outside.</summary>
    /// <param name="offset">Its offset from the center.</param>
    /// <param name="half">Half its size.</param>
    /// <param name="canSink">Whether it can move below the hero, where the numbers of his own damage are.</param>
    public static Vector2 WayOut(Vector2 offset, Vector2 half, bool canSink = true)
    {
        var overlap = half + HalfSize - Vector2.Abs(offset);
        return overlap.X <= 0 || overlap.Y <= 0 ? default
            : overlap.X < overlap.Y || offset.Y < 0 && !canSink ? new(offset.X < 0 ? -overlap.X : overlap.X, 0)
            : new(0, offset.Y < 0 ? -overlap.Y : overlap.Y);
    }

    /// <summary>Returns the opacity of a number, from 0 to 1. A number that is still in the space is hardly visible.</summary>
    /// <param name="offset">Its offset from the center.</param>
    /// <param name="half">Half its size.</param>
    public static float OpacityOf(Vector2 offset, Vector2 half)
    {
        const float minOpacity = 0.15f, borderWidth = 0.3f;
        var distance = Vector2.Abs(offset) - half - HalfSize;
        return Maths.Lerp(minOpacity, 1, Maths.Clamp01(1 + MathF.Max(distance.X, distance.Y) / borderWidth));
    }
}
