using System.Numerics;
using static Game.RectangularDangerZoneController;

namespace Game;

/// <summary>What the attacks of many kinds have in common, for their hooks. All of it needs a target.</summary>
public partial class Enemy
{
    private const float LeapSeconds = 0.6f;
    private const float LeapHeight = 2.5f;

    /// <summary>The ground under a leap is marked so long, whatever the wind-up.</summary>
    private const float LeapMarkSeconds = 1.5f;

    private const float SmashRadius = 2.5f;
    private const float SmashEffectLife = 2.5f;
    private const float BurstEffectLife = 2;

    /// <summary>Set from the wind-up of a leap to its landing.</summary>
    [NotAuthored] public bool isJumping;

    /// <summary>Where the leap lands.</summary>
    [NotAuthored] public Vector3 cachedPos;

    private float HitAreaSize => GetAttackDetail()?.data.attack.meleeAttackDefinition.hitAreaSize ?? 0;

    /// <summary>The ground around the enemy, as wide as the present attack strikes.</summary>
    protected void MarkAround(float castTime) =>
        ST.ContentManager.ShowDangerZoneCircle(
            Transform.Position + Vector3.UnitY * 0.1f, castTime, HitAreaSize * 0.5f, HitAreaSize, Transform, offset: Vector3.UnitY * 0.1f);

    /// <summary>A strip ahead that turns with the enemy.</summary>
    /// <param name="growing">Reaches its length only at the end.</param>
    /// <param name="angle">Beside the facing, in degrees.</param>
    protected void MarkAhead(float castTime, float length = 10, float width = 1.25f, bool growing = false, float angle = 0)
    {
        if (ST.ContentManager.CreateDangerZoneRect(Transform.Position, Transform.Rotation) is not { } strip)
            return;
        strip.Appear(
            Transform.Position, Vector3.Zero, castTime, length, width, 0.3f, growing, snapTo: Transform, matchRotation: true, snapOffset: Vector3.UnitY * 0.15f,
            animationType: DangerZoneAnimationType.FadeOut, useRotationInsteadDirection: Transform.Rotation);
        if (angle != 0)
            strip.MatchRotationWithOffset(Rotations.FromEuler(0, angle, 0));
    }

    /// <summary>Full damage to the target if it stands in the marked circle, with the attack's ground effect.</summary>
    protected void Burst(float effectScale = 1)
    {
        if (GetAttackDetail()?.groundHitVfx is { } groundHitVfx)
            ST.GameplayManager.SpawnVfx(groundHitVfx, Transform.Position, Quaternion.Identity, BurstEffectLife).Transform.LocalScale *= effectScale;
        ProjectileOnHit(new(this, activeTarget!), Transform.Position, null, HitAreaSize * HitAreaSize / 4);
    }

    /// <summary>What a projectile of this enemy does where it ends.</summary>
    protected Action<ProjectileActors, Vector3> HitWithin(float sqrHitRadius, SceneObject? hitVfx) =>
        (actors, place) => ProjectileOnHit(actors, place, null, sqrHitRadius, hitVfx);

    /// <summary>Projectiles evenly over an arc around the facing.</summary>
    /// <param name="order">All but the flight: caster, target and way are filled in.</param>
    /// <param name="direction">None: the facing.</param>
    protected void FireAround(ProjectileOrder order, int count, float arc, float distance, float offset, Vector3? direction = null) =>
        ST.ProjectileManager.SpawnRadialProjectile(
            count, 0, arc, order with { isGuided = false, actors = new(this, activeTarget!) }, distance, offset, Transform.Position, Vector3.UnitY,
            direction ?? Transform.Forward);

    /// <summary>Turns to the walkable place nearest to a wish, marks it and keeps still until <see cref="Leap"/>.</summary>
    protected void PrepareLeap(Vector3 wish)
    {
        isJumping = true;
        cachedPos = Walkable(wish);
        ST.ContentManager.ShowDangerZoneCircle(cachedPos + Vector3.UnitY * 0.1f, LeapMarkSeconds, 3, 5);
        Face(cachedPos);
        Crouch();
    }

    /// <summary>Jumps to the marked place; a target within 2.5 units of the landing takes full damage.</summary>
    /// <param name="landed">After the blow, if the enemy can still fight.</param>
    protected void Leap(SceneObject? smashVfx, Action? landed = null) =>
        Transform.TweenJump(cachedPos, LeapHeight, LeapSeconds).OnEnd(() =>
        {
            isJumping = turningDisabled = false;
            if (pathfinder.Alive())
                pathfinder.MayMove = true;
            if (!CanOperate || !activeTarget.Alive())
                return;
            if (smashVfx is not null)
                ST.GameplayManager.SpawnVfx(smashVfx, cachedPos, Quaternion.Identity, SmashEffectLife);
            if (Vector3.Distance(activeTarget.Transform.Position, Transform.Position) < SmashRadius)
                DealDamage(activeTarget);
            landed?.Invoke();
        });

    private void Crouch()
    {
        if (pathfinder.Alive())
            pathfinder.MayMove = false;
        turningDisabled = true;
    }
}
