namespace Game;

/// <summary>The parts of the dragon that rushes through enemies; the talent moves them.</summary>
public sealed class DragonBlastDragon : Component
{
    public Animator animator = null!;

    /// <summary>The body that fades in and out.</summary>
    public SkinnedRenderer skinnedMeshRenderer = null!;

    /// <summary>What it leaves behind as it rushes; hidden until then.</summary>
    public Transform vfx = null!;

    public AudioSource audioSource = null!;
}
