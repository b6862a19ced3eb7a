namespace Game;

/// <summary>A mount's body: under the hero, or on show in the stables.</summary>
public partial class MountController : Component
{
    private const double DustLife = 2;

    private enum Gait
    {
        None,
        Running,
        Idle,
        Jumping,
        Swimming,
        Appearing,
    }

    public MountType mountType;

    /// <summary>Where the rider sits.</summary>
    public Transform saddle = null!;

    public ZavikAnimator animator = null!;

    /// <summary>Those that a clip's steps name by number.</summary>
    public List<Transform> foot = [];

    /// <summary>Only looked at: perks do not work on it.</summary>
    [NotAuthored] public bool isDummy;

    [NotAuthored] public List<Renderer> renderers = [];
    private Gait activeState;

    // Collected before anybody sits on it: the rider's own parts are not the mount's to hide.
    protected override void Created() => renderers = [.. Object.GetAllInChildren<Renderer>()];

    public Transform GetSaddle() => saddle;

    public ZavikAnimator GetAnimator() => animator;

    public void SetRunning() => Play(Gait.Running, "Running");

    public void SetIdle() => Play(Gait.Idle, "Idle");

    public void SetSwim() => Play(Gait.Swimming, "Swim");

    public void SetJump(bool isQuick) => Play(Gait.Jumping, isQuick ? "MountJumpQuick" : "MountJump");

    public void AppearAnimation() => Play(Gait.Appearing, "Special");

    public void Hide(bool hide)
    {
        foreach (var renderer in renderers)
            renderer.Enabled = !hide;
        SetIdle();
    }

    /// <summary>Called by the clips: dust under the foot, and its sound.</summary>
    public void MountFootStep(AnimationEvent step) => StepOn(step.Number, step.Text == "A" ? "MountFootStepA" : "MountFootStepB").Forget();

    private async Task StepOn(int number, string sound)
    {
        if (isDummy || renderers is [{ Enabled: false }, ..])
            return;
        if (number < foot.Count && await ST.ContentManager.InstantiatePrefab("MountStep", foot[number].Position) is { } dust)
            dust.Destroy(DustLife);
        ST.AudioManager.PlaySound(sound);
    }

    private void Play(Gait gait, string animation)
    {
        if (activeState == gait)
            return;
        activeState = gait;
        animator.PlayAnim(animation, isUnInterruptable: true, isForced: true);
    }
}
