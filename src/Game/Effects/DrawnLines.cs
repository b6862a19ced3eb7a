using System.Numerics;

namespace Game;

/// <summary>Gives one way to all lines on its object and below: a dark rim, a body and a bright heart lie over one another.</summary>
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

/// <summary>Lightning from the sky to its object: there at once, on another way every moment.</summary>
public sealed class JaggedBolt : DrawnLines
{
    private const int Corners = 7;

    /// <summary>What comes from the sky comes from at least so high, however small the strike.</summary>
    private const float Sky = 11;

    /// <summary>Where it comes from, in its object's space.</summary>
    public Vector3 from = new(1.3f, 6, 1.3f);

    /// <summary>Seconds until it is gone.</summary>
    public float seconds = 0.24f;

    /// <summary>Seconds until it takes another way.</summary>
    public float every = 0.07f;

    /// <summary>How far its corners lie beside the straight way.</summary>
    public float jag = 0.34f;

    private float age, next;

    protected override void Activated()
    {
        (age, next) = (0, every);
        TakeAnotherWay();
    }

    protected override void Frame()
    {
        age += Time.Step;
        if (age >= seconds)
            Draw([]);
        else if (age >= next)
        {
            next += every;
            TakeAnotherWay();
        }
    }

    private void TakeAnotherWay()
    {
        Span<Vector3> points = stackalloc Vector3[Corners];
        var from = this.from;
        if (from.Y > 1 && from.Y * Transform.Scale.Y < Sky)
            from *= Sky / (from.Y * Transform.Scale.Y);
        var across = Vector3.Cross(from, Vector3.UnitY) is var level && level.LengthSquared() > 0.01f ? level.Unit() : Vector3.UnitX;
        var side = Rng.Looks.Next(2) * 2 - 1;
        for (int i = 0; i < Corners; i++)
        {
            // Long and short pieces in turn, to the left and to the right.
            float part = (i + (i is 0 or Corners - 1 ? 0 : 0.7f * (Rng.Looks.NextSingle() - 0.5f))) / (Corners - 1);
            float aside = i is 0 or Corners - 1 ? 0 : side * jag * (0.5f + Rng.Looks.NextSingle());
            points[i] = from * (1 - part) + across * aside;
            side = -side;
        }
        Draw(points);
    }
}

/// <summary>A curved blade that stands in the air: an arc around its object.</summary>
public sealed class Sickle : DrawnLines
{
    private const int Points = 22;

    public float radius = 2;

    /// <summary>Degrees from end to end.</summary>
    public float angle = 120;

    /// <summary>How much lower it ends than it begins.</summary>
    public float drop;

    protected override void Activated()
    {
        Span<Vector3> points = stackalloc Vector3[Points];
        for (int i = 0; i < Points; i++)
        {
            float part = i / (Points - 1f);
            var (x, z) = MathF.SinCos((0.5f - part) * angle * MathF.PI / 180);
            points[i] = new(x * radius, (0.5f - part) * drop, z * radius);
        }
        Draw(points);
    }
}

/// <summary>An arc, or a whole ring, that runs outwards from its object and thins out.</summary>
public sealed class Wave : DrawnLines
{
    private const int Points = 30;

    /// <summary>How far it runs.</summary>
    public float radius = 4;

    /// <summary>Where it begins, as a share of that.</summary>
    public float begins = 0.25f;

    /// <summary>Degrees, around the way forward.</summary>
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
        float part = age / seconds;
        if (part is < 0 or > 1)
        {
            Draw([]);
            return;
        }
        float reach = radius * float.Lerp(begins, 1, Ease.OutCubic.At(part));
        Span<Vector3> points = stackalloc Vector3[Points];
        for (int i = 0; i < Points; i++)
        {
            var (x, z) = MathF.SinCos((i / (Points - 1f) - 0.5f) * angle * MathF.PI / 180);
            points[i] = new(x * reach, 0, z * reach);
        }
        foreach (var (line, width) in widths)
            line.Width = width * MathF.Min(1, 2.5f * (1 - part));
        Draw(points);
    }
}
