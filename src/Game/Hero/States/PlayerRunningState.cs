namespace Game;

/// <summary>The hero runs in the direction of the joystick.</summary>
public sealed class PlayerRunningState : PlayerState
{
    public override void EnterState(PlayerController player)
    {
        if (player.isUsingMountAnimations)
            player.activeMountInstance!.SetRunning();
        else
            player.oldAnimator.SetAnimation(AnimationType.Run);
    }

    public override void ExitState(PlayerController player) { }

    public override void UpdateState(PlayerController player) { }

    public override void FixedUpdateState(PlayerController player) => player.CanMove();
}
