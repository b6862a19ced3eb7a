using System.Numerics;

namespace Engine;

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
