namespace Game;

/// <summary>Rolls off a high landing.</summary>
public sealed partial class PlayerRollState : PlayerState
{
    private const float Length = 0.55f;
    private const float Push = 1.5f;

    public override void EnterState(PlayerController player)
    {
        player.HolsterWeapons(false);
        ST.AudioManager.PlaySound("Roll");
        player.cantMoveByInput = true;
        player.oldAnimator.SetAnimation(AnimationType.Roll);
        player.slideVfx.OrNull()?.Play();
        player.rb.AddVelocity(player.Transform.Forward * Push);
        ST.AnimationManager.CallAfter(
            () =>
            {
                player.slideVfx.OrNull()?.StopEmitting();
                // He may swim or climb by now.
                if (player.currentState == this)
                    player.SwitchState(player.Standing);
            },
            Length);
    }

    public override void ExitState(PlayerController player) => player.cantMoveByInput = false;

    public override void UpdateState(PlayerController player) { }

    public override void FixedUpdateState(PlayerController player) => player.CanMove();
}
