using System.Numerics;
using static Game.RectangularDangerZoneController;

namespace Game;

// Building blocks for the attacks of subclasses. Most of them require a target.
public partial class Enemy
{
    private const float LeapSeconds = 0.6f;
    private const float LeapHeight = 2.5f;

    private const float SmashRadius = 2.5f;
    private const float SmashEffectSeconds = 2.5f;
    private const float BurstEffectSeconds = 2;
    private const double SlashSeconds = 1.5;
    private const float SpitInterval = 0.15f;

    /// <summary>Whether the enemy is preparing or performing a leap. During that time, it neither walks nor turns.</summary>
    [NotAuthored]
    public bool isJumping
    {
        get;
        set
        {
            field = value;
            pathfinder.OrNull()?.Standing.Set(nameof(Leap), value);
        }
    }

    /// <summary>Position at which the leap ends.</summary>
    [NotAuthored] public Vector3 cachedPos;

    private float HitAreaSize => GetAttackDetail()?.data.attack.meleeAttackDefinition.hitAreaSize ?? 0;

    /// <summary>Shows a danger zone around the enemy, as wide as the hit area of the current attack.</summary>
    protected void MarkAround(float castTime) => MarkAround(castTime, HitAreaSize * 0.5f, HitAreaSize);

    /// <param name="from">Diameter of the zone at the start of the wind-up.</param>
    /// <param name="to">Diameter at the end.</param>
    protected void MarkAround(float castTime, float from, float to) =>
        ShowDangerZoneCircle(Transform.Position + Vector3.UnitY * 0.1f, castTime, initialVal: from, finalVal: to, Transform, snapOffset: Vector3.UnitY * 0.1f);

    /// <summary>Shows a rectangular danger zone ahead that turns with the enemy.</summary>
    /// <param name="growing">Whether the zone fills up during the wind-up.</param>
    /// <param name="angle">Degrees between the zone and the direction in which the enemy looks.</param>
    protected void MarkAhead(float castTime, float length = 10, float width = 1.25f, bool growing = false, float angle = 0)
    {
        if (ST.ContentManager.CreateDangerZoneRect(Transform.Position, Transform.Rotation) is not { } zone)
            return;
        dangerZones.Add(zone.Object);
        zone.Appear(
            Transform.Position, Vector3.Zero, castTime, length, width, 0.3f, growing, snapTo: Transform, matchRotation: true, snapOffset: Vector3.UnitY * 0.15f,
            animationType: DangerZoneAnimationType.FadeOut, useRotationInsteadDirection: Transform.Rotation);
        if (angle != 0)
            zone.MatchRotationWithOffset(Rotations.FromEuler(0, angle, 0));
    }

    /// <summary>Shows a circular danger zone that follows the target and stops at the end of the wind-up.</summary>
    /// <param name="delay">Seconds between the end of the wind-up and the hit.</param>
    /// <param name="remember">Receives the final position of the zone.</param>
    protected void MarkTarget(float castTime, float delay, float from, float to, Action<Vector3> remember)
    {
        var lift = Vector3.UnitY * 0.1f;
        ShowDangerZoneCircle(activeTarget!.Transform.Position + lift, castTime + delay, initialVal: from, finalVal: to, activeTarget.Transform, castTime, lift);
        StepAfter(castTime, () =>
        {
            if (activeTarget.Alive())
                remember(activeTarget.Transform.Position + lift);
        });
    }

    private Vector3 SlashPosition => Transform.Position + Vector3.UnitY * 1.2f + Transform.Forward * 2.5f;

    protected void MarkSlash(float castTime, float radius) => ShowDangerZoneCircle(SlashPosition, castTime, initialVal: radius, finalVal: radius * 2);

    protected void Slash(SceneObject? slash, float radius)
    {
        slash?.Instantiate(SlashPosition, Transform.Rotation).Destroy(SlashSeconds);
        if (Vector3.Distance(activeTarget!.Transform.Position, SlashPosition) < radius)
            DealDamage(activeTarget);
    }

    /// <summary>Deals full damage to the target if it is in the danger zone around the enemy, and shows the attack's ground effect.</summary>
    protected void Burst(float effectScale = 1) => Explode(Transform.Position, GetAttackDetail()?.groundHitVfx, HitAreaSize * HitAreaSize / 4, effectScale);

    /// <summary>Deals full damage to the target if it is close enough to a position, and shows an effect there.</summary>
    protected void Explode(Vector3 position, SceneObject? vfx, float sqrRadius, float effectScale = 1)
    {
        if (vfx is not null)
            ST.GameplayManager.ShowVfx(vfx, position, vfx.Transform.Rotation, BurstEffectSeconds, effectScale);
        if (activeTarget.Alive())
            Land(lastAttack, new(this, activeTarget), position, dangerZone: null, sqrRadius);
    }

    /// <summary>Prepares a projectile. The caller sets its path.</summary>
    /// <param name="sqrTouch">Squared distance at which the projectile hits a target.</param>
    /// <param name="sqrHit">Squared radius of the damage around the point of impact.</param>
    protected ProjectileOrder Shot(SceneObject? projectile, float speed, float sqrTouch, float sqrHit, SceneObject? hitVfx)
    {
        var sender = lastAttack;
        return new()
        {
            projectilePrefab = projectile,
            travelSpeed = speed,
            projectileHitRadiusSqr = sqrTouch,
            actionOnHit = (actors, position) => Land(sender, actors, position, dangerZone: null, sqrHit, hitVfx, nameof(Aim)),
        };
    }

    /// <summary>Returns a projectile that splits into smaller ones where it ends.</summary>
    /// <param name="generations">Number of times that the projectile, and then its pieces, split.</param>
    protected static ProjectileOrder Splitting(ProjectileOrder order, SceneObject? piece, int pieces, int generations = 1) => order with
    {
        scatterType = ScatterType.Circular,
        scatterCount = generations,
        scatterProjectileCount = pieces,
        scatterStartRadius = 1,
        scatterProjectileDistance = 8,
        scatterPrefab = piece,
        scatterSpeed = 2,
    };

    /// <summary>Number of generations for <see cref="Splitting"/>. In crowds, half of the projectiles don't split, to improve performance.</summary>
    protected int Generations => performantMode && Rng.Value < 0.5f ? 0 : 1;

    protected void FireAt(ProjectileOrder order, Vector3 from, Vector3 to) => ST.ProjectileManager.AddGuidedProjectile(
        order with { actors = new(this, activeTarget!), projectileSpawnPosition = from, nonGuidedTargetPosition = to });

    /// <summary>How far the two projectiles of a pair curve outward, and their hit radius. Together they cover the whole danger zone.</summary>
    private const float PairCurve = 0.6f, PairRadius = 1;

    private const float PairLength = 10;

    /// <summary>
    /// Shows the danger zone of <see cref="FirePair"/>. The enemy stops turning before the attack, so that the hero can step out of the zone.
    /// </summary>
    protected void MarkPair(float castTime)
    {
        MarkAhead(castTime, PairLength, (PairCurve + PairRadius) * 2);
        StepAfter(castTime * 0.7f, () => turningDisabled = true);
    }

    /// <summary>Fires two projectiles that curve out to both sides and meet at the end of the danger zone.</summary>
    protected void FirePair(SceneObject? projectile, SceneObject? hitVfx, float speed)
    {
        const float sqrRadius = PairRadius * PairRadius;
        var order = Shot(projectile, speed, sqrRadius, sqrRadius, hitVfx) with { easing = ZavikEase.OutSine, easingMagnitude = 1.2f };
        // Start at the height of the target's center. From the enemy's raised hands, the projectiles would fly over the target's head.
        var start = Transform.Position.WithY(activeTarget!.center.Position.Y);
        foreach (int side in (ReadOnlySpan<int>)[1, -1])
            FireAt(order with { sideArcHeight = PairCurve * side }, start + Transform.Forward, start + Transform.Forward * PairLength);
    }

    /// <summary>Fires projectiles spread evenly over an arc.</summary>
    /// <param name="order">Settings of the projectiles. Caster, target and path are filled in.</param>
    /// <param name="direction">Center of the arc, or null for the direction in which the enemy looks.</param>
    protected void FireAround(ProjectileOrder order, int count, float arc, float distance, float offset, Vector3? direction = null) =>
        ST.ProjectileManager.SpawnRadialProjectile(
            count, 0, arc, order with { isGuided = false, actors = new(this, activeTarget!) }, distance, offset, Transform.Position, Vector3.UnitY,
            direction ?? Transform.Forward);

    /// <summary>Fires projectiles one after another, each at a random position near the target.</summary>
    protected void Spit(ProjectileOrder order, int count, float spread)
    {
        turningDisabled = true;
        for (int i = 0; i < count; i++)
            this.CallAfter(() =>
            {
                if (!CanOperate || !activeTarget.Alive())
                    return;
                var offset = Rng.InDisc() * spread;
                FireAt(order, projectileSpawnPoints[0].Position, activeTarget.Transform.Position + new Vector3(offset.X, 0, offset.Y));
            }, i * SpitInterval);
    }

    protected Vector3 PositionNearTarget()
    {
        var offset = Rng.InDisc() * 2;
        return activeTarget!.Transform.Position + new Vector3(offset.X, 0, offset.Y);
    }

    /// <summary>Returns a random position straight or diagonally ahead.</summary>
    /// <param name="canBeSideways">Whether the position can also be directly to the right or left.</param>
    protected Vector3 PositionAhead(float distance, bool canBeSideways = false)
    {
        var (forward, right) = (Transform.Forward, Transform.Right);
        var direction = Rng.Index(canBeSideways ? 5 : 3) switch { 0 => forward, 1 => forward + right, 2 => forward - right, 3 => right, _ => -right };
        return Transform.Position + direction * distance;
    }

    /// <summary>Starts the wind-up of a leap and shows a danger zone where it will end: at the walkable position closest to <paramref name="goal"/>.</summary>
    protected void PrepareLeap(float castTime, Vector3 goal)
    {
        isJumping = true;
        cachedPos = Walkable(goal);
        ShowDangerZoneCircle(cachedPos + Vector3.UnitY * 0.1f, castTime + LeapSeconds, initialVal: 3, finalVal: 5);
        Face(cachedPos);
    }

    /// <summary>Leaps to the prepared position. A target within 2.5 units of the landing takes full damage.</summary>
    /// <param name="landed">Called after the landing if the enemy can still fight.</param>
    protected void Leap(SceneObject? smashVfx, Action? landed = null)
    {
        if (!isJumping)
            return;
        ShowLeap();
        Transform.TweenJump(cachedPos, LeapHeight, LeapSeconds).OnEnd(() =>
        {
            isJumping = turningDisabled = false;
            if (!CanOperate || !activeTarget.Alive())
                return;
            if (smashVfx is not null)
                ST.GameplayManager.ShowVfx(smashVfx, cachedPos, smashVfx.Transform.Rotation, SmashEffectSeconds);
            if (Vector3.Distance(activeTarget.Transform.Position, Transform.Position) < SmashRadius)
                DealDamage(activeTarget);
            landed?.Invoke();
        });
    }
}
