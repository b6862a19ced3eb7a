using System.Numerics;

namespace Engine;

/// <summary>Draws a band through a list of points, for effects such as webs, beams and lightning.</summary>
public sealed class LineRenderer : Component
{
    internal static readonly List<LineRenderer> Active = [];

    public List<Vector3> Points { get; set; } = [];

    /// <summary>Whether the points are world positions instead of positions in the object's local space.</summary>
    public bool InWorld { get; set; } = true;
    public float Width { get; set; } = 0.1f;

    /// <summary>Width at the last point. If negative, it is the same as <see cref="Width"/>.</summary>
    public float EndWidth { get; set; } = -1;

    /// <summary>Factor for the width from the first to the last point, for shapes like crescents and flames. Null for none.</summary>
    public Curve? WidthAlong { get; set; }
    public Color Color { get; set; } = Color.White;
    public Color EndColor { get; set; } = Color.White;
    public bool Additive { get; set; }

    /// <summary>Number of stripes per unit. 0 draws a plain band.</summary>
    public float Tiling { get; set; }

    /// <summary>Offset of the stripes along the band. 1 is the distance from one stripe to the next.</summary>
    public float Offset { get; set; }

    /// <summary>Speed at which the stripes move along the band, in stripes per second.</summary>
    public float StripeSpeed { get; set; }

    /// <summary>Whether the band lies on the ground with soft edges. Instead of stripes, brighter waves run along it.</summary>
    public bool IsFlat { get; set; }

    public void SetPoints(params ReadOnlySpan<Vector3> points)
    {
        Points.Clear();
        Points.AddRange(points);
    }

    protected internal override List<LineRenderer> ActiveList => Active;
}
