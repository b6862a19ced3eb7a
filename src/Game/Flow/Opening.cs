using System.Numerics;

namespace Game;

/// <summary>The outline of a lesson's cut-out, and all lines around it: a rectangle with round corners, or nearly a circle.</summary>
internal readonly struct Opening(Rect hole, float cornerRadius)
{
    private const int CornerParts = 10;

    /// <summary>The last one closes the line.</summary>
    public const int Points = 4 * (CornerParts + 1) + 1;

    private readonly float radius = MathF.Min(cornerRadius, MathF.Min(hole.Width, hole.Height) / 2);

    /// <param name="distance">From the edge outwards.</param>
    public Vector2 At(int point, float distance)
    {
        int corner = point / (CornerParts + 1) % 4;
        var (sin, cos) = MathF.SinCos((corner + point % (CornerParts + 1) / (float)CornerParts) * MathF.PI / 2);
        var side = new Vector2(corner is 0 or 3 ? 1 : -1, corner is 0 or 1 ? 1 : -1);
        return hole.Center + (new Vector2(hole.Width, hole.Height) / 2 - new Vector2(radius)) * side + new Vector2(cos, sin) * (radius + distance);
    }
}
