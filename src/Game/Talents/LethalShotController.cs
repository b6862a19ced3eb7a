namespace Game;

/// <summary>The arrow of the lethal shot. Reports the actors that it pierces.</summary>
public sealed class LethalShotController : Component
{
    public ParticleSystem mainParticle = null!;

    /// <summary>Shown only if the Lone Wolf talent improves the shot against a single target.</summary>
    public ParticleSystem singleTargetVfx = null!;

    public ParticleSystem moveVfx = null!;

    public Event<QVActor> OnHit = new();

    public void Launch(bool isAtSingleTarget)
    {
        singleTargetVfx.Object.Active = isAtSingleTarget;
        mainParticle.Spin = FlightSpin;
        moveVfx.Play();
    }

    protected override void TriggerEntered(Collider other)
    {
        if (other.Get<QVActor>() is { } actor)
            OnHit.Raise(actor);
    }

    private const float FlightSpin = 720;
}
