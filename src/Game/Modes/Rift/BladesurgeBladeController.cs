namespace Game;

/// <summary>A flying sickle. When it disappears, its trail remains for a moment.</summary>
public class BladesurgeBladeController : Component
{
    private const double TrailSeconds = 2;

    public TrailRenderer? trailRenderer;

    public Event<Collider> OnTrigger = new();

    protected override void TriggerEntered(Collider other) => OnTrigger.Raise(other);

    /// <summary>Removes the sickle at the end of its flight.</summary>
    public void Vanish()
    {
        if (trailRenderer is { } trail)
        {
            trail.Emits = false;
            trail.Transform.SetParent(null);
            trail.Object.Destroy(TrailSeconds);
        }
        Object.Destroy();
    }
}
