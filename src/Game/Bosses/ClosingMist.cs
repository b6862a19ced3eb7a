namespace Game;

/// <summary>Poison that closes in from all sides. Only a shrinking circle around the object is safe.</summary>
public class ClosingMist : Component
{
    /// <summary>Radius of the safe circle before it starts to shrink.</summary>
    public float radius = 32;

    /// <summary>Covers the ground outside the safe circle.</summary>
    public GroundShape cover = null!;

    /// <summary>The edge of the safe circle.</summary>
    public GroundShape rim = null!;

    /// <summary>Parent of the fumes around the safe circle.</summary>
    public Transform fumes = null!;

    /// <summary>Current radius of the safe circle.</summary>
    public float SafeRadius { get; private set; }

    protected override void Created() => Close(0);

    public void FadeIn(float seconds, Action onEnd) => cover.TweenAlpha(cover.Alpha, seconds).From(0).OnEnd(onEnd);

    /// <summary>Fades the mist out, and then removes it.</summary>
    public void FadeOut()
    {
        const double seconds = 0.4, fumeSeconds = 1.3;
        Tweens.Stop(cover);
        cover.TweenAlpha(0, seconds);
        rim.TweenAlpha(0, seconds);
        foreach (var fume in Object.GetAllInChildren<ParticleSystem>())
            fume.StopEmitting();
        Object.Destroy(fumeSeconds);
    }

    /// <summary>Shrinks the safe circle.</summary>
    /// <param name="percent">How much to shrink the circle, as a percentage of its initial radius. At 100, no place is safe.</param>
    public void Close(float percent)
    {
        SafeRadius = radius * (1 - Math.Min(percent, 100) / 100);
        rim.Radius = SafeRadius;
        cover.Radius = SafeRadius + cover.Thickness;
        foreach (var fume in fumes.Children)
            fume.LocalPosition = fume.LocalPosition.Unit() * SafeRadius;
    }
}
