using System.Numerics;

namespace Engine;

/// <summary>A band that stays behind a moving object and fades.</summary>
public sealed class TrailRenderer : Component
{
    internal static readonly List<TrailRenderer> Active = [];
    internal readonly List<(Vector3 Position, float Born)> Points = [];

    /// <summary>Stands still with the game's time.</summary>
    internal float Clock;

    /// <summary>Seconds until a piece is gone.</summary>
    public float Life { get; set; } = 0.4f;
    public float Width { get; set; } = 0.2f;
    public float EndWidth { get; set; }
    public Color Color { get; set; } = Color.White;
    public Color EndColor { get; set; } = new(1, 1, 1, 0);
    public bool Additive { get; set; }
    public float MinimumStep { get; set; } = 0.08f;

    /// <summary>Off: what is there fades out in place.</summary>
    public bool Emits { get; set; } = true;

    protected override void Activated()
    {
        Points.Clear();
        Active.Add(this);
    }

    protected override void Deactivated() => Active.Remove(this);

    internal static void RunAll()
    {
        for (int i = 0; i < Active.Count; i++)
            Active[i].Advance();
    }

    internal static void Reset() => Active.Clear();

    private void Advance()
    {
        Clock += Time.Step;
        int old = 0;
        while (old < Points.Count && Clock - Points[old].Born > Life)
            old++;
        Points.RemoveRange(0, old);
        var here = Transform.Position;
        if (Emits && Time.Step > 0 && (Points.Count == 0 || Vector3.DistanceSquared(Points[^1].Position, here) > MinimumStep * MinimumStep))
            Points.Add((here, Clock));
    }
}

/// <summary>A band through given points: webs, beams, lightning.</summary>
public sealed class LineRenderer : Component
{
    internal static readonly List<LineRenderer> Active = [];

    public List<Vector3> Points { get; set; } = [];

    /// <summary>The points are places of the world, not of this object's space.</summary>
    public bool InWorld { get; set; } = true;
    public float Width { get; set; } = 0.1f;

    /// <summary>Width at the last point; below 0 it is the same all along.</summary>
    public float EndWidth { get; set; } = -1;

    /// <summary>What is left of the width from the first to the last point: crescents, flames.</summary>
    public Curve? WidthAlong { get; set; }
    public Color Color { get; set; } = Color.White;
    public Color EndColor { get; set; } = Color.White;
    public bool Additive { get; set; }

    /// <summary>Stripes a unit; 0 is one plain band.</summary>
    public float Tiling { get; set; }

    /// <summary>How far the stripes have moved along.</summary>
    public float Offset { get; set; }

    /// <summary>Stripes a second that run along by themselves.</summary>
    public float StripeSpeed { get; set; }

    /// <summary>Lies on the ground with soft edges; instead of stripes brighter waves run along it.</summary>
    public bool IsFlat { get; set; }

    public void SetPoints(params ReadOnlySpan<Vector3> points)
    {
        Points.Clear();
        Points.AddRange(points);
    }

    protected override void Activated() => Active.Add(this);

    protected override void Deactivated() => Active.Remove(this);

    internal static void Reset() => Active.Clear();
}
