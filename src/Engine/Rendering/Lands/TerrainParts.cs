using System.Numerics;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>A trodden way over the land, through points (x z) in the terrain's space. Without heights it takes the land as it is.</summary>
[Authored]
public sealed class TerrainPath
{
    /// <summary>For those who ask for it.</summary>
    public string name = "";

    public Vector2[] points = [];

    /// <summary>The points of a way with heights of its own, x z and height: the land comes to it.</summary>
    public Vector3[] route = [];

    public float width = 3;

    /// <summary>A clearing rather than a way: it looks like the land around it, and low plants may grow on it.</summary>
    public bool overgrown;

    /// <summary>Sand, snow or ash lies on it, whatever the land has.</summary>
    public bool drift;

    /// <summary>Laid with stones.</summary>
    public bool paved;
}

/// <summary>A hill, a plateau with steep sides, or a hollow (with a negative height).</summary>
[Authored]
public sealed class TerrainMound
{
    /// <summary>x z in the terrain's space.</summary>
    public Vector2 at;
    public float radius = 8;
    public float height = 2;

    /// <summary>Share of the radius that is level on top: near 1 the sides are cliffs.</summary>
    public float level = 0.2f;

    /// <summary>Share of the radius by which its rim wanders.</summary>
    public float rough;

    /// <summary>Sand, snow or ash lies on top.</summary>
    public bool drift;

    /// <summary>How much of its height there is at a place.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    internal float ShareAt(Vector2 place)
    {
        var from = place - at;
        float squared = from.LengthSquared(), most = radius * (1 + rough * 2);
        if (squared >= most * most)
            return 0;
        float reach = radius;
        if (rough > 0)
        {
            float angle = MathF.Atan2(from.Y, from.X), turn = at.X * 0.7f + at.Y * 0.3f;
            reach *= 1 + rough * (MathF.Sin(3 * angle + turn) + 0.6f * MathF.Sin(7 * angle - turn * 2) + 0.4f * MathF.Sin(13 * angle + turn * 3));
        }
        float part = MathF.Sqrt(squared) / reach;
        float down = part <= level ? 0 : MathF.Min(1, (part - level) / (1 - level));
        return 1 - down * down * (3 - 2 * down);
    }
}

/// <summary>Land that lies at another height: a terrace, a basin, a lake's bed. A later one is cut into those before it.</summary>
[Authored]
public sealed class TerrainShelf
{
    public float height;

    /// <summary>The slope around it, outside its outline; a negative one lies within.</summary>
    public float skirt = 10;

    /// <summary>Its corners in turn, x z in the terrain's space.</summary>
    public Vector2[] outline = [];

    /// <summary>A round one instead: its middle and radius.</summary>
    public Vector2 at;
    public float radius;

    /// <summary>Sand, snow or ash lies on it.</summary>
    public bool drift;

    /// <summary>How far a place lies outside, negative inside.</summary>
    internal float DistanceTo(Vector2 place) => radius > 0 ? Vector2.Distance(place, at) - radius : Outline.DistanceTo(outline, place);

    internal float ShareAt(float distance)
    {
        float down = skirt > 0 ? distance / skirt : 1 - distance / MathF.Min(skirt, -0.01f);
        return down <= 0 ? 1 : down >= 1 ? 0 : 1 - down * down * (3 - 2 * down);
    }
}

/// <summary>A region within the terrain that has colours and light of its own. Both go over into those around it.</summary>
[Authored]
public sealed class TerrainRegion
{
    /// <summary>Half the width over which it mixes with what lies around it.</summary>
    internal const float Border = 6;

    public Land land = Land.Parse(Land.Usual);

    /// <summary>Its corners in turn, x z in the terrain's space.</summary>
    public Vector2[] outline = [];

    /// <summary>Share of it that lies under sand, snow, ash or moss, in patches: its second colour.</summary>
    public float drift;

    /// <summary>Width of the patches; with 10 to 14 each picture shows some.</summary>
    public float driftSize = 22;

    internal float ShareAt(Vector2 place)
    {
        float part = Maths.Clamp01(0.5f - Outline.DistanceTo(outline, place) / (2 * Border));
        return part * part * (3 - 2 * part);
    }
}

/// <summary>A figure with corners, seen from above.</summary>
internal static class Outline
{
    /// <summary>Distance to its edge, negative inside.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public static float DistanceTo(Vector2[] corners, Vector2 place)
    {
        float nearest = float.MaxValue;
        bool isInside = false;
        for (int i = 0; i < corners.Length; i++)
        {
            Vector2 a = corners[i], b = corners[(i + 1) % corners.Length];
            nearest = MathF.Min(nearest, Terrain.DistanceTo(place, a, b));
            isInside ^= place.Y < a.Y != place.Y < b.Y && place.X < a.X + (place.Y - a.Y) * (b.X - a.X) / (b.Y - a.Y);
        }
        return isInside ? -nearest : nearest;
    }
}
