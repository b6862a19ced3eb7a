using System.Numerics;

namespace Game;

/// <summary>The hero jumps over a drop, onto a roof or into water.</summary>
public sealed class PlayerJumpingState : PlayerState
{
    private const float RoofHeight = 0.3f;
    private const float DiveHeight = 0.775f;

    /// <summary>Horizontal speed in units per second at the start of a jump after a ride. Normally it is 1.</summary>
    private const float Boost = 5;

    private static readonly LayerMask ground = LayerMask.Of(Layer.Climbable, Layer.Ground);
    private static readonly LayerMask groundAndWater = ground | LayerMask.Of(Layer.Water);

    /// <summary>Whether the hero has just taken off. During this time, he can't land.</summary>
    public bool justJumped;

    /// <summary>Whether the hero lands on his feet instead of rolling.</summary>
    public bool ignoreRoll;

    public bool isJumping;

    /// <summary>Whether the fall ends in water.</summary>
    public bool isDiving;

    public override void EnterState(PlayerController player)
    {
        player.activeJumpStyle = JumpStyle.Free;
        ST.AudioManager.PlaySound("Jump");
        ignoreRoll = isDiving = false;
        Vector3 position = player.Transform.Position, direction = player.activeJumpDirection, down = -player.Transform.Up;

        bool isOntoRoof = Physics.RayCast(position + direction * 2.85f + Vector3.UnitY * 3, down, 3.5f, ground);
        if (isOntoRoof)
        {
            ignoreRoll = true;
            TakeOff(player, JumpStyle.Roof, AnimationType.JumpShort, RoofHeight, isQuick: true);
        }
        isDiving = MeetsWater(position + direction * 1.35f + Vector3.UnitY * 2, down) && MeetsWater(position + direction * 6.75f, down);
        if (isDiving)
        {
            if (!player.isUsingMountAnimations)
                player.HolsterWeapons(true);
            TakeOff(player, JumpStyle.Dive, AnimationType.DiveWater, DiveHeight);
        }

        ST.AudioManager.PlaySound("JumpStart", volumeScale: 1.5f, doPitch: Rng.Between(0.8f, 1));
        player.jumpVfx.OrNull()?.Play();
        justJumped = isJumping = true;
        ST.AnimationManager.CallAfter(() => justJumped = false, 0.1f);
        if (isOntoRoof || isDiving)
            return;

        switch (player.activeJumpHeight)
        {
            case > 0.3f and < 1.05f:
                ignoreRoll = true;
                TakeOff(player, JumpStyle.Short, AnimationType.JumpShort, 0.3f);
                break;
            case >= 1.05f and < 2.05f:
                ignoreRoll = true;
                player.OnJump.Raise();
                TakeOff(player, JumpStyle.Mid, AnimationType.JumpMiddle, 0.75f);
                break;
            case >= 2.05f:
                player.OnJump.Raise();
                TakeOff(player, JumpStyle.High, AnimationType.JumpHigh, 1.55f);
                break;
        }
        if (!ST.GameplayManager.Rules.rollsAfterJump || player.isUsingMountAnimations)
            ignoreRoll = true;
    }

    public override void ExitState(PlayerController player)
    {
        ignoreRoll = isJumping = false;
        player.justPerformedJump = true;
        player.CallAfter(() => player.justPerformedJump = false, 0.2f);
        player.activeJumpStyle = JumpStyle.None;
    }

    public override void UpdateState(PlayerController player) { }

    public override void FixedUpdateState(PlayerController player)
    {
        if (player.CanOperate && player.isGrounded && isJumping && !justJumped)
            Land(player);
        player.CanMove();
    }

    private void Land(PlayerController player)
    {
        player.landVfx.OrNull()?.Play();
        ST.AudioManager.PlaySound("JumpEnd", volumeScale: 1.65f, doPitch: Rng.Between(0.8f, 1));
        ST.CameraManager.TriggerShake(CameraShake.ExtraSmall);
        player.SwitchState(ignoreRoll || player.isUsingMountAnimations || player.cantMarkThisArea ? player.Standing : player.Rolling);
    }

    private static bool MeetsWater(Vector3 from, Vector3 down) =>
        Physics.RayCast(from, down, out var hit, 10, groundAndWater) && hit.Layer == Layer.Water;

    private static void TakeOff(PlayerController player, JumpStyle style, AnimationType animation, float height, bool isQuick = false)
    {
        player.activeJumpStyle = style;
        if (player.isUsingMountAnimations)
            player.activeMountInstance!.SetJump(isQuick);
        else
            player.oldAnimator.SetAnimation(animation);
        Jump(player, height);
    }

    private static void Jump(PlayerController player, float jumpHeight)
    {
        player.rb.Velocity = player.activeJumpDirection * (player.shouldBoostJump ? Boost : 1)
            + Vector3.UnitY * MathF.Sqrt(-2 * Physics.Gravity.Y * jumpHeight);
        player.shouldBoostJump = false;
    }
}
