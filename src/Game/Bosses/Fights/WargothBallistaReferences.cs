namespace Game;

/// <summary>What moves on a ballista.</summary>
public partial class WargothBallistaReferences : Component
{
    public ParticleSystem? firePoof;

    /// <summary>The loaded bolt.</summary>
    public SceneObject? projectilePart;

    /// <summary>Where the ring appears while somebody pulls.</summary>
    public SceneObject interactPosition = null!;

    /// <summary>Says that it can be used.</summary>
    public List<SceneObject> disableOnUse = [];

    public void HideHints()
    {
        foreach (var hint in disableOnUse)
            hint.Active = false;
    }
}
