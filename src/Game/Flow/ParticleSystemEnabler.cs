namespace Game;

/// <summary>Starts an effect a moment after it is shown.</summary>
public sealed class ParticleSystemEnabler : Component
{
    public ParticleSystem ParticleSystem = null!;

    protected override void Activated() => this.CallAfter(() =>
    {
        Log.Info("Enabling particle system");
        ParticleSystem.Play();
    }, 0.1f);
}
