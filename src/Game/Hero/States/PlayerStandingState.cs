using System.Numerics;

namespace Game;

/// <summary>The hero stands still.</summary>
public sealed class PlayerStandingState : PlayerState
{
    public override void EnterState(PlayerController player)
    {
        player.cantMoveByInput = false;
        if (player.isUsingMountAnimations)
            player.activeMountInstance!.SetIdle();
        else
            player.oldAnimator.SetAnimation(AnimationType.Idle);
        if (!player.rb.IsKinematic)
            player.rb.Velocity = Vector3.Zero;
        player.OnIdle.Raise();
    }

    public override void ExitState(PlayerController player) { }

    public override void UpdateState(PlayerController player) { }

    public override void FixedUpdateState(PlayerController player) => player.StepBack();
}
