using System.Numerics;

namespace Game;

/// <summary>Bends the line renderer of its object into a smooth curve through several points, for example for light on water.</summary>
public sealed class WindingBand : Component
{
    private const float StepLength = 0.8f;

    /// <summary>Points relative to this object.</summary>
    public Vector3[] through = [];

    /// <summary>Whether the curve returns to the first point.</summary>
    public bool isRing;

    protected override void Created()
    {
        var points = Get<LineRenderer>()!.Points;
        points.Clear();
        int pieces = isRing ? through.Length : through.Length - 1;
        for (int i = 0; i < pieces; i++)
        {
            Vector3 from = At(i), to = At(i + 1);
            int steps = Math.Max(1, (int)(Vector3.Distance(from, to) / StepLength));
            for (int k = i == 0 ? 0 : 1; k <= steps; k++)
                points.Add(Bend(At(i - 1), from, to, At(i + 2), k / (float)steps));
        }
    }

    private Vector3 At(int index)
    {
        int count = through.Length;
        return Transform.Point(through[isRing ? (index + count) % count : Math.Clamp(index, 0, count - 1)]);
    }

    private static Vector3 Bend(Vector3 before, Vector3 from, Vector3 to, Vector3 after, float progress)
    {
        Vector3 curve = 2 * before - 5 * from + 4 * to - after, twist = 3 * from - before - 3 * to + after;
        return 0.5f * (2 * from + progress * (to - before + progress * (curve + progress * twist)));
    }
}
