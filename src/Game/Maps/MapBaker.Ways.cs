using System.Numerics;

namespace Game;

// Determines where the hero can walk from one square to the next, so that arrows can lead him around obstacles.
public partial class MapBaker
{
    /// <summary>Where the hero can walk. Null in worlds without such a map, where arrows point straight at their goal.</summary>
    [NotAuthored] public RouteMap? ways;

    /// <summary>Steepest slope in degrees that arrows lead up or down. Call <see cref="SaveWays"/> after changing it.</summary>
    public float maxPathSlope = 36;

    private string WaysFile => ContentFiles.PathOf($"maps/{picture}.ways.png");

    private RouteMap? ReadWays() =>
        picture.Length > 0 && File.Exists(WaysFile) && Png.Read(File.ReadAllBytes(WaysFile)) is { IsGray: true } sheet ? new(sheet, Min) : null;

    /// <summary>
    /// Scans the world and writes <c>content/maps/NAME.ways.png</c>. Call this during development, after the world has changed. Gates that open during the
    /// story count as open.
    /// </summary>
    public void SaveWays()
    {
        const float maxWadingDepth = 1.2f, swimmingDepth = 1.8f, minObstacleWidth = 4, maxBankSlope = 43, minWallSlope = 49, rayMargin = 0.1f;
        int columns = (int)(Extent.X / RouteMap.Square), rows = (int)(Extent.Y / RouteMap.Square);
        float minGroundNormalY = MathF.Cos(minWallSlope * Maths.DegreesToRadians), minBankNormalY = MathF.Cos(maxBankSlope * Maths.DegreesToRadians);
        var heights = new float[columns * rows];
        var hits = new Hit[20];
        var pools = new Collider[4];
        var sheet = new Texture(columns, rows, gray: true);
        AddSteps(HeightAt, 0, maxPathSlope);
        AddSteps(HeightOrDepthAt, RouteMap.SwimShift, MathF.Max(maxPathSlope, maxBankSlope));
        File.WriteAllBytes(WaysFile, Png.Write(sheet));
        Log.Info($"{WaysFile} has been saved.");

        void AddSteps(Func<Vector3, float> levelAt, int shift, float slope)
        {
            float steepest = RouteMap.Square * MathF.Tan(slope * Maths.DegreesToRadians);
            for (int i = 0; i < heights.Length; i++)
                heights[i] = levelAt(PositionOf(i));
            for (int i = 0; i < heights.Length; i++)
                sheet.Pixels[i] |= (byte)((i % columns < columns - 1 && CanStep(i, i + 1, levelAt, steepest) ? RouteMap.ToRight >> shift : 0)
                    + (i + columns < heights.Length && CanStep(i, i + columns, levelAt, steepest) ? RouteMap.ToAbove >> shift : 0));
        }

        // Returns NaN if the hero can't stand there.
        float HeightAt(Vector3 position)
        {
            if (!Physics.RayCast(position, -Vector3.UnitY, out var hit, castTopY - castBottomY, LayerMask.Of(Layer.Ground), triggers: false))
                return float.NaN;
            var stand = position.WithY(hit.Point.Y);
            if (hit.Normal.Y <= minGroundNormalY || IsDeep(stand) || Physics.CheckSphere(stand, 0.1f, LayerMask.Of(Layer.FallToDeath)))
                return float.NaN;
            return hit.Point.Y;
        }

        // Ice water and lava count as deep everywhere, because they hurt the hero even if he only wades.
        bool IsDeep(Vector3 stand) =>
            Physics.CheckSphere(stand + Vector3.UnitY * maxWadingDepth, 0.05f, LayerMask.Of(Layer.Water))
            || Physics.OverlapSphere(stand + Vector3.UnitY * 0.1f, 0.05f, pools, LayerMask.Of(Layer.Water)) > 0
                && WaterTypeSetter.IsHarmful(pools[0]);

        // In ice water and lava, the hero swims until he can stand on the bottom. A steep bottom doesn't count as walkable, because he might not get up the
        // bank there.
        float HeightOrDepthAt(Vector3 position)
        {
            float land = HeightAt(position), depth = float.NaN;
            if (float.IsNaN(land) && Physics.RayCast(position, -Vector3.UnitY, out var surface, castTopY - castBottomY, LayerMask.Of(Layer.Water))
                && WaterTypeSetter.IsHarmful(surface.Collider))
            {
                land = surface.Point.Y;
                depth = surface.Point.Y - swimmingDepth;
            }
            bool hasBed = Physics.RayCast(position, -Vector3.UnitY, out var bed, castTopY - castBottomY, LayerMask.Of(Layer.Ground), triggers: false);
            if (!hasBed || bed.Point.Y < depth)
                return depth;
            return bed.Point.Y <= land && bed.Normal.Y > minBankNormalY ? bed.Point.Y : float.NaN;
        }

        bool CanStep(int from, int to, Func<Vector3, float> levelAt, float steepest)
        {
            // Cast horizontal rays. From a slope, an inclined one could pass below the railing of a bridge.
            float chestHeight = MathF.Max(heights[from], heights[to]) + 1;
            Vector3 chest = PositionOf(from).WithY(chestHeight), next = PositionOf(to).WithY(chestHeight);
            // Check both directions, because a ray that starts inside a wall doesn't hit it.
            return MathF.Abs(heights[to] - heights[from]) <= steepest && !float.IsNaN(levelAt((PositionOf(from) + PositionOf(to)) / 2))
                && CanSee(chest, next) && CanSee(next, chest);
        }

        bool CanSee(Vector3 from, Vector3 to)
        {
            int count = Physics.RayCastAll(from, (to - from).Unit(), hits, (to - from).Length() + rayMargin, obstacles, triggers: false);
            // Ignore small obstacles such as trees, because the hero can walk around them.
            return !Array.Exists(hits[..count], static hit => hit.Collider.Bounds.Size is not { X: < minObstacleWidth, Z: < minObstacleWidth });
        }

        Vector3 PositionOf(int i) => new(Min.X + (i % columns + 0.5f) * RouteMap.Square, castTopY, Min.Y + (i / columns + 0.5f) * RouteMap.Square);
    }
}
