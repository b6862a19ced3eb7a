using System.Collections;

namespace Game;

/// <summary>A platform that falls shortly after the hero has stepped on it.</summary>
public class FallingPlatform : Component
{
    private const float SunkenHeight = -15;

    /// <summary>Seconds between the hero's first step on the platform and its fall.</summary>
    public float preFallDuration = 1;

    /// <summary>The part that shakes and falls.</summary>
    public Transform animatedPart = null!;

    /// <summary>The part that carries the hero.</summary>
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
        // Below height 0, make the target height relative to the platform. Otherwise a very low platform would rise instead of falling.
        animatedPart.TweenY(SunkenHeight + Math.Min(0, animatedPart.Position.Y), 2).Ease(Ease.InCubic);
        yield return Wait.Seconds(3);
        Object.Destroy();
    }
}
