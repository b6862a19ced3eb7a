namespace Game;

/// <summary>The arrow of the lethal shot: tells whom it pierces.</summary>
public sealed class LethalShotController : Component
{
    public ParticleSystem mainParticle = null!;

    /// <summary>Only for a lone wolf's shot at a single target.</summary>
    public ParticleSystem singleTargetVfx = null!;

    public ParticleSystem moveVfx = null!;

    public event Action<QVActor>? OnHit;

    public void Launch(bool isAtSingleTarget)
    {
        singleTargetVfx.Object.Active = isAtSingleTarget;
        mainParticle.Spin = FlightSpin;
        moveVfx.Play();
    }

    protected override void TriggerEntered(Collider other)
    {
        if (other.Get<QVActor>() is { } actor)
            OnHit?.Invoke(actor);
    }

    private const float FlightSpin = 720;
}
