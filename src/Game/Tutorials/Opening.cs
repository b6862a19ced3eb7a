using System.Numerics;

namespace Game;

/// <summary>
/// Calculates the outline of a tutorial's cut-out and parallel lines around it. The shape is a rectangle with rounded corners, or nearly a circle.
/// </summary>
internal readonly struct Opening(Rect hole, float cornerRadius)
{
    private const int CornerParts = 10;

    /// <summary>Number of points on each line. The last one is the same as the first.</summary>
    public const int Points = 4 * (CornerParts + 1) + 1;

    private readonly float radius = MathF.Min(cornerRadius, MathF.Min(hole.Width, hole.Height) / 2);

    /// <param name="distance">Distance from the edge of the cut-out. Positive values are outside.</param>
    public Vector2 At(int point, float distance)
    {
        int corner = point / (CornerParts + 1) % 4;
        var (sin, cos) = MathF.SinCos((corner + point % (CornerParts + 1) / (float)CornerParts) * MathF.PI / 2);
        var side = new Vector2(corner is 0 or 3 ? 1 : -1, corner is 0 or 1 ? 1 : -1);
        return hole.Center + (new Vector2(hole.Width, hole.Height) / 2 - new Vector2(radius)) * side + new Vector2(cos, sin) * (radius + distance);
    }
}
