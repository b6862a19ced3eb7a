using System.Numerics;

namespace Game;

/// <summary>Not used by the game.</summary>
public static class MathUtil
{
    /// <summary>Returns the point on the unit circle at an angle in degrees.</summary>
    public static Vector2 AngularPos(float angle)
    {
        var (sin, cos) = MathF.SinCos(angle * MathF.PI / 180);
        return new(cos, sin);
    }

    /// <summary>Returns cell <paramref name="i"/> of a square spiral around the origin. -1 returns the origin itself.</summary>
    public static Vector2 SpiralPos(int i)
    {
        if (i == -1)
            return Vector2.Zero;
        float n = i + 1;
        float ring = MathF.Floor((MathF.Sqrt(n) - 1) / 2) + 1;
        float edge = 2 * ring;
        float ringPosition = (n - 4 * ring * (ring - 1)) % (8 * ring);
        return MathF.Floor(ringPosition / edge) switch
        {
            0 => new(ringPosition - ring, -ring),
            1 => new(ring, ringPosition % edge - ring),
            2 => new(ring - ringPosition % edge, ring),
            _ => new(-ring, ring - ringPosition % edge),
        };
    }
}
