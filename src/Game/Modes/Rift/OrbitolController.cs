namespace Game;

/// <summary>An orb that circles the hero.</summary>
public class OrbitolController : Component
{
    // Not used by the code.
    public ParticleSystem? trailVfx;
    public TrailRenderer? trailRenderer;

    public Event<Collider, OrbitolController> OnTrigger = new();

    protected override void TriggerEntered(Collider other) => OnTrigger.Raise(other, this);
}
