using System.Numerics;

namespace Engine;

/// <summary>Fills the map of a ground that is laid of square tiles: a path leads from each to its neighbours on the same height, and higher ones shade it.</summary>
internal sealed class TileSurveyor
{
    private const float PathHalf = 0.72f, Shade = 0.72f, ShadeReach = 1.7f, Deep = -60;

    private static readonly (int X, int Z)[] sides = [(1, 0), (-1, 0), (0, 1), (0, -1)];

    private readonly float tile;
    private readonly Dictionary<(int X, int Z), float> tops = [];

    public TileSurveyor(IEnumerable<Vector3> middles, float tileSize)
    {
        tile = tileSize;
        Vector2 least = new(float.MaxValue), most = new(float.MinValue);
        foreach (var at in middles)
        {
            var cell = ((int)MathF.Round(at.X / tile), (int)MathF.Round(at.Z / tile));
            tops[cell] = MathF.Max(at.Y, tops.GetValueOrDefault(cell, float.MinValue));
            (least, most) = (Vector2.Min(least, new(at.X, at.Z)), Vector2.Max(most, new(at.X, at.Z)));
        }
        if (tops.Count == 0)
            (least, most) = (Vector2.Zero, Vector2.Zero);
        (Middle, Size) = ((least + most) / 2, most - least + new Vector2(tile * 3));
    }

    public Vector2 Middle { get; }

    public Vector2 Size { get; }

    public void Fill(GroundMap map, int left, int low, int right, int high)
    {
        for (int z = low; z < high; z++)
            for (int x = left; x < right; x++)
                Survey(map, x, z, map.PlaceOf(x, z));
    }

    private void Survey(GroundMap map, int x, int z, Vector2 at)
    {
        var cell = (X: (int)MathF.Round(at.X / tile), Z: (int)MathF.Round(at.Y / tile));
        float height = tops.GetValueOrDefault(cell, Deep), shade = 0;
        Vector2 middle = new Vector2(cell.X, cell.Z) * tile, from = at - middle;
        // A little more than the path's width: ends are round.
        float way = from.Length() - PathHalf * 0.3f;
        foreach (var (sideX, sideZ) in sides)
        {
            float other = tops.GetValueOrDefault((cell.X + sideX, cell.Z + sideZ), Deep);
            var step = new Vector2(sideX, sideZ);
            if (MathF.Abs(other - height) < 0.1f)
                way = MathF.Min(way, Terrain.DistanceTo(at, middle, middle + step * tile));
            else if (other > height && height > Deep)
                shade = MathF.Max(shade, Shade * (1 - Maths.Clamp01((tile / 2 - Vector2.Dot(from, step)) / ShadeReach)));
        }
        map.Set(x, z, height, way - PathHalf, way - PathHalf, PathHalf - way, -8, -2);
        map.Marks[(z * map.Width + x) * 4 + 3] = (byte)(shade * 255);
    }
}
