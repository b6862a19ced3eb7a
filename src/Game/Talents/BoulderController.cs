namespace Game;

/// <summary>A boulder that rolls through enemies. Reports the actors that it hits, and can turn molten.</summary>
public sealed class BoulderController : Component
{
    private static readonly Color moltenDust = new(1, 0.5f, 0, 0.5f);

    /// <summary>Played when the boulder lands.</summary>
    public List<ParticleSystem> hitVfx = [];

    /// <summary>Played while the boulder rolls.</summary>
    public List<ParticleSystem> moveVfx = [];

    /// <summary>Shown once the boulder is molten. Null for boulders that can't turn molten.</summary>
    public SceneObject? flames;

    public Material? moltenMaterial;
    public List<MeshRenderer> meshRenderers = [];

    public Event<QVActor> OnTriggerEntered = new();

    public void SetMolten()
    {
        if (!flames.Alive())
            return;
        flames.Active = true;
        foreach (var dust in moveVfx)
        {
            dust.Color = moltenDust;
            dust.SecondColor = null;
        }
        foreach (var stone in meshRenderers)
            stone.SetAllMaterials(moltenMaterial);
    }

    protected override void TriggerEntered(Collider other)
    {
        if (other.Get<QVActor>() is { } actor)
            OnTriggerEntered.Raise(actor);
    }
}
