namespace Game;

/// <summary>The bow of light that a blade leaves: more than half of it stands in the first picture; its tail catches up from right to left.</summary>
public sealed class SlashArc : Component
{
    private const int Points = 18;

    /// <summary>This share of it is there at once, the rest after so many seconds; then the tail begins to follow.</summary>
    private const float ThereAtOnce = 0.55f, Complete = 0.05f;

    /// <summary>The bow widens a little while it lasts.</summary>
    private const float Growth = 0.07f;

    public float radius = 2.4f;

    /// <summary>Degrees from end to end.</summary>
    public float angle = 170;

    public float seconds = 0.24f;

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
        float time = Math.Clamp(age / seconds, 0, 1), caught = Math.Clamp((age - Complete) / (seconds - Complete), 0, 1);
        float front = MathF.Min(1, ThereAtOnce + (1 - ThereAtOnce) * age / Complete), back = caught * caught * (3 - 2 * caught);
        float light = 1 - time * time * time, reach = radius * (1 + Growth * time);
        age += Time.Step;
        (line.Color, line.EndColor) = (head.WithAlpha(head.A * light), tail.WithAlpha(tail.A * light));
        line.Points.Clear();
        for (int i = 0; i < Points; i++)
        {
            float part = float.Lerp(front, back, i / (Points - 1f));
            var (x, z) = MathF.SinCos((0.5f - part) * angle * MathF.PI / 180);
            line.Points.Add(new(x * reach, (0.5f - part) * drop, z * reach));
        }
    }
}
