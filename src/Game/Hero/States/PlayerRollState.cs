namespace Game;

/// <summary>The hero rolls after landing from a high jump.</summary>
public sealed class PlayerRollState : PlayerState
{
    private const float Duration = 0.55f;
    private const float PushSpeed = 1.5f;

    public override void EnterState(PlayerController player)
    {
        player.HolsterWeapons(false);
        ST.AudioManager.PlaySound("Roll");
        player.oldAnimator.SetAnimation(AnimationType.Roll);
        player.slideVfx.OrNull()?.Play();
        player.rb.AddVelocity(player.Transform.Forward * PushSpeed);
        ST.AnimationManager.CallAfter(
            () =>
            {
                player.slideVfx.OrNull()?.StopEmitting();
                // The hero may be swimming or climbing by now.
                if (player.currentState == this)
                    player.SwitchState(player.Standing);
            },
            Duration);
    }

    public override void ExitState(PlayerController player) { }

    public override void UpdateState(PlayerController player) { }

    public override void FixedUpdateState(PlayerController player) => player.CanMove();
}
