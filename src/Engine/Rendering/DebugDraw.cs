using System.Numerics;

namespace Engine;

/// <summary>Draws lines for debugging.</summary>
public static class DebugDraw
{
    internal static readonly List<(Vector3 From, Vector3 To, Color Color, double Until)> Rays = [];

    public static void Ray(Vector3 from, Vector3 direction, Color color, double seconds = 0) =>
        Rays.Add((from, from + direction, color, Time.RealNow + seconds));

    internal static void Sweep()
    {
        for (int i = Rays.Count - 1; i >= 0; i--)
            if (Time.RealNow > Rays[i].Until)
                Rays.RemoveAt(i);
    }
}
