using System.Numerics;

namespace Game;

/// <summary>What riding a rope and riding a cart have in common.</summary>
internal static class RidingState
{
    private const double Delay = 0.1;

    /// <summary>Seconds after a ride in which no other one begins.</summary>
    private const float Rest = 2;

    public static void Begin(PlayerController player, string animation)
    {
        if (player.isUsingMountAnimations)
            player.HideMount(true);
        ST.AudioManager.PlaySound("SlideOnRope");
        player.cantMoveByInput = true;
        player.HoldBody(nameof(RidingState), true);
        ST.CameraManager.SmoothCamera(true);
        player.animator.PlayAnim(animation, isUnInterruptable: true, isForced: true);
        player.HolsterWeapons(true);
        ShowRing(player, false);
    }

    public static List<Vector3> PointsOf(List<Transform> path, bool isReversed, Vector3 offset)
    {
        List<Vector3> points = [.. path.Select(p => p.Position + offset)];
        if (isReversed)
            points.Reverse();
        return points;
    }

    /// <summary>Along all points, the first of which the traveller stands on.</summary>
    public static Tween Travel(Transform traveller, List<Vector3> points, float speed, float lookAhead) =>
        (points.Count > 1 ? traveller.TweenPath(points[1..], speed, bySpeed: true, lookAhead: lookAhead) : traveller.TweenPosition(points[0], 0))
        .Delay(Delay).Ease(Ease.Linear);

    public static void End(PlayerController player)
    {
        player.shouldBoostJump = true;
        player.SwitchState(player.Standing);
    }

    public static void Leave(PlayerController player)
    {
        player.HoldBody(nameof(RidingState), false);
        ShowRing(player, true);
        ST.CameraManager.SmoothCamera(false);
        player.HolsterWeapons(false);
        player.justUsedTheSlideRope = true;
        player.CallAfter(() => player.justUsedTheSlideRope = false, Rest);
        player.cantMoveByInput = false;
        if (!player.shouldBringMountBack)
            return;
        player.HideMount(false);
        player.animator.PlayAnim("MountSit", isUnInterruptable: true, isForced: true);
    }

    private static void ShowRing(PlayerController player, bool show) => player.attackYardRenderer.OrNull()?.Enabled = show;
}
