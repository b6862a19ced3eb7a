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

    /// <summary>Returns the opacity of a number, from 0 to 1. Numbers that move across the hero are hardly visible there.</summary>
    /// <param name="half">Half the size of the number.</param>
    public static float OpacityOf(Vector3 number, Vector2 half, Transform camera)
    {
        const float minOpacity = 0.15f, borderWidth = 0.3f;
        if (Center(camera) is not { } center)
            return 1;
        var distance = Vector2.Abs(new Vector2(Vector3.Dot(number, camera.Right), Vector3.Dot(number, camera.Up)) - center) - half - HalfSize;
        return Maths.Lerp(minOpacity, 1, Maths.Clamp01(1 + MathF.Max(distance.X, distance.Y) / borderWidth));
    }
}
