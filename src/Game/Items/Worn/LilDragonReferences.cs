namespace Game;

/// <summary>What the ring needs of its dragon.</summary>
public sealed class LilDragonReferences : Component
{
    public ParticleSystem muzzleVfx = null!;
    public TouchTriggerer attackPrefab = null!;
    public SceneObject? attackEndVfx;
}
