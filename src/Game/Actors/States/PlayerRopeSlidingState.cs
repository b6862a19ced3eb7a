using System.Numerics;

namespace Game;

/// <summary>The hero slides along a rope.</summary>
public sealed class PlayerRopeSlidingState : PlayerState
{
    /// <summary>Distance in units between the rope and the hero's feet.</summary>
    private const float HandHeight = 1.32f;

    private const float ExtraSpeed = 5;

    public override void EnterState(PlayerController player)
    {
        RidingState.Begin(player, "Slide");
        var rope = player.activeRopeSlide!;
        var points = RidingState.PointsOf(rope.path, rope.isDecay, -Vector3.UnitY * HandHeight);
        var from = player.Transform.Position;
        player.rb.Position = points[0];
        RidingState.Travel(player.Transform, points, player.MovementSpeed() + ExtraSpeed, 0.01f)
            .OnStart(() => player.charTypeReferences.zipLineVfx.OrNull()?.Play())
            .OnStep(_ => RidingState.StayUpright(player))
            .OnEnd(() => RidingState.GetOff(player));
        RidingState.GetOn(player, from);
        player.OnZipline?.Invoke();
    }

    public override void ExitState(PlayerController player)
    {
        player.charTypeReferences.zipLineVfx.OrNull()?.StopEmitting();
        RidingState.Leave(player);
    }

    public override void UpdateState(PlayerController player) { }

    public override void FixedUpdateState(PlayerController player) { }
}
