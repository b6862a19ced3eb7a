using System.Numerics;

namespace Game;

/// <summary>
/// Base class for effects that draw all lines on their object and its descendants along the same points. The lines usually form a dark edge, a body and a
/// bright core.
/// </summary>
public abstract class DrawnLines : Component
{
    private readonly List<LineRenderer> lines = [];

    protected override void Created()
    {
        Object.GetAllInChildren(lines, includeInactive: true);
        foreach (var line in lines)
            line.InWorld = false;
    }

    protected void Draw(ReadOnlySpan<Vector3> points)
    {
        foreach (var line in lines)
            line.SetPoints(points);
    }
}

/// <summary>A bolt of lightning that ends at its object. It appears immediately and keeps changing its shape.</summary>
public sealed class JaggedBolt : DrawnLines
{
    private const int Corners = 7;

    /// <summary>Minimum height in units at which lightning from the sky starts, even if the effect is small.</summary>
    private const float MinSkyHeight = 11;

    /// <summary>Start of the lightning, relative to its object.</summary>
    public Vector3 from = new(1.3f, 6, 1.3f);

    /// <summary>Seconds until the lightning disappears.</summary>
    public float seconds = 0.24f;

    /// <summary>Seconds between changes of shape.</summary>
    public float every = 0.07f;

    /// <summary>Average distance between the corners of the bolt and a straight line, in units.</summary>
    public float jag = 0.34f;

    private float age, next;

    protected override void Activated()
    {
        age = 0;
        next = every;
        ChangeShape();
    }

    protected override void Frame()
    {
        age += Time.Step;
        if (age >= seconds)
            Draw([]);
        else if (age >= next)
        {
            next += every;
            ChangeShape();
        }
    }

    private void ChangeShape()
    {
        Span<Vector3> points = stackalloc Vector3[Corners];
        var from = this.from;
        if (from.Y > 1 && from.Y * Transform.Scale.Y < MinSkyHeight)
            from *= MinSkyHeight / (from.Y * Transform.Scale.Y);
        var across = Vector3.Cross(from, Vector3.UnitY) is var level && level.LengthSquared() > 0.01f ? level.Unit() : Vector3.UnitX;
        var side = Rng.Looks.Next(2) * 2 - 1;
        for (int i = 0; i < Corners; i++)
        {
            // Vary the length of the segments, and move their ends alternately to the left and right.
            float progress = (i + (i is 0 or Corners - 1 ? 0 : 0.7f * (Rng.Looks.NextSingle() - 0.5f))) / (Corners - 1);
            float offset = i is 0 or Corners - 1 ? 0 : side * jag * (0.5f + Rng.Looks.NextSingle());
            points[i] = from * (1 - progress) + across * offset;
            side = -side;
        }
        Draw(points);
    }
}

/// <summary>A curved blade in the air, drawn as an arc around its object.</summary>
public sealed class Sickle : DrawnLines
{
    private const int Points = 22;

    public float radius = 2;

    /// <summary>Angle of the arc in degrees.</summary>
    public float angle = 120;

    /// <summary>How much lower the end of the arc is than its start, in units.</summary>
    public float drop;

    protected override void Activated()
    {
        Span<Vector3> points = stackalloc Vector3[Points];
        for (int i = 0; i < Points; i++)
        {
            float progress = i / (Points - 1f);
            var (x, z) = MathF.SinCos((0.5f - progress) * angle * MathF.PI / 180);
            points[i] = new(x * radius, (0.5f - progress) * drop, z * radius);
        }
        Draw(points);
    }
}

/// <summary>An arc or a full ring that spreads from its object and gets thinner.</summary>
public sealed class Wave : DrawnLines
{
    private const int Points = 30;

    /// <summary>Final radius in units.</summary>
    public float radius = 4;

    /// <summary>Initial radius as a fraction (0 to 1) of the final one.</summary>
    public float begins = 0.25f;

    /// <summary>Angle of the arc in degrees. Its center is in front of the object.</summary>
    public float angle = 360;

    public float delay;
    public float seconds = 0.3f;

    private readonly List<(LineRenderer Line, float Width)> widths = [];
    private float age;

    protected override void Created()
    {
        base.Created();
        foreach (var line in Object.GetAllInChildren<LineRenderer>())
            widths.Add((line, line.Width));
    }

    protected override void Activated()
    {
        age = -delay;
        Run();
    }

    protected override void Frame()
    {
        if (age > seconds)
            return;
        age += Time.Step;
        Run();
    }

    private void Run()
    {
        float progress = age / seconds;
        if (progress is < 0 or > 1)
        {
            Draw([]);
            return;
        }
        float currentRadius = radius * float.Lerp(begins, 1, Ease.OutCubic.At(progress));
        Span<Vector3> points = stackalloc Vector3[Points];
        for (int i = 0; i < Points; i++)
        {
            var (x, z) = MathF.SinCos((i / (Points - 1f) - 0.5f) * angle * MathF.PI / 180);
            points[i] = new(x * currentRadius, 0, z * currentRadius);
        }
        foreach (var (line, width) in widths)
            line.Width = width * MathF.Min(1, 2.5f * (1 - progress));
        Draw(points);
    }
}
