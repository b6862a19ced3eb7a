using System.Numerics;

namespace Game;

/// <summary>The hero slides along a rope.</summary>
public sealed class PlayerRopeSlidingState : RidingState
{
    /// <summary>Distance in units between the rope and the hero's feet.</summary>
    private const float HandHeight = 1.32f;

    private const float ExtraSpeed = 5;

    public override void EnterState(PlayerController player)
    {
        player.animator.PlayAnim("Slide", isUnInterruptable: true, isForced: true);
        base.EnterState(player);
        var rope = player.activeRopeSlide!;
        var points = PointsOf(rope.path, rope.isDecay, -Vector3.UnitY * HandHeight);
        var from = player.Transform.Position;
        player.rb.Position = points[0];
        Travel(player.Transform, points, player.MovementSpeed() + ExtraSpeed, 0.01f)
            .OnStart(() => player.charTypeReferences.zipLineVfx.OrNull()?.Play())
            .OnStep(_ => StayUpright(player))
            .OnEnd(() => GetOff(player));
        GetOn(player, from);
        player.OnZipline.Raise();
    }

    public override void ExitState(PlayerController player)
    {
        player.charTypeReferences.zipLineVfx.OrNull()?.StopEmitting();
        base.ExitState(player);
    }
}
