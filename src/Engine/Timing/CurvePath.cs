using System.Numerics;

namespace Engine;

/// <summary>A smooth curve through a list of points, measured so that an object can follow it at constant speed.</summary>
public sealed class CurvePath
{
    private const int SamplesPerSegment = 10;
    private readonly Vector3[] samples;
    private readonly float[] distances;

    public CurvePath(IReadOnlyList<Vector3> points, bool isClosed = false)
    {
        int segments = points.Count - (isClosed ? 0 : 1);
        samples = new Vector3[Math.Max(0, segments) * SamplesPerSegment + 1];
        distances = new float[samples.Length];
        samples[0] = points[0];
        for (int i = 1; i < samples.Length; i++)
        {
            int segment = (i - 1) / SamplesPerSegment;
            float progress = (i - segment * SamplesPerSegment) / (float)SamplesPerSegment;
            samples[i] = Between(Point(segment - 1), Point(segment), Point(segment + 1), Point(segment + 2), progress);
            distances[i] = distances[i - 1] + Vector3.Distance(samples[i - 1], samples[i]);
        }

        Vector3 Point(int i) =>
            isClosed ? points[(i + points.Count) % points.Count]
            : i < 0 ? points[0] * 2 - points[1]
            : i >= points.Count ? points[^1] * 2 - points[^2]
            : points[i];
    }

    public float Length => distances[^1];

    /// <param name="progress">Position along the curve: 0 is the start, 1 the end.</param>
    public Vector3 this[float progress]
    {
        get
        {
            float goal = Math.Clamp(progress, 0, 1) * Length;
            int next = Array.BinarySearch(distances, goal);
            if (next >= 0)
                return samples[next];
            next = Math.Min(~next, samples.Length - 1);
            return next == 0 ? samples[0]
                : Vector3.Lerp(samples[next - 1], samples[next], (goal - distances[next - 1]) / (distances[next] - distances[next - 1]));
        }
    }

    /// <summary>Returns how far along the curve a point is, from 0 to 1. The point is given by its index in the list.</summary>
    public float ProgressOf(int point) => Length > 0 ? distances[Math.Min(point * SamplesPerSegment, distances.Length - 1)] / Length : 1;

    private static Vector3 Between(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float t) =>
        (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * (t * t) + (3 * b - a - 3 * c + d) * (t * t * t)) / 2;
}
