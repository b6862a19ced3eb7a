namespace Game;

/// <summary>Starts a particle system 0.1 seconds after the object becomes active.</summary>
public sealed class ParticleSystemEnabler : Component
{
    public ParticleSystem ParticleSystem = null!;

    protected override void Activated() => this.CallAfter(() =>
    {
        Log.Info("Enabling particle system");
        ParticleSystem.Play();
    }, 0.1f);
}
