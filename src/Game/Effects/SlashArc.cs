namespace Game;

/// <summary>The arc of light that a blade leaves behind. More than half of it is visible in the first frame, and its tail follows from right to left.</summary>
public sealed class SlashArc : Component
{
    private const int Points = 18;

    /// <summary>
    /// `InitialShare`: fraction (0 to 1) of the arc that is visible immediately. `CompleteSeconds`: seconds until all of it is visible and its tail starts to
    /// follow.
    /// </summary>
    private const float InitialShare = 0.55f, CompleteSeconds = 0.05f;

    /// <summary>How much the radius of the arc grows while it is visible, as a fraction of the initial radius.</summary>
    private const float Growth = 0.07f;

    public float radius = 2.4f;

    /// <summary>Angle of the arc in degrees.</summary>
    public float angle = 170;

    public float seconds = 0.24f;

    /// <summary>How much higher the start of the arc is than its end, in units.</summary>
    public float drop;

    private LineRenderer line = null!;
    private Color head, tail;
    private float age;

    protected override void Created()
    {
        line = Get<LineRenderer>()!;
        line.InWorld = false;
        head = line.Color;
        tail = line.EndColor;
    }

    protected override void Activated()
    {
        age = 0;
        Frame();
    }

    protected override void Frame()
    {
        float time = Math.Clamp(age / seconds, 0, 1), caught = Math.Clamp((age - CompleteSeconds) / (seconds - CompleteSeconds), 0, 1);
        float headProgress = MathF.Min(1, InitialShare + (1 - InitialShare) * age / CompleteSeconds), tailProgress = caught * caught * (3 - 2 * caught);
        float light = 1 - time * time * time, currentRadius = radius * (1 + Growth * time);
        age += Time.Step;
        (line.Color, line.EndColor) = (head.WithAlpha(head.A * light), tail.WithAlpha(tail.A * light));
        line.Points.Clear();
        for (int i = 0; i < Points; i++)
        {
            float progress = float.Lerp(headProgress, tailProgress, i / (Points - 1f));
            var (x, z) = MathF.SinCos((0.5f - progress) * angle * MathF.PI / 180);
            line.Points.Add(new(x * currentRadius, (0.5f - progress) * drop, z * currentRadius));
        }
    }
}
