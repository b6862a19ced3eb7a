namespace Game;

/// <summary>The parts of the dragon that rushes through enemies. <see cref="DualPistolTalents"/> moves them.</summary>
public sealed class DragonBlastDragon : Component
{
    public Animator animator = null!;

    /// <summary>Renders the body, which fades in and out.</summary>
    public SkinnedRenderer skinnedMeshRenderer = null!;

    /// <summary>The dragon's trail. Hidden until the dragon rushes forward.</summary>
    public Transform vfx = null!;

    public AudioSource audioSource = null!;
}
