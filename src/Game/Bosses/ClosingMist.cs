namespace Game;

/// <summary>Poison that closes in from all sides. What is safe is a circle around the object.</summary>
public partial class ClosingMist : Component
{
    /// <summary>Radius of the safe circle before it begins to close.</summary>
    public float radius = 32;

    /// <summary>Lies on the ground outside.</summary>
    public GroundShape cover = null!;

    /// <summary>The line that one must not cross.</summary>
    public GroundShape rim = null!;

    /// <summary>Its children stand around the safe circle.</summary>
    public Transform fumes = null!;

    /// <summary>Around the middle.</summary>
    public float SafeRadius { get; private set; }

    protected override void Created() => Close(0);

    public void FadeIn(float seconds, Action onEnd) => cover.TweenAlpha(cover.Alpha, seconds).From(0).OnEnd(onEnd);

    /// <param name="percent">At 100 nothing is safe.</param>
    public void Close(float percent)
    {
        SafeRadius = radius * (1 - Math.Min(percent, 100) / 100);
        rim.Radius = SafeRadius;
        cover.Radius = SafeRadius + cover.Thickness;
        foreach (var fume in fumes.Children)
            fume.LocalPosition = fume.LocalPosition.Unit() * SafeRadius;
    }
}
