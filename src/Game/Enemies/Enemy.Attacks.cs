using System.Numerics;
using System.Runtime.CompilerServices;
using static Game.RectangularDangerZoneController;

namespace Game;

/// <summary>
/// One attack after the other, as content lists them. The attack's clip drives it: "as" aims, "ax" strikes, "ae" ends;
/// its speed is bent so that the strike comes when the wind-up is over.
/// </summary>
public partial class Enemy
{
    /// <summary>How far ahead of him a blow lands.</summary>
    private const float Reach = 3;

    /// <summary>The clip must have begun before its speed can be bent.</summary>
    private const float ShapeDelay = 0.1f;

    /// <summary>Share of the wind-up that is slow; the blow comes fast.</summary>
    private const float SlowShare = 0.75f;

    private const float RushSeconds = 0.8f;
    private const float HitEffectLife = 1.5f;
    private const float GroundEffectLife = 3;

    /// <summary>How far a plain shot flies past its aim.</summary>
    private const float Overshoot = 6;

    private const float RingDistance = 25;
    private const float LobHeight = 6;

    /// <summary>Width of the mark under falling shots, and the squared distance in which they hurt.</summary>
    private const float MarkSize = 2.5f;

    private const float FallRadiusSqr = 2.1f;
    private const double LongestFall = 12;

    private Action? shapeCast;
    private Action? hastenStrike;
    private Action? endCooldown;

    /// <summary>What is still to come of the present wind-up.</summary>
    private Call cast;

    private bool hasStruck;

    /// <summary>The attack that has struck last. What it has sent may land when the next one's turn has come.</summary>
    private EnemyAttackDataSetter.EnemyAttackStruct? lastStruck;

    private bool IsElite => genericType == EnemyGenericType.EliteMob;

    /// <summary>The attack whose turn it is.</summary>
    public EnemyAttackDataSetter.EnemyAttackStruct? activeAttackDetail => GetAttackDetail();

    /// <inheritdoc cref="activeAttackDetail"/>
    public EnemyAttackDataSetter.EnemyAttackStruct? GetAttackDetail() => enemyAttackData.OrNull()?.attackSequence.GetValueOrDefault(currentAttackIndex);

    /// <summary>The squared distance within which the next attack begins.</summary>
    public float GetAttackRange()
    {
        float range = GetAttackDetail()?.data.attack.squaredRange ?? stats.GetActualStatCapped(Stat.AttackRange);
        return isUprooted ? MathF.Min(range, UprootedRange) : range;
    }

    /// <summary>An enemy that normally never moves has begun to walk, in places where whole crowds of them would shoot from afar.</summary>
    private bool isUprooted;

    /// <summary>Within the reach of the shortest blades, or a hero who stands still would be shot from just beyond it.</summary>
    private const float UprootedRange = 9;

    private void RestartAttacks() =>
        currentAttackIndex = enemyAttackData.OrNull() is { isRandomAttackSequence: true } attacks ? Rng.Index(attacks.attackSequence.Count) : 0;

    /// <summary>Begins the attack whose turn it is.</summary>
    public void AttackTarget()
    {
        if (GetAttackDetail() is not { } detail || state == EnemyState.Spawning || !CanOperate || isAttackOnCooldown || isAttacking
            || AttackDisabledByAnActiveTalent || activeTarget.Alive() && !activeTarget.CanBeTargeted)
            return;
        var attack = detail.data.attack;
        (isAttacking, hasStruck) = (true, false);
        // Before the wind-up: some keep their direction from its start.
        if (activeTarget.Alive())
            TurnTo(activeTarget.Transform);
        if (attack.type == EnemyAttackType.Melee)
            turningDisabled = true;
        animator.PlayAnim(detail.animKey.ToString(), isSpammable: true, isUnInterruptable: true, isForced: true);
        if (animator.animatorComponent.Alive())
            animator.animatorComponent.UpdateNow();
        OnAttackStarted(attack);
        if (attack.type == EnemyAttackType.Override && activeTarget.Alive())
            NotifyAttackStart(attack.castTime, attack.overrideTag);
        cast = Calls.After(this, ShapeDelay, shapeCast ??= ShapeCast);
    }

    /// <summary>Its warnings have run out while something held it: a blow that has not fallen yet is wound up anew.</summary>
    public void WindUpAnew()
    {
        if (!isAttacking || hasStruck || isDead)
            return;
        cast.Cancel();
        isAttacking = turningDisabled = isJumping = false;
        animator.PlayAnim(animationName_Idle, isForced: true, isCrossFade: true);
    }

    /// <summary>A rush still aims while it is wound up.</summary>
    private void OnAttackStarted(EnemyAttack attack)
    {
        if (attack is not { type: EnemyAttackType.Melee, meleeAttackDefinition.shape: EnemyMeleeAttackShapes.Rush })
            return;
        turningDisabled = false;
        ShowLine(attack.castTime, IsElite ? 3 : 1.25f);
    }

    /// <summary>Stretches the clip over the wind-up. A clip without events would never strike: its attack is dropped.</summary>
    private void ShapeCast()
    {
        if (!CanOperate)
            return;
        if (GetAttackDetail() is not { } detail || CastLength() is not { } length)
        {
            isAttacking = turningDisabled = false;
            return;
        }
        var attack = detail.data.attack;
        bool isMelee = attack.type == EnemyAttackType.Melee;
        if (detail.castVfx is { } castVfx)
        {
            var place = Transform.Position + Transform.Forward * (isMelee ? Reach : 1) + Vector3.UnitY * 0.075f;
            var effect = ST.GameplayManager.ShowVfx(
                castVfx, place, Quaternion.Identity, attack.castTime, isMelee ? attack.meleeAttackDefinition.hitAreaSize : 1);
            WarningMark.Tell(effect.Object, attack.castTime);
        }
        if (attack is { type: EnemyAttackType.Range, rangedAttackDefinition.showFrontalLineIndicator: true }
            && (IsElite || !performantMode && ST.GameplayManager.Rules.enemiesHunt))
            ShowLine(attack.castTime, IsElite ? 2.25f : 0.55f);
        SetAnimatorSpeed(length / (2 * attack.castTime));
        cast = Calls.After(this, attack.castTime * SlowShare, hastenStrike ??= HastenStrike);
    }

    private void HastenStrike()
    {
        if (isAttacking && !isDead && GetAttackDetail() is { data.attack.castTime: var castTime } && CastLength() is { } length)
            SetAnimatorSpeed(length / (castTime * (1 - SlowShare)));
    }

    /// <summary>From aim to strike in the clip that plays; none when it has no such events.</summary>
    private float? CastLength() =>
        animator.animatorComponent.Alive() && animator.animatorComponent.CurrentState().Clip is { Events: [var aim, var strike, ..] } clip
            ? (strike.Part - aim.Part) * clip.Length
            : null;

    /// <summary>The line of a rush or a shot, on the ground ahead.</summary>
    private void ShowLine(float castTime, float width) =>
        ST.ContentManager.CreateDangerZoneRect(Transform.Position, Transform.Rotation)?.Appear(
            Transform.Position, Transform.Forward, castTime, 10, width, 0.3f, IsElite, snapTo: Transform,
            matchRotation: true, snapOffset: Vector3.UnitY * 0.25f,
            animationType: IsElite ? DangerZoneAnimationType.FadeInOut : DangerZoneAnimationType.FadeOutSlow);

    // What the clip tells.

    /// <summary>The attack clips tell "as" (aim), "ax" (strike) and "ae" (over).</summary>
    public virtual void OnAnimationEvent(string eventString)
    {
        switch (eventString)
        {
            case "as":
                StartedAttack();
                break;
            case "ax":
                ExecutedAttack();
                break;
            case "ae":
                EndedAttack();
                break;
        }
    }

    private void StartedAttack()
    {
        if (!activeTarget.Alive())
        {
            FinishCurrentAttack();
            return;
        }
        OnAttackStartEvent();
        ResetVelocity();
        TurnTo(activeTarget.Transform);
        if (GetAttackDetail()?.data.attack is not { type: EnemyAttackType.Range, rangedAttackDefinition.shape: EnemyRangedAttackShapes.Basic })
            return;
        turningDisabled = true;
        cacheTargetPosForStationaryRotation = activeTarget.center.Position;
    }

    private void ExecutedAttack()
    {
        hasStruck = true;
        OnAttackHitEvent();
        SetAnimatorSpeed(1);
        ResetVelocity();
        if (GetAttackDetail() is not { } detail)
            return;
        lastStruck = detail;
        ST.AudioManager.PlaySoundFrom(detail.data.attack.type == EnemyAttackType.Melee ? "EnemyBlow" : "EnemyShot", Transform.Position);
        switch (detail.data.attack.type)
        {
            case EnemyAttackType.Melee:
                Strike(detail, detail.data.attack.meleeAttackDefinition);
                break;
            case EnemyAttackType.Range:
                Shoot(detail);
                break;
            case EnemyAttackType.Override when activeTarget.Alive():
                NotifyAttack(detail.data.attack.overrideTag);
                break;
        }
    }

    /// <summary>For clips that end an attack by name.</summary>
    public void EndedAttack()
    {
        ResetVelocity();
        FinishCurrentAttack();
    }

    private void FinishCurrentAttack()
    {
        isAttacking = false;
        float cooldown = 0;
        if (GetAttackDetail()?.data.attack is { } attack)
        {
            cooldown = attack.cooldown;
            if (++currentAttackRepetition >= attack.repeat)
            {
                currentAttackRepetition = 0;
                int count = enemyAttackData!.attackSequence.Count;
                currentAttackIndex = enemyAttackData.isRandomAttackSequence ? Rng.Index(count) : (currentAttackIndex + 1) % count;
            }
        }
        turningDisabled = false;
        StopMoving();
        PlayIdle();
        isAttackOnCooldown = true;
        this.CallAfter(endCooldown ??= () => isAttackOnCooldown = false, cooldown);
    }

    /// <summary>An attack of the kind's own begins: time for its telegraph. There is a target.</summary>
    public virtual void NotifyAttackStart(float castTime, string attackTag) { }

    /// <summary>An attack of the kind's own strikes. There is a target.</summary>
    public virtual void NotifyAttack(string attackTag) { }

    // Blows.

    private void Strike(EnemyAttackDataSetter.EnemyAttackStruct detail, MeleeAttackDefinition blow)
    {
        var place = Transform.Position + Transform.Forward * Reach;
        for (int wave = 0; wave < blow.waves; wave++)
            if (wave == 0)
                StrikeWave(detail, blow, place);
            else
                this.CallAfter(() => StrikeWave(detail, blow, place), blow.waveInterval * wave);
    }

    private void StrikeWave(EnemyAttackDataSetter.EnemyAttackStruct detail, MeleeAttackDefinition blow, Vector3 place)
    {
        if (isDead || !activeTarget.Alive())
            return;
        bool isHit = Vector3.Distance(activeTarget.Transform.Position, place) < blow.hitAreaSize * 0.5f;
        switch (blow.shape)
        {
            case EnemyMeleeAttackShapes.Basic:
                if (isHit)
                    MeleeOnHit();
                break;
            case EnemyMeleeAttackShapes.SmashFront:
                if (detail.groundHitVfx is { } groundHitVfx)
                    ST.GameplayManager.ShowVfx(groundHitVfx, place, Quaternion.Identity, GroundEffectLife);
                if (isHit)
                    MeleeOnHit();
                break;
            case EnemyMeleeAttackShapes.Rush:
                Rush();
                break;
            // Strikes of the kinds' own.
            case EnemyMeleeAttackShapes.SwipeFront or EnemyMeleeAttackShapes.ConeFront or EnemyMeleeAttackShapes.Whirl or EnemyMeleeAttackShapes.Leap
                or EnemyMeleeAttackShapes.SpecialEffect:
                break;
            default:
                throw new ArgumentOutOfRangeException(nameof(blow), blow.shape, null);
        }
    }

    /// <summary>Charges ahead and hits whom it meets, once.</summary>
    private void Rush()
    {
        StopMoving();
        disablingKnockback = true;
        var (speed, width) = IsElite ? (30, 2.25f) : (24, 1.5f);
        var way = Transform.Forward;
        bool hasHit = false;
        Calls.During(this, RushSeconds, step =>
        {
            // It stops at the one whom it hits, or it would carry him off.
            if (isDead || hasHit)
                return;
            if (rb.Alive() && !rb.IsKinematic)
                rb.Velocity = (way * speed * (1 - step.Progress)).WithY(rb.Velocity.Y);
            if (!activeTarget.Alive() || Vector3.Distance(Transform.Position, activeTarget.Transform.Position) >= width)
                return;
            hasHit = true;
            ResetVelocity();
            MeleeOnHit();
        }, () => disablingKnockback = false);
    }

    /// <summary>Full damage to the target.</summary>
    public void MeleeOnHit()
    {
        if (!activeTarget.Alive())
            return;
        DealDamage(activeTarget);
        if (activeTarget.Alive() && lastStruck?.targetActorOnHitVfx is { } hitVfx)
            ST.GameplayManager.ShowVfx(hitVfx, activeTarget.center.Position, Quaternion.Identity, HitEffectLife);
    }

    // Shots.

    private void Shoot(EnemyAttackDataSetter.EnemyAttackStruct detail)
    {
        var shots = detail.data.attack.rangedAttackDefinition;
        for (int wave = 0; wave < shots.waves; wave++)
        {
            float angle = Rng.Between(0, 360);
            if (wave == 0)
                ShootWave(detail, shots, angle);
            else
                this.CallAfter(() => ShootWave(detail, shots, angle), shots.waveInterval * wave);
        }
    }

    private void ShootWave(EnemyAttackDataSetter.EnemyAttackStruct detail, in RangedAttackDefinition shots, float angle)
    {
        if (isDead || !activeTarget.Alive())
            return;
        turningDisabled = false;
        for (int n = 0; n < shots.projectileCountAtSameTime; n++)
            foreach (var muzzle in projectileSpawnPoints)
            {
                if (detail.projectileOnFireVfx is { } fireVfx)
                    ST.GameplayManager.ShowVfx(fireVfx, muzzle.Position, Quaternion.Identity, HitEffectLife);
                ST.ProjectileManager.AddGuidedProjectile(Aim(detail, shots, muzzle.Position, angle + 360f / shots.projectileCountAtSameTime * n));
            }
    }

    private ProjectileOrder Aim(EnemyAttackDataSetter.EnemyAttackStruct detail, in RangedAttackDefinition shots, Vector3 muzzle, float angle)
    {
        var target = activeTarget!.Transform.Position;
        float hitRadius = shots.hitSqr > 0 ? shots.hitSqr : 1, anySpeed = Rng.Between(shots.projectileSpeed.X, shots.projectileSpeed.Y);
        var order = new ProjectileOrder(
            false, detail.projectilePrefab, muzzle, new(this, activeTarget),
            (actors, place) => Land(detail, actors, place, null, hitRadius), shots.projectileSpeed.X,
            sineFrequency: shots.slitherFreq, sineAmplitude: shots.slitherSine, projectileHitRadiusSqr: hitRadius);
        switch (shots.shape)
        {
            case EnemyRangedAttackShapes.Basic:
                var aim = cacheTargetPosForStationaryRotation;
                order.nonGuidedTargetPosition = aim + (aim - muzzle).Unit() * Overshoot;
                (order.easing, order.easingMagnitude) = (shots.ease, shots.easeMagnitude + 1);
                break;
            case EnemyRangedAttackShapes.V or EnemyRangedAttackShapes.Burst or EnemyRangedAttackShapes.HalfCircle or EnemyRangedAttackShapes.Circle:
                var (sine, cosine) = MathF.SinCos(angle * MathF.PI / 180);
                order.nonGuidedTargetPosition = muzzle + new Vector3(cosine, 0, sine) * RingDistance;
                order.travelSpeed = anySpeed;
                break;
            case EnemyRangedAttackShapes.Rain:
                var over = Rng.InDisc() * shots.areaSize;
                order.projectileSpawnPosition = target + new Vector3(over.X, Rng.Between(15, 18), over.Y);
                order.animatedAppear = true;
                order.travelSpeed = anySpeed;
                Fall(detail, ref order, order.projectileSpawnPosition.WithY(target.Y) + Scatter(shots.rainOffset, shots.rainOffset), 0.1f);
                break;
            case EnemyRangedAttackShapes.Mortar:
                order.arcHeight = shots.archHeight < 1 ? LobHeight : shots.archHeight;
                Fall(
                    detail, ref order,
                    target + Scatter(shots.projectileSpread.X, shots.projectileSpread.Y) + Scatter(shots.rainOffset, shots.rainOffset), 0.01f);
                break;
            case EnemyRangedAttackShapes.Homing:
                order.isGuided = true;
                break;
        }
        return order;
    }

    /// <summary>Lets a shot come down on a marked place.</summary>
    private void Fall(EnemyAttackDataSetter.EnemyAttackStruct detail, ref ProjectileOrder order, Vector3 place, float lift)
    {
        var mark = ST.ContentManager.InstantiatePrefabNonAsync("DangerZoneCircle", place + Vector3.UnitY * lift);
        if (mark is not null)
        {
            mark.Transform.LocalScale *= MarkSize;
            // What falls from above meets his head, what comes in an arc his side.
            float touch = order.arcHeight > 0 ? 1 : 1 + MathF.Sqrt(FallRadiusSqr);
            WarningMark.Tell(mark, ProjectileManager.SecondsOfFlight(order.projectileSpawnPosition, place, order.travelSpeed, touch));
            // If nothing ever lands there.
            mark.Destroy(LongestFall);
        }
        order.nonGuidedTargetPosition = place;
        order.projectileHitRadiusSqr = FallRadiusSqr;
        order.actionOnHit = (actors, hit) => Land(detail, actors, hit, mark, FallRadiusSqr);
    }

    private static Vector3 Scatter(float x, float z) => new(Rng.Between(-x, x), 0, Rng.Between(-z, z));

    /// <summary>Something of this enemy has landed: full damage to a receiver whose centre is near enough.</summary>
    /// <param name="dangerZone">Its mark on the ground, which goes now.</param>
    public void ProjectileOnHit(
        ProjectileActors actors, Vector3 hitPosition, SceneObject? dangerZone, float sqrHitRadius, SceneObject? hitVfx = null,
        [CallerMemberName] string blow = "") =>
        Land(lastStruck, actors, hitPosition, dangerZone, sqrHitRadius, hitVfx, blow);

    /// <inheritdoc cref="ProjectileOnHit"/>
    /// <param name="sender">The attack that has sent it.</param>
    private void Land(
        EnemyAttackDataSetter.EnemyAttackStruct? sender, ProjectileActors actors, Vector3 hitPosition, SceneObject? dangerZone, float sqrHitRadius,
        SceneObject? hitVfx = null, [CallerMemberName] string blow = "")
    {
        dangerZone?.Destroy();
        if (!actors.receiver.Alive())
            return;
        if (Vector3.DistanceSquared(actors.receiver.center.Position, hitPosition) < sqrHitRadius)
            DealDamage(actors.receiver, blow: blow);
        if (performantMode)
            return;
        if (sender?.targetActorOnHitVfx is { } ownVfx)
            ST.GameplayManager.ShowVfx(ownVfx, hitPosition, Quaternion.Identity, HitEffectLife);
        if (hitVfx is not null)
            ST.GameplayManager.SpawnVfx(hitVfx, hitPosition, Quaternion.Identity, HitEffectLife);
    }
}
