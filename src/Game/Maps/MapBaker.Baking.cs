using System.Numerics;

namespace Game;

// Scans the world with rays, cell by cell, and paints the result.
public partial class MapBaker
{
    private static readonly LayerMask ground = LayerMask.Of(Layer.Ground, Layer.Climbable), obstacles = LayerMask.Of(Layer.Obstacle);
    private static readonly Vector3[] sides = [Vector3.UnitZ, -Vector3.UnitZ, -Vector3.UnitX, Vector3.UnitX];

    // Indexed by column (along x) and row (along z).
    [NotAuthored] public bool[,]? walkMask;
    [NotAuthored] public bool[,]? climbMask;
    [NotAuthored] public bool[,]? obstacleMask;

    /// <summary>Scans the world and paints the map, which takes several seconds. Call this during development, not while the game is played.</summary>
    public void BakeNow()
    {
        int cells = Math.Max(textureSize, 8);
        bool[,] walk = new bool[cells, cells], climb = new bool[cells, cells], blocked = new bool[cells, cells];
        for (int j = 0; j < cells; j++)
            for (int i = 0; i < cells; i++)
                (walk[i, j], climb[i, j], blocked[i, j]) = Scan(UVToWorld(new Vector2(i, j) / (cells - 1), castTopY));

        blocked = And(blocked, obstacleProximityPixels >= 1 ? Dilate(walk, obstacleProximityPixels) : walk);
        if (walkBlurRadius >= 1)
            walk = Blur(walk, walkBlurRadius);
        if (obstacleBlurRadius >= 1)
            blocked = Blur(blocked, obstacleBlurRadius);
        walkMask = walk;
        climbMask = climb;
        obstacleMask = blocked;
        Paint(Outline(walk, walkOutlineThickness), Outline(blocked, obstacleOutlineThickness));
    }

    private (bool Walk, bool Climb, bool Blocked) Scan(Vector3 from)
    {
        float depth = castTopY - castBottomY;
        bool isBlocked = useSphereCastForObstacles && obstacleSphereRadius > 0
            ? Physics.SphereCast(from, obstacleSphereRadius, -Vector3.UnitY, out _, depth, obstacles, triggers: false)
            : Physics.RayCast(from, -Vector3.UnitY, out _, depth, obstacles, triggers: false);
        if (!Physics.RayCast(from, -Vector3.UnitY, out var hit, depth, ground, triggers: false))
            return (false, false, isBlocked);
        bool isFree = !Physics.RayCast(hit.Point + Vector3.UnitY * 0.05f, Vector3.UnitY, out _, clearanceHeight, obstacles, triggers: false);
        bool isWall = false;
        foreach (var side in sides)
            if (Physics.RayCast(hit.Point + Vector3.UnitY * 0.9f, side, out var wall, 0.5f, ground, triggers: false) && Tilt(wall.Normal) >= minClimbNormalDeg)
            {
                isWall = true;
                break;
            }
        return (Tilt(hit.Normal) <= maxWalkSlopeDeg && isFree, isWall, isBlocked);
    }

    private static float Tilt(Vector3 normal) => normal.Length() is var length and >= 1e-15f ? MathF.Acos(Math.Clamp(normal.Y / length, -1, 1)) * 57.29578f : 0;

    private void Paint(bool[,] walkOutline, bool[,] obstacleOutline)
    {
        int cells = walkMask!.GetLength(0);
        var picture = new Texture(cells, cells);
        for (int j = 0; j < cells; j++)
            for (int i = 0; i < cells; i++)
            {
                var color = obstacleMask![i, j] ? obstacleFill : walkMask[i, j] ? walkableFill : Color.Transparent;
                if (climbMask![i, j])
                    color = Color.Lerp(color, climbableFill, 0.8f);
                if (walkOutline[i, j] && !obstacleMask[i, j] && !obstacleOutline[i, j])
                    color = walkOutlineColor;
                if (obstacleOutline[i, j])
                    color = obstacleOutlineColor;
                picture[i, j] = color;
            }
        bakedTexture = picture;
    }

    // Each of these filters sets a cell depending on the square of cells around it. Cells outside the grid are ignored.

    private static bool[,] Dilate(bool[,] mask, int range) => Filter(mask, range, static (set, _, _) => set > 0);

    private static bool[,] Blur(bool[,] mask, int range) => Filter(mask, range, static (set, all, _) => set > all / 2);

    private static bool[,] Outline(bool[,] mask, int thickness) => Filter(mask, Math.Max(thickness, 1), static (set, all, isSet) => isSet && set < all);

    private static bool[,] And(bool[,] a, bool[,] b)
    {
        var both = new bool[a.GetLength(0), a.GetLength(1)];
        for (int i = 0; i < both.GetLength(0); i++)
            for (int j = 0; j < both.GetLength(1); j++)
                both[i, j] = a[i, j] && b[i, j];
        return both;
    }

    /// <param name="rule">Returns the new value of a cell. Arguments: the number of set cells around it, the number of all cells around it, and its old
    /// value.</param>
    private static bool[,] Filter(bool[,] mask, int range, Func<int, int, bool, bool> rule)
    {
        int cells = mask.GetLength(0);
        // Each entry is the number of set cells below and to the left of it, so that counting the set cells in any square takes only four lookups.
        var sums = new int[cells + 1, cells + 1];
        for (int i = 0; i < cells; i++)
            for (int j = 0; j < cells; j++)
                sums[i + 1, j + 1] = sums[i, j + 1] + sums[i + 1, j] - sums[i, j] + (mask[i, j] ? 1 : 0);
        var result = new bool[cells, cells];
        for (int i = 0; i < cells; i++)
            for (int j = 0; j < cells; j++)
            {
                int left = Math.Max(0, i - range), low = Math.Max(0, j - range), right = Math.Min(cells, i + range + 1), high = Math.Min(cells, j + range + 1);
                int set = sums[right, high] - sums[left, high] - sums[right, low] + sums[left, low];
                result[i, j] = rule(set, (right - left) * (high - low), mask[i, j]);
            }
        return result;
    }
}
