using System.Numerics;

namespace Game;

/// <summary>Spikes that wobble as a warning and then shoot up.</summary>
public class SpikeTrap : WorldTrap
{
    private const float WarningHeight = 0.2f;
    private const float RaisedHeight = 1;
    private const float LoweredHeight = -0.2f;
    private const int Wobbles = 6;
    public SceneObject? spikeHitPrefab;
    public Transform spikesTransform = null!;

    /// <summary>Squared distance within which the spikes hit the hero.</summary>
    public float radiusSqr = 6.25f;

    /// <summary>Whether the spikes are up.</summary>
    [NotAuthored] public bool activated;

    /// <summary>Whether the spikes have already hit the hero since they came up.</summary>
    [NotAuthored] public bool hitOnce;

    public override void Executed()
    {
        activated = false;
        Tweens.Stop(spikesTransform);
        spikesTransform.TweenLocalY(WarningHeight, 0.175).Loops(Wobbles, LoopMode.BackAndForth).OnEnd(Thrust);
    }

    private void Thrust()
    {
        activated = true;
        ST.AudioManager.PlaySoundFrom("SpikeTrap", Transform.Position);
        spikesTransform.TweenLocalY(RaisedHeight, 0.125)
            .Ease(Ease.OutBack)
            .OnEnd(() => spikesTransform.TweenLocalY(LoweredHeight, 0.1).Delay(0.4).OnEnd(() => activated = hitOnce = false));
    }

    protected override void Frame()
    {
        if (!activated || hitOnce || Hero is not { isDead: false } hero || Vector3.DistanceSquared(hero.Transform.Position, Transform.Position) >= radiusSqr)
            return;
        hitOnce = true;
        Hurt(hero);
        ShowHit(spikeHitPrefab, hero.center.Position);
    }
}
