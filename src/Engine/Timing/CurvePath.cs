using System.Numerics;

namespace Engine;

/// <summary>A smooth way through points, walked at even speed.</summary>
public sealed class CurvePath
{
    private const int PartsOfSegment = 10;
    private readonly Vector3[] places;
    private readonly float[] distances;

    public CurvePath(IReadOnlyList<Vector3> points, bool isClosed = false)
    {
        int segments = points.Count - (isClosed ? 0 : 1);
        places = new Vector3[Math.Max(0, segments) * PartsOfSegment + 1];
        distances = new float[places.Length];
        places[0] = points[0];
        for (int i = 1; i < places.Length; i++)
        {
            int segment = (i - 1) / PartsOfSegment;
            float part = (i - segment * PartsOfSegment) / (float)PartsOfSegment;
            places[i] = Between(Point(segment - 1), Point(segment), Point(segment + 1), Point(segment + 2), part);
            distances[i] = distances[i - 1] + Vector3.Distance(places[i - 1], places[i]);
        }

        Vector3 Point(int i) =>
            isClosed ? points[(i + points.Count) % points.Count]
            : i < 0 ? points[0] * 2 - points[1]
            : i >= points.Count ? points[^1] * 2 - points[^2]
            : points[i];
    }

    public float Length => distances[^1];

    /// <param name="share">0 = the beginning, 1 = the end.</param>
    public Vector3 this[float share]
    {
        get
        {
            float goal = Math.Clamp(share, 0, 1) * Length;
            int next = Array.BinarySearch(distances, goal);
            if (next >= 0)
                return places[next];
            next = Math.Min(~next, places.Length - 1);
            return next == 0 ? places[0]
                : Vector3.Lerp(places[next - 1], places[next], (goal - distances[next - 1]) / (distances[next] - distances[next - 1]));
        }
    }

    /// <summary>Where along the way a point of the list lies, 0..1.</summary>
    public float ShareOf(int point) => Length > 0 ? distances[Math.Min(point * PartsOfSegment, distances.Length - 1)] / Length : 1;

    private static Vector3 Between(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float t) =>
        (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * (t * t) + (3 * b - a - 3 * c + d) * (t * t * t)) / 2;
}
