using System.Numerics;
using static Game.RectangularDangerZoneController;

namespace Game;

/// <summary>What the attacks of many kinds have in common, for their hooks. All of it needs a target.</summary>
public partial class Enemy
{
    private const float LeapSeconds = 0.6f;
    private const float LeapHeight = 2.5f;

    private const float SmashRadius = 2.5f;
    private const float SmashEffectLife = 2.5f;
    private const float BurstEffectLife = 2;
    private const double SlashLife = 1.5;
    private const float SpitInterval = 0.15f;

    /// <summary>From the wind-up of a leap to its landing: neither walks nor turns.</summary>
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

    /// <summary>Where the leap lands.</summary>
    [NotAuthored] public Vector3 cachedPos;

    private float HitAreaSize => GetAttackDetail()?.data.attack.meleeAttackDefinition.hitAreaSize ?? 0;

    /// <summary>The ground around the enemy, as wide as the present attack strikes.</summary>
    protected void MarkAround(float castTime) => MarkAround(castTime, HitAreaSize * 0.5f, HitAreaSize);

    protected void MarkAround(float castTime, float from, float to) =>
        ST.ContentManager.ShowDangerZoneCircle(Transform.Position + Vector3.UnitY * 0.1f, castTime, from, to, Transform, offset: Vector3.UnitY * 0.1f);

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

    /// <summary>A circle that follows the target, and stays where it is when the wind-up is over.</summary>
    /// <param name="delay">From there to the blow.</param>
    /// <param name="remember">Gets the place then.</param>
    protected void MarkTarget(float castTime, float delay, float from, float to, Action<Vector3> remember)
    {
        var lift = Vector3.UnitY * 0.1f;
        ST.ContentManager.ShowDangerZoneCircle(activeTarget!.Transform.Position + lift, castTime + delay, from, to, activeTarget.Transform, castTime, lift);
        this.CallAfter(() =>
        {
            if (activeTarget.Alive())
                remember(activeTarget.Transform.Position + lift);
        }, castTime);
    }

    // A cut through the air ahead.

    private Vector3 SlashPlace => Transform.Position + Vector3.UnitY * 1.2f + Transform.Forward * 2.5f;

    protected void MarkSlash(float castTime, float radius) => ST.ContentManager.ShowDangerZoneCircle(SlashPlace, castTime, radius, radius * 2);

    protected void Slash(SceneObject? slash, float radius)
    {
        slash?.Instantiate(SlashPlace, Transform.Rotation).Destroy(SlashLife);
        if (Vector3.Distance(activeTarget!.Transform.Position, SlashPlace) < radius)
            DealDamage(activeTarget);
    }

    // Blasts and shots.

    /// <summary>Full damage to the target if it stands in the marked circle, with the attack's ground effect.</summary>
    protected void Burst(float effectScale = 1) => Explode(Transform.Position, GetAttackDetail()?.groundHitVfx, HitAreaSize * HitAreaSize / 4, effectScale);

    /// <summary>Full damage to the target if it is near enough to the place.</summary>
    protected void Explode(Vector3 place, SceneObject? vfx, float sqrRadius, float effectScale = 1)
    {
        if (vfx is not null)
            ST.GameplayManager.ShowVfx(vfx, place, vfx.Transform.Rotation, BurstEffectLife, effectScale);
        if (activeTarget.Alive())
            Land(lastStruck, new(this, activeTarget), place, null, sqrRadius);
    }

    /// <summary>A projectile whose way is still to be told.</summary>
    /// <param name="sqrTouch">So near it must come to end on somebody.</param>
    /// <param name="sqrHit">So near its end it hurts.</param>
    protected ProjectileOrder Shot(SceneObject? projectile, float speed, float sqrTouch, float sqrHit, SceneObject? hitVfx)
    {
        var sender = lastStruck;
        return new()
        {
            projectilePrefab = projectile,
            travelSpeed = speed,
            projectileHitRadiusSqr = sqrTouch,
            actionOnHit = (actors, place) => Land(sender, actors, place, null, sqrHit, hitVfx, nameof(Aim)),
        };
    }

    /// <summary>The same, but it breaks into pieces where it ends.</summary>
    /// <param name="generations">The pieces of all but the last break again.</param>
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

    /// <summary>For kinds that come in crowds: half of their shots stay whole then.</summary>
    protected int Generations => performantMode && Rng.Value < 0.5f ? 0 : 1;

    protected void FireAt(ProjectileOrder order, Vector3 from, Vector3 to) => ST.ProjectileManager.AddGuidedProjectile(
        order with { actors = new(this, activeTarget!), projectileSpawnPosition = from, nonGuidedTargetPosition = to });

    /// <summary>How far apart the two of a pair fly, and how near they hurt: together they sweep the whole strip.</summary>
    private const float PairBow = 0.6f, PairTouch = 1;

    private const float PairLength = 10;

    /// <summary>The strip of <see cref="FirePair"/>. In the end it stays where it is, so that one can step out of it.</summary>
    protected void MarkPair(float castTime)
    {
        MarkAhead(castTime, PairLength, (PairBow + PairTouch) * 2);
        this.CallAfter(() => turningDisabled = true, castTime * 0.7f);
    }

    /// <summary>Two that fly out to both sides and meet at the end of their strip.</summary>
    protected void FirePair(SceneObject? projectile, SceneObject? hitVfx, float speed)
    {
        const float reach = PairTouch * PairTouch;
        var order = Shot(projectile, speed, reach, reach, hitVfx) with { easing = ZavikEase.OutSine, easingMagnitude = 1.2f };
        // As high as he: from the raised hands they would pass over his head.
        var start = Transform.Position.WithY(activeTarget!.center.Position.Y);
        foreach (int side in (ReadOnlySpan<int>)[1, -1])
            FireAt(order with { sideArcHeight = PairBow * side }, start + Transform.Forward, start + Transform.Forward * PairLength);
    }

    /// <summary>Projectiles evenly over an arc around the facing.</summary>
    /// <param name="order">All but the flight: caster, target and way are filled in.</param>
    /// <param name="direction">None: the facing.</param>
    protected void FireAround(ProjectileOrder order, int count, float arc, float distance, float offset, Vector3? direction = null) =>
        ST.ProjectileManager.SpawnRadialProjectile(
            count, 0, arc, order with { isGuided = false, actors = new(this, activeTarget!) }, distance, offset, Transform.Position, Vector3.UnitY,
            direction ?? Transform.Forward);

    /// <summary>One after the other around where the target is at each shot.</summary>
    protected void Spit(ProjectileOrder order, int count, float spread)
    {
        turningDisabled = true;
        for (int i = 0; i < count; i++)
            this.CallAfter(() =>
            {
                if (!activeTarget.Alive())
                    return;
                var aside = Rng.InDisc() * spread;
                FireAt(order, projectileSpawnPoints[0].Position, activeTarget.Transform.Position + new Vector3(aside.X, 0, aside.Y));
            }, i * SpitInterval);
    }

    // Leaps.

    protected Vector3 PlaceNearTarget()
    {
        var aside = Rng.InDisc() * 2;
        return activeTarget!.Transform.Position + new Vector3(aside.X, 0, aside.Y);
    }

    /// <summary>Ahead or ahead to one side; if asked, also to the right or left.</summary>
    protected Vector3 PlaceAhead(float distance, bool alsoAside = false)
    {
        var (ahead, right) = (Transform.Forward, Transform.Right);
        var way = Rng.Index(alsoAside ? 5 : 3) switch { 0 => ahead, 1 => ahead + right, 2 => ahead - right, 3 => right, _ => -right };
        return Transform.Position + way * distance;
    }

    /// <summary>Turns to the walkable place nearest to a wish, marks it and keeps still until <see cref="Leap"/>.</summary>
    protected void PrepareLeap(float castTime, Vector3 wish)
    {
        isJumping = true;
        cachedPos = Walkable(wish);
        ST.ContentManager.ShowDangerZoneCircle(cachedPos + Vector3.UnitY * 0.1f, castTime + LeapSeconds, 3, 5);
        Face(cachedPos);
    }

    /// <summary>Jumps to the marked place; a target within 2.5 units of the landing takes full damage.</summary>
    /// <param name="landed">After the blow, if the enemy can still fight.</param>
    protected void Leap(SceneObject? smashVfx, Action? landed = null)
    {
        if (!isJumping)
            return;
        Transform.TweenJump(cachedPos, LeapHeight, LeapSeconds).OnEnd(() =>
        {
            isJumping = turningDisabled = false;
            if (!CanOperate || !activeTarget.Alive())
                return;
            if (smashVfx is not null)
                ST.GameplayManager.ShowVfx(smashVfx, cachedPos, smashVfx.Transform.Rotation, SmashEffectLife);
            if (Vector3.Distance(activeTarget.Transform.Position, Transform.Position) < SmashRadius)
                DealDamage(activeTarget);
            landed?.Invoke();
        });
    }
}
