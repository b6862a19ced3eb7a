using System.Numerics;

namespace Game;

/// <summary>The hero rides in a cart.</summary>
public sealed class PlayerCartRailState : RidingState
{
    private const float SeatHeight = 1.25f;
    private const float ExtraSpeed = 4;
    private const double MaxRattleSeconds = 25;
    private const double PuffSeconds = 2;

    public override void EnterState(PlayerController player)
    {
        player.animator.PlayAnim("CartSit", isUnInterruptable: true, isForced: true);
        base.EnterState(player);
        player.rb.Interpolates = false;
        var rail = player.activeCartRail!.cartRailController;
        Transform cart = rail.movingCart, visual = rail.movingCartVisual;
        var points = PointsOf(rail.railPoints, player.activeCartRail.isBackwards, Vector3.Zero);
        cart.Position = points[0];
        cart.Object.Active = true;
        ShowWaitingCarts(rail, false);
        Puff(points[0]);
        var from = player.Transform.Position;
        player.Transform.SetParent(visual);
        player.Transform.LocalPosition = Vector3.UnitY * SeatHeight;
        player.Transform.LocalRotation = Quaternion.Identity;
        Tweens.Stop(visual);
        visual.TweenShakePosition(new(0.06f), MaxRattleSeconds, fadesOut: false);
        if (points.Count > 1 && (points[1] - points[0]).Unit().Flat() is var forward && forward != Vector3.Zero)
            cart.Rotation = Rotations.Look(forward);
        Travel(cart, points, player.MovementSpeed() + ExtraSpeed, 0.1f).OnEnd(() => GetOff(player));
        GetOn(player, from);
        player.OnRail.Raise();
    }

    public override void ExitState(PlayerController player)
    {
        var rail = player.activeCartRail!.cartRailController;
        Tweens.Stop(rail.movingCart);
        Tweens.Stop(rail.movingCartVisual);
        player.Transform.SetParent(null);
        // A hero who has died on a slope would otherwise stay tilted like the cart.
        StayUpright(player);
        player.Object.SurvivesSceneLoads = true;
        player.rb.Interpolates = true;
        rail.movingCart.Object.Active = false;
        ShowWaitingCarts(rail, true);
        Puff(rail.movingCart.Position);
        base.ExitState(player);
    }

    /// <summary>Shows or hides the carts at both ends. During a ride, the hero's cart would otherwise drive out of one and into the other.</summary>
    private static void ShowWaitingCarts(CartRailController rail, bool show)
    {
        foreach (var start in rail.Object.GetAllInChildren<CartPointerController>())
            start.Get<MeshRenderer>()?.Enabled = show;
    }

    private static void Puff(Vector3 position) => ST.ContentManager.InstantiatePrefabNonAsync("EnemyDeathPoof", position)?.Destroy(PuffSeconds);
}
