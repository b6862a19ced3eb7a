using System.Numerics;

namespace Game;

/// <summary>The bow of light that a blade leaves: it runs around the object from right to left, and its tail follows.</summary>
public sealed class SlashArc : Component
{
    private const int Points = 18;

    /// <summary>The head is there after this share of the time; the tail starts and ends later.</summary>
    private const float HeadArrives = 0.45f;
    private const float TailStarts = 0.2f;

    public float radius = 2.4f;

    /// <summary>Degrees from end to end.</summary>
    public float angle = 170;

    public float seconds = 0.3f;

    /// <summary>How much higher it begins than it ends.</summary>
    public float drop;

    private LineRenderer line = null!;
    private Color head, tail;
    private float age;

    protected override void Created()
    {
        line = Get<LineRenderer>()!;
        (line.InWorld, head, tail) = (false, line.Color, line.EndColor);
    }

    protected override void Activated()
    {
        age = 0;
        Frame();
    }

    protected override void Frame()
    {
        float time = Math.Clamp(age / seconds, 0, 1);
        age += Time.Step;
        float front = Soft(time / HeadArrives), back = Soft((time - TailStarts) / (1 - TailStarts)), light = 1 - time * time;
        (line.Color, line.EndColor) = (head.WithAlpha(head.A * light), tail.WithAlpha(tail.A * light));
        line.Points.Clear();
        for (int i = 0; i < Points; i++)
        {
            float part = float.Lerp(front, back, i / (Points - 1f));
            var (x, z) = MathF.SinCos((0.5f - part) * angle * MathF.PI / 180);
            line.Points.Add(new Vector3(x * radius, (0.5f - part) * drop, z * radius));
        }
    }

    private static float Soft(float part) => 1 - MathF.Pow(1 - Math.Clamp(part, 0, 1), 2);
}
