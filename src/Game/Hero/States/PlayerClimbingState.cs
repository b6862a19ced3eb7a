using System.Numerics;

namespace Game;

/// <summary>The hero climbs a step, a ledge or a wall.</summary>
public sealed class PlayerClimbingState : CarriedState
{
    // Minimum height of a ledge and of a wall, in units. Lower obstacles are steps.
    private const float MinLedgeHeight = 0.505f;
    private const float MinWallHeight = 2.01f;

    private const float StepSeconds = 0.11f;

    /// <summary>Climbing speed as a fraction (0 to 1) of the running speed.</summary>
    private const float Speed = 0.7f;

    public override void EnterState(PlayerController player)
    {
        base.EnterState(player);
        var target = player.activeClimbTarget;
        player.rb.Rotation = Rotations.Look((target - player.Transform.Position).Flat().Unit());
        var forward = player.Transform.Forward;
        switch (MathF.Abs(target.Y - player.Transform.Position.Y))
        {
            case < MinLedgeHeight:
                player.Transform.TweenPosition(target + forward * 0.225f - Vector3.UnitY * 0.15f, StepSeconds).Ease(Ease.Linear).OnEnd(() => End(player));
                break;
            case < MinWallHeight:
                Play(player, AnimationType.Climb_2mt, "Climb_2mt", interrupt: false);
                Move(player, target, Ease.Default).OnEnd(() => End(player));
                break;
            default:
                Tweens.Stop(player.rb);
                Play(player, AnimationType.ClimbLong, "Climbing Up Wall", interrupt: true);
                Move(player, target - forward * 0.35f - Vector3.UnitY * 0.75f, Ease.Linear).OnEnd(() => PullUp(player, target));
                break;
        }
        player.OnClimb.Raise();
    }

    /// <summary>Pulls the hero over the top of a wall. He then moves a little farther, unless he would end up beyond the next edge.</summary>
    private static void PullUp(PlayerController player, Vector3 top)
    {
        var landing = top + player.Transform.Forward * 0.5f;
        if (PlayerController.HazardAt(landing) is null)
            top = landing;
        if (!player.isUsingMountAnimations)
            player.oldAnimator.SetAnimation(AnimationType.Climb_2mt);
        Move(player, top, Ease.InQuad).OnEnd(() => End(player));
    }

    private static void End(PlayerController player) => player.SwitchState(player.Standing);

    private static Tween Move(PlayerController player, Vector3 to, Ease ease) =>
        player.rb.TweenPosition(to, player.MovementSpeed() * Speed).BySpeed().Ease(ease);

    private static void Play(PlayerController player, AnimationType type, string animation, bool interrupt)
    {
        player.oldAnimator.SetAnimation(type, interrupt: interrupt);
        player.animator.PlayAnim(animation, isUnInterruptable: true, isForced: true);
    }
}
