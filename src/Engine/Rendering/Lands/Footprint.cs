using System.Numerics;

namespace Engine;

/// <summary>Describes the area where a mesh touches the ground (in local space), the height of the mesh, and whether it is a plant.</summary>
internal readonly record struct Footprint(Vector2 Min, Vector2 Max, float Height, bool IsPlant, bool IsLow)
{
    /// <summary>Maximum height in units at which a part of a mesh counts as touching the ground.</summary>
    public const float Touching = 0.45f;

    private const float LowPlant = 0.6f, Tree = 2.5f, Flat = 0.5f, Wide = 3;

    public static Footprint? Of(Mesh mesh)
    {
        Vector2 min = new(float.MaxValue), max = new(float.MinValue);
        foreach (var corner in mesh.Positions)
            if (corner.Y < Touching)
                (min, max) = (Vector2.Min(min, new(corner.X, corner.Z)), Vector2.Max(max, new(corner.X, corner.Z)));
        bool grows = mesh.Sways?.Any(static sway => sway > 0) ?? false;
        return min.X > max.X ? null : new(min, max, mesh.Bounds.Max.Y, grows, grows && mesh.Paints!.Contains(Paint.Grass));
    }

    /// <summary>Returns the stamp that an upright object with this footprint leaves on the ground map.</summary>
    public GroundMap.Stamp Stamp(Vector2 at, float angle, float scale)
    {
        var (sin, cos) = MathF.SinCos(angle * MathF.PI / 180);
        Vector2 right = new Vector2(cos, -sin) * scale, forward = new Vector2(sin, cos) * scale, middle = (Min + Max) / 2;
        return Stamp(at + right * middle.X + forward * middle.Y, right * ((Max.X - Min.X) / 2), forward * ((Max.Y - Min.Y) / 2), Height * scale);
    }

    /// <param name="across">Vector from the center to the edge of the footprint along the mesh's x axis, in the terrain's space.</param>
    /// <param name="along">The same for the z axis.</param>
    public GroundMap.Stamp Stamp(Vector2 middle, Vector2 across, Vector2 along, float height)
    {
        bool isLow = IsLow && height < LowPlant * 1.6f;
        // Flat, wide objects are often round. Keep the shade below them, because its corners would be visible.
        float share = isLow ? 0.5f : height < Flat && across.Length() > Wide ? 0.66f : 0.9f;
        return new(middle, across * share, along * share, isLow ? 0.22f : 0.62f,
            isLow ? LowPlant : Math.Clamp(0.4f * height, 0.25f, 1.1f), IsPlant && height > Tree);
    }
}
