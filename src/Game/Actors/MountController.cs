namespace Game;

/// <summary>A mount's body.</summary>
[NotBuilt]
public partial class MountController : Component
{
    public MountType mountType;

    /// <summary>Where the rider sits.</summary>
    public Transform saddle = null!;

    [NotBuilt]
    public void SetRunning() => NotBuilt.Report();

    [NotBuilt]
    public void SetIdle() => NotBuilt.Report();

    [NotBuilt]
    public void SetSwim() => NotBuilt.Report();

    [NotBuilt]
    public void SetJump(bool isQuick) => NotBuilt.Report();

    [NotBuilt]
    public void AppearAnimation() => NotBuilt.Report();
}
