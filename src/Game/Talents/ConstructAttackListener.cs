namespace Game;

/// <summary>The parts of the shadow colossus. Its attack animation calls <see cref="Smash"/> at the moment of the hit.</summary>
public sealed class ConstructAttackListener : Component
{
    public Event OnSmash = new();

    /// <summary>Stopped when the colossus fades out.</summary>
    public ParticleSystem vfx = null!;

    /// <summary>Renders the body, which fades in and out.</summary>
    public SkinnedRenderer rendererComp = null!;

    /// <summary>Parent of the chains that a pet can add.</summary>
    public Transform chainInfuseParent = null!;

    public void Smash() => OnSmash.Raise();
}
