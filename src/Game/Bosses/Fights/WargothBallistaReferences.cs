namespace Game;

/// <summary>Parts of a ballista that change when it is used.</summary>
public class WargothBallistaReferences : Component
{
    public ParticleSystem? firePoof;

    /// <summary>The loaded bolt.</summary>
    public SceneObject? projectilePart;

    /// <summary>Position of the progress indicator while the hero uses the ballista.</summary>
    public SceneObject interactPosition = null!;

    /// <summary>Signs that the ballista can be used.</summary>
    public List<SceneObject> disableOnUse = [];

    public void HideHints()
    {
        foreach (var hint in disableOnUse)
            hint.Active = false;
    }
}
