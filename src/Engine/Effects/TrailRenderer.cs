using System.Numerics;

namespace Engine;

/// <summary>Leaves a fading band behind a moving object.</summary>
public sealed class TrailRenderer : Component
{
    internal static readonly List<TrailRenderer> Active = [];
    internal readonly List<(Vector3 Position, double Born)> Points = [];

    /// <summary>Seconds until each part of the trail disappears.</summary>
    public float Life { get; set; } = 0.4f;
    public float Width { get; set; } = 0.2f;
    public float EndWidth { get; set; }
    public Color Color { get; set; } = Color.White;
    public Color EndColor { get; set; } = new(1, 1, 1, 0);
    public bool Additive { get; set; }
    public float MinimumStep { get; set; } = 0.08f;

    /// <summary>Whether the trail continues to grow. Otherwise the existing part fades out in place.</summary>
    public bool Emits { get; set; } = true;

    protected internal override List<TrailRenderer> ActiveList => Active;

    protected override void Activated() => Points.Clear();

    internal static void RunAll()
    {
        for (int i = 0; i < Active.Count; i++)
            Active[i].Advance();
    }

    private void Advance()
    {
        int old = 0;
        while (old < Points.Count && Time.Now - Points[old].Born > Life)
            old++;
        Points.RemoveRange(0, old);
        var here = Transform.Position;
        if (Emits && Time.Step > 0 && (Points.Count == 0 || Vector3.DistanceSquared(Points[^1].Position, here) > MinimumStep * MinimumStep))
            Points.Add((here, Time.Now));
    }
}
