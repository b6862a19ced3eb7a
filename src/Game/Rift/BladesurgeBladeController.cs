namespace Game;

/// <summary>A sickle in flight; its trail outlives it.</summary>
public partial class BladesurgeBladeController : Component
{
    private const double TrailSeconds = 2;

    public TrailRenderer? trailRenderer;

    public event Action<Collider>? OnTrigger;

    protected override void TriggerEntered(Collider other) => OnTrigger?.Invoke(other);

    /// <summary>At the end of its way.</summary>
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
