using System.Collections;

namespace Game;

/// <summary>Carries the hero for a moment, and then no longer.</summary>
public partial class FallingPlatform : Component
{
    private const float Depth = -15;

    /// <summary>Seconds until it gives way.</summary>
    public float preFallDuration = 1;

    /// <summary>Shakes and falls.</summary>
    public Transform animatedPart = null!;

    /// <summary>What he stands on.</summary>
    public Collider colliderSet = null!;
    [NotAuthored] public bool isFalling;

    protected override void TriggerEntered(Collider other)
    {
        if (other.Object.IsHero())
            Fall();
    }

    public void Fall()
    {
        if (isFalling)
            return;
        isFalling = true;
        Run(Crumble());
    }

    private IEnumerator Crumble()
    {
        animatedPart.TweenShakePosition(new(0.085f), preFallDuration, 12, 90, fadesOut: false);
        yield return Wait.Seconds(preFallDuration);
        colliderSet.Enabled = false;
        // Some lands lie lower than that.
        animatedPart.TweenY(Depth + Math.Min(0, animatedPart.Position.Y), 2).Ease(Ease.InCubic);
        yield return Wait.Seconds(3);
        Object.Destroy();
    }
}
