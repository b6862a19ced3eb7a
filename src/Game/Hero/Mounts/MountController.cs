namespace Game;

/// <summary>The body of a mount. The hero rides it, or it is displayed in the stables.</summary>
public class MountController : Component
{
    private const double DustSeconds = 2;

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

    /// <summary>Position of the rider.</summary>
    public Transform saddle = null!;

    public ZavikAnimator animator = null!;

    /// <summary>The mount's feet. Animation events refer to them by index.</summary>
    public List<Transform> foot = [];

    /// <summary>Whether the mount is only displayed in a window. Its special abilities are then inactive.</summary>
    [NotAuthored] public bool isDummy;

    [NotAuthored] public List<Renderer> renderers = [];
    private Gait activeState;

    // Collect the renderers before anybody sits on the mount. Otherwise hiding the mount would also hide its rider.
    protected override void Created() => renderers = [.. Object.GetAllInChildren<Renderer>()];

    public Transform GetSaddle() => saddle;

    /// <summary>Not used by the game.</summary>
    public ZavikAnimator GetAnimator() => animator;

    public void SetRunning()
    {
        animator.animatorComponent.OrNull()?.FitSteps("Running", ST.GameplayManager.player.MovementSpeed());
        Play(Gait.Running, "Running");
    }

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

    /// <summary>Called by animation clips. Shows dust under a foot and plays the sound of the step.</summary>
    public void MountFootStep(AnimationEvent step) => StepOn(step.Number, step.Text == "A" ? "MountFootStepA" : "MountFootStepB").Forget();

    private async Task StepOn(int number, string sound)
    {
        if (isDummy || renderers is [{ Enabled: false }, ..])
            return;
        if (number < foot.Count && await ST.ContentManager.InstantiatePrefab("MountStep", foot[number].Position) is { } dust)
            dust.Destroy(DustSeconds);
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
