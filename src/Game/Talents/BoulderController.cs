namespace Game;

/// <summary>The boulder that rolls through enemies: tells whom it meets, and can glow.</summary>
public sealed class BoulderController : Component
{
    private static readonly Color moltenDust = new(1, 0.5f, 0, 0.5f);

    /// <summary>When it lands.</summary>
    public List<ParticleSystem> hitVfx = [];

    /// <summary>While it rolls.</summary>
    public List<ParticleSystem> moveVfx = [];

    /// <summary>Only molten boulders have them; one without them never melts.</summary>
    public SceneObject? flames;

    public Material? moltenMaterial;
    public List<MeshRenderer> meshRenderers = [];

    public event Action<QVActor>? OnTriggerEntered;

    public void SetMolten()
    {
        if (!flames.Alive())
            return;
        flames.Active = true;
        foreach (var dust in moveVfx)
            (dust.Color, dust.SecondColor) = (moltenDust, null);
        foreach (var stone in meshRenderers)
            stone.SetAllMaterials(moltenMaterial);
    }

    protected override void TriggerEntered(Collider other)
    {
        if (other.Get<QVActor>() is { } actor)
            OnTriggerEntered?.Invoke(actor);
    }
}
