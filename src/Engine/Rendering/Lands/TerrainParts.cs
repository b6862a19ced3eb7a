using System.Numerics;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// A path on the terrain through points (x and z) in the terrain's space. Without a <see cref="route"/>, it follows the height of the ground.
/// </summary>
[Authored]
public sealed class TerrainPath
{
    /// <summary>Identifies the path for <see cref="Terrain.RoadOf"/>.</summary>
    public string name = "";

    public Vector2[] points = [];

    /// <summary>Points with heights: x, z and height. The ground adapts to them.</summary>
    public Vector3[] route = [];

    public float width = 3;

    /// <summary>Whether this is a clearing instead of a path. It looks like the surrounding ground, and low plants can grow on it.</summary>
    public bool overgrown;

    /// <summary>Whether the path is covered with the land's sand, snow or ash.</summary>
    public bool drift;

    /// <summary>Whether the path is paved with stones.</summary>
    public bool paved;
}

/// <summary>A hill, a plateau with steep sides, or a hollow (with a negative height).</summary>
[Authored]
public sealed class TerrainMound
{
    /// <summary>Center (x and z) in the terrain's space.</summary>
    public Vector2 at;
    public float radius = 8;
    public float height = 2;

    /// <summary>Fraction (0 to 1) of the radius that is level on top. If it is close to 1, the sides are cliffs.</summary>
    public float level = 0.2f;

    /// <summary>How irregular the edge is. 0 is a perfect circle.</summary>
    public float rough;

    /// <summary>Whether the top is covered with the land's sand, snow or ash.</summary>
    public bool drift;

    /// <summary>Returns how much of the mound's height applies at a position, from 0 to 1.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    internal float ShareAt(Vector2 position)
    {
        var from = position - at;
        float squared = from.LengthSquared(), maxRadius = radius * (1 + rough * 2);
        if (squared >= maxRadius * maxRadius)
            return 0;
        float edgeRadius = radius;
        if (rough > 0)
        {
            float angle = MathF.Atan2(from.Y, from.X), phase = at.X * 0.7f + at.Y * 0.3f;
            edgeRadius *= 1 + rough * (MathF.Sin(3 * angle + phase) + 0.6f * MathF.Sin(7 * angle - phase * 2) + 0.4f * MathF.Sin(13 * angle + phase * 3));
        }
        float progress = MathF.Sqrt(squared) / edgeRadius;
        float slopeProgress = progress <= level ? 0 : MathF.Min(1, (progress - level) / (1 - level));
        return 1 - slopeProgress * slopeProgress * (3 - 2 * slopeProgress);
    }
}

/// <summary>An area at a different height, such as a terrace, a basin or the bed of a lake. A later shelf overrides earlier ones.</summary>
[Authored]
public sealed class TerrainShelf
{
    public float height;

    /// <summary>Width in units of the slope around the outline. If negative, the slope is inside the outline.</summary>
    public float skirt = 10;

    /// <summary>Corners of the area (x and z) in the terrain's space, in order.</summary>
    public Vector2[] outline = [];

    /// <summary>Center and radius of a round shelf. If the radius is above 0, it replaces the outline.</summary>
    public Vector2 at;
    public float radius;

    /// <summary>Whether the shelf is covered with the land's sand, snow or ash.</summary>
    public bool drift;

    /// <summary>Returns the distance from a position to the edge of the shelf, negative inside.</summary>
    internal float DistanceTo(Vector2 position) => radius > 0 ? Vector2.Distance(position, at) - radius : Polygon.DistanceTo(outline, position);

    internal float ShareAt(float distance)
    {
        float slopeProgress = skirt > 0 ? distance / skirt : 1 - distance / MathF.Min(skirt, -0.01f);
        return slopeProgress <= 0 ? 1 : slopeProgress >= 1 ? 0 : 1 - slopeProgress * slopeProgress * (3 - 2 * slopeProgress);
    }
}

/// <summary>A region of the terrain with its own colors and light, which blend into those around it.</summary>
[Authored]
public sealed class TerrainRegion
{
    /// <summary>Half the width, in units, of the border where the region blends into its surroundings.</summary>
    internal const float Border = 6;

    public Land land = Land.Parse(Land.Usual);

    /// <summary>Corners of the region (x and z) in the terrain's space, in order.</summary>
    public Vector2[] outline = [];

    /// <summary>Fraction (0 to 1) of the region that is covered with patches of sand, snow, ash or moss.</summary>
    public float drift;

    /// <summary>Width of the patches in units. With 10 to 14, some are always in view.</summary>
    public float driftSize = 22;

    internal float ShareAt(Vector2 position)
    {
        float progress = Maths.Clamp01(0.5f - Polygon.DistanceTo(outline, position) / (2 * Border));
        return progress * progress * (3 - 2 * progress);
    }
}

/// <summary>Calculations for polygons on the ground.</summary>
internal static class Polygon
{
    /// <summary>Returns the distance from a position to the edge of a polygon, negative inside.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public static float DistanceTo(Vector2[] corners, Vector2 position)
    {
        float nearest = float.MaxValue;
        bool isInside = false;
        for (int i = 0; i < corners.Length; i++)
        {
            Vector2 a = corners[i], b = corners[(i + 1) % corners.Length];
            nearest = MathF.Min(nearest, Terrain.DistanceTo(position, a, b));
            isInside ^= position.Y < a.Y != position.Y < b.Y && position.X < a.X + (position.Y - a.Y) * (b.X - a.X) / (b.Y - a.Y);
        }
        return isInside ? -nearest : nearest;
    }
}
