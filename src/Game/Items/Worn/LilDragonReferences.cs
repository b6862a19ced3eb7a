namespace Game;

/// <summary>The parts of the small dragon that <see cref="DragonRing"/> uses.</summary>
public sealed class LilDragonReferences : Component
{
    public ParticleSystem muzzleVfx = null!;
    public TouchTriggerer attackPrefab = null!;
    public SceneObject? attackEndVfx;
}
