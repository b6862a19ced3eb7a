namespace Game;

/// <summary>On the colossus of shadows: its smashing clip tells when the blow lands.</summary>
public sealed class ConstructAttackListener : Component
{
    [NotAuthored] public Action? OnSmash;

    /// <summary>Ends as it fades.</summary>
    public ParticleSystem vfx = null!;

    /// <summary>The body that fades in and out.</summary>
    public SkinnedRenderer rendererComp = null!;

    /// <summary>Where a pet's chains hang.</summary>
    public Transform chainInfuseParent = null!;

    public void Smash() => OnSmash?.Invoke();
}
