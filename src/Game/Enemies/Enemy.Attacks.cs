using System.Numerics;
using System.Runtime.CompilerServices;
using static Game.RectangularDangerZoneController;

namespace Game;

// Runs the attacks listed in the template one after another. The animation clip drives each attack: its events are "as" (aim), "ax" (strike) and "ae" (end).
// The clip's speed is adjusted so that it strikes at the end of the wind-up.
public partial class Enemy
{
    /// <summary>Distance between the enemy and the center of the area that its melee attacks hit.</summary>
    private const float MeleeDistance = 3;

    /// <summary>Minimum distance between the target and the edge of the hit area when an enemy strikes from behind others.</summary>
    private const float StrikeMargin = 1;

    /// <summary>Seconds until the clip's speed is adjusted. The clip must have started by then.</summary>
    private const float SpeedDelay = 0.1f;

    /// <summary>Fraction (0 to 1) of the wind-up during which the clip plays slowly.</summary>
    private const float SlowShare = 0.75f;

    /// <summary>
    /// Height above the ground of the effect that announces a strike. Without it, a danger zone on a low bridge would be drawn on the ground below the bridge.
    /// </summary>
    private const float ZoneLift = 0.075f;

    private const float RushSeconds = 0.8f;
    private const float HitEffectSeconds = 1.5f;
    private const float GroundEffectSeconds = 3;

    /// <summary>Distance that a projectile with the shape `Basic` flies past its target.</summary>
    private const float Overshoot = 6;

    private const float RingDistance = 25;
    private const float LobHeight = 6;

    /// <summary>Scale of the danger zone under falling projectiles.</summary>
    private const float FallZoneScale = 2.5f;

    private const float FallRadiusSqr = 2.1f;
    private const double MaxFallSeconds = 12;

    private Action? adjustSpeed;
    private Action? speedUpStrike;
    private Action? endCooldown;

    /// <summary>Delayed steps of the enemy's attacks. They are canceled if an attack is interrupted.</summary>
    private readonly List<Call> delayedSteps = [];

    private Call rush;
    private bool hasStruck;

    /// <summary>The effect that announces the current strike, and the game time at which it ends. Afterward, it is reused.</summary>
    private (SceneObject Effect, double End)? castEffect;

    /// <summary>The attack that struck last. Its projectiles can land after the next attack has started.</summary>
    private EnemyAttackDataSetter.EnemyAttackStruct? lastAttack;

    private bool IsElite => genericType == EnemyGenericType.EliteMob;

    /// <summary>Not used by the game.</summary>
    public EnemyAttackDataSetter.EnemyAttackStruct? activeAttackDetail => GetAttackDetail();

    /// <summary>Returns the current attack, or the next one while the enemy isn't attacking. Null if the enemy has no attacks.</summary>
    public EnemyAttackDataSetter.EnemyAttackStruct? GetAttackDetail() => enemyAttackData.OrNull()?.attackSequence.GetValueOrDefault(currentAttackIndex);

    /// <summary>Returns the squared distance within which the next attack starts.</summary>
    public float GetAttackRange()
    {
        float range = GetAttackDetail()?.data.attack.squaredRange ?? stats.GetActualStatCapped(Stat.AttackRange);
        return isUprooted ? MathF.Min(range, SquaredUprootedRange) : range;
    }

    /// <summary>
    /// Squared distance within which the next attack still hits a target that stands still. An enemy that waits behind others strikes from there. 0 for other
    /// attacks, which need their normal range.
    /// </summary>
    private float SquaredStrikeReach
    {
        get
        {
            if (GetAttackDetail()?.data.attack is not { type: EnemyAttackType.Melee, meleeAttackDefinition: var melee }
                || melee.shape is not (EnemyMeleeAttackShapes.Basic or EnemyMeleeAttackShapes.SmashFront))
                return 0;
            float reach = MeleeDistance + melee.hitAreaSize / 2 - StrikeMargin;
            return reach * reach;
        }
    }

    /// <summary>
    /// Whether this enemy can walk although its type is rooted to the ground. In game modes where all enemies hunt the hero, crowds of rooted ones would
    /// otherwise shoot at him from afar.
    /// </summary>
    private bool isUprooted;

    /// <summary>
    /// Maximum squared attack range while <see cref="isUprooted"/> is set. Even the shortest weapons reach this far. Otherwise these enemies could shoot a
    /// standing hero from just outside his range.
    /// </summary>
    private const float SquaredUprootedRange = 9;

    private void RestartAttacks() =>
        currentAttackIndex = enemyAttackData.OrNull() is { isRandomAttackSequence: true } attacks ? Rng.Index(attacks.attackSequence.Count) : 0;

    /// <summary>Starts the next attack if the enemy can attack now.</summary>
    public void AttackTarget()
    {
        if (GetAttackDetail() is not { } detail || state == EnemyState.Spawning || !CanOperate || isAttackOnCooldown || isAttacking
            || AttackDisabledByAnActiveTalent || activeTarget.Alive() && !activeTarget.CanBeTargeted)
            return;
        var attack = detail.data.attack;
        isAttacking = true;
        hasStruck = false;
        dangerZones.RemoveAll(static old => !old.Alive());
        delayedSteps.RemoveAll(static old => !old.IsWaiting);
        // Turn first, because melee attacks keep their direction from here on.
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
        StepAfter(SpeedDelay, adjustSpeed ??= AdjustSpeed);
    }

    /// <summary>
    /// Cancels an attack that hasn't struck yet, so that the enemy starts it again with a new danger zone. Called when the enemy is thrown, and after a
    /// freeze, which removes the danger zones.
    /// </summary>
    public void RestartWindUp()
    {
        if (!isAttacking || hasStruck || isDead)
            return;
        AbortAttack();
        animator.PlayAnim(animationName_Idle, isForced: true, isCrossFade: true);
    }

    /// <summary>
    /// Interrupts the enemy so that something can throw or carry it. It struggles until the holder releases <see cref="thrown"/>.
    /// </summary>
    public void BeginThrow(object holder)
    {
        rush.Cancel();
        thrown.Set(this, false);
        StopMoving();
        RestartWindUp();
        thrown.Set(holder, true);
        if (CanOperate && state != EnemyState.Spawning)
            animator.PlayAnim(animationName_Run, isCrossFade: true);
    }

    /// <summary>Shows the danger zone of a rush, and lets the enemy keep aiming during the wind-up.</summary>
    private void OnAttackStarted(EnemyAttack attack)
    {
        if (attack is not { type: EnemyAttackType.Melee, meleeAttackDefinition.shape: EnemyMeleeAttackShapes.Rush })
            return;
        turningDisabled = false;
        ShowLine(attack.castTime, IsElite ? 3 : 1.25f);
    }

    /// <summary>Adjusts the clip's speed to the duration of the wind-up. Cancels the attack if the clip has no events, because it would never strike.</summary>
    private void AdjustSpeed()
    {
        if (!CanOperate)
            return;
        if (GetAttackDetail() is not { } detail || SecondsToStrike() is not { } length)
        {
            AbortAttack();
            return;
        }
        var attack = detail.data.attack;
        bool isMelee = attack.type == EnemyAttackType.Melee;
        if (detail.castVfx is { } castVfx)
        {
            var position = Transform.Position + Transform.Forward * (isMelee ? MeleeDistance : 1) + Vector3.UnitY * ZoneLift;
            var effect = ST.GameplayManager.ShowVfx(
                castVfx, isMelee ? RaiseToTarget(position) : position, Quaternion.Identity, attack.castTime,
                isMelee ? attack.meleeAttackDefinition.hitAreaSize : 1);
            WarningMark.SetSeconds(effect.Object, attack.castTime);
            castEffect = (effect.Object, Time.Now + attack.castTime);
        }
        if (attack is { type: EnemyAttackType.Range, rangedAttackDefinition.showFrontalLineIndicator: true }
            && (IsElite || !performantMode && ST.GameplayManager.Rules.enemiesHunt))
            ShowLine(attack.castTime, IsElite ? 2.25f : 0.55f);
        SetAnimatorSpeed(length / (2 * attack.castTime));
        StepAfter(attack.castTime * SlowShare, speedUpStrike ??= SpeedUpStrike);
    }

    /// <summary>
    /// Raises the center of a melee attack to the ground below the target. If the target is on a steep slope or a ledge, the danger zone would otherwise be
    /// hidden in the ground.
    /// </summary>
    private Vector3 RaiseToTarget(Vector3 center)
    {
        const float maxJumpHeight = 3;
        return activeTarget.Alive() && Physics.RayCast(
            activeTarget.Transform.Position + Vector3.UnitY, -Vector3.UnitY, out var ground, 1 + maxJumpHeight, ST.validSpawnLayerMask)
            ? center.WithY(MathF.Max(center.Y, ground.Point.Y + ZoneLift))
            : center;
    }

    private void SpeedUpStrike()
    {
        if (isAttacking && !isDead && GetAttackDetail() is { data.attack.castTime: var castTime } && SecondsToStrike() is { } length)
            SetAnimatorSpeed(length / (castTime * (1 - SlowShare)));
    }

    /// <summary>Returns the seconds between the aim and strike events of the current clip at normal speed, or null if it doesn't have both.</summary>
    private float? SecondsToStrike() =>
        animator.animatorComponent.Alive() && animator.animatorComponent.CurrentState().Clip is { Events: [var aim, var strike, ..] } clip
            ? (strike.Progress - aim.Progress) * clip.Length
            : null;

    /// <summary>Shows a danger zone on the ground ahead, for a rush or a projectile.</summary>
    private void ShowLine(float castTime, float width)
    {
        if (ST.ContentManager.CreateDangerZoneRect(Transform.Position, Transform.Rotation) is not { } line)
            return;
        dangerZones.Add(line.Object);
        line.Appear(
            Transform.Position, Transform.Forward, castTime, 10, width, 0.3f, IsElite, snapTo: Transform,
            matchRotation: true, snapOffset: Vector3.UnitY * 0.25f,
            animationType: IsElite ? DangerZoneAnimationType.FadeInOut : DangerZoneAnimationType.FadeOutSlow);
    }

    /// <inheritdoc cref="ContentDatabase.ShowDangerZoneCircle"/>
    public SceneObject? ShowDangerZoneCircle(
        Vector3 pos, float duration, float initialVal, float finalVal, Transform? snapTo = null, float stopSnapAfter = 0, Vector3? snapOffset = null)
    {
        var circle = ST.ContentManager.ShowDangerZoneCircle(pos, duration, initialVal, finalVal, snapTo, stopSnapAfter, snapOffset);
        if (circle is not null)
            dangerZones.Add(circle);
        return circle;
    }

    public void ClearDangerZones() => dangerZones.DestroyAll();

    /// <summary>Ends the current attack early. The enemy can then walk, turn and attack again.</summary>
    private void AbortAttack()
    {
        isAttacking = turningDisabled = isJumping = false;
        InterruptAttack();
    }

    /// <summary>Removes the danger zones of an attack that can't continue, and cancels its delayed steps.</summary>
    public virtual void InterruptAttack()
    {
        foreach (var step in delayedSteps)
            step.Cancel();
        delayedSteps.Clear();
        // The wind-up is played slowly.
        SetAnimatorSpeed(1);
        ClearDangerZones();
        if (castEffect is { } cast && cast.End > Time.Now && cast.Effect.Alive())
            cast.Effect.Active = false;
        castEffect = null;
    }

    /// <summary>Runs a step of an attack after a delay, unless the attack is interrupted before.</summary>
    protected void StepAfter(float seconds, Action step) => delayedSteps.Add(Calls.After(this, seconds, step));

    /// <summary>Handles the events of attack clips: "as" (aim), "ax" (strike) and "ae" (end).</summary>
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
        lastAttack = detail;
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

    public void EndedAttack()
    {
        var velocity = rb.OrNull()?.Velocity;
        ResetVelocity();
        FinishCurrentAttack();
        // A rush continues after its animation.
        if (disablingKnockback && velocity is { } rush)
            rb!.Velocity = rush;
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

    /// <summary>
    /// Called when the wind-up of an `Override` attack starts, to show its danger zone. Only called while there is an <see cref="activeTarget"/>.
    /// </summary>
    public virtual void NotifyAttackStart(float castTime, string attackTag) { }

    /// <summary>Called when an `Override` attack strikes. Only called while there is an <see cref="activeTarget"/>.</summary>
    public virtual void NotifyAttack(string attackTag) { }

    private void Strike(EnemyAttackDataSetter.EnemyAttackStruct detail, MeleeAttackDefinition melee)
    {
        var position = Transform.Position + Transform.Forward * MeleeDistance;
        for (int wave = 0; wave < melee.waves; wave++)
            if (wave == 0)
                StrikeWave(detail, melee, position);
            else
                this.CallAfter(() => StrikeWave(detail, melee, position), melee.waveInterval * wave);
    }

    private void StrikeWave(EnemyAttackDataSetter.EnemyAttackStruct detail, MeleeAttackDefinition melee, Vector3 position)
    {
        if (isDead || !activeTarget.Alive())
            return;
        bool isHit = Vector3.Distance(activeTarget.Transform.Position, position) < melee.hitAreaSize * 0.5f;
        switch (melee.shape)
        {
            case EnemyMeleeAttackShapes.Basic:
                if (isHit)
                    MeleeOnHit();
                break;
            case EnemyMeleeAttackShapes.SmashFront:
                // If the target has escaped uphill, the effect would otherwise appear in the air.
                if (detail.groundHitVfx is { } groundHitVfx)
                    ST.GameplayManager.ShowVfx(groundHitVfx, isHit ? RaiseToTarget(position) : position, Quaternion.Identity, GroundEffectSeconds);
                if (isHit)
                    MeleeOnHit();
                break;
            case EnemyMeleeAttackShapes.Rush:
                Rush();
                break;
            // These shapes have no default behavior.
            case EnemyMeleeAttackShapes.SwipeFront or EnemyMeleeAttackShapes.ConeFront or EnemyMeleeAttackShapes.Whirl or EnemyMeleeAttackShapes.Leap
                or EnemyMeleeAttackShapes.SpecialEffect:
                break;
            default:
                throw new ArgumentOutOfRangeException(nameof(melee), melee.shape, null);
        }
    }

    /// <summary>Charges ahead for <see cref="RushSeconds"/>, or until the enemy hits its target.</summary>
    private void Rush()
    {
        StopMoving();
        thrown.Set(this, true);
        ShowLeap();
        var (speed, width) = IsElite ? (30, 2.25f) : (24, 1.5f);
        var direction = Transform.Forward;
        bool hasHit = false;
        rush = Calls.During(this, RushSeconds, step =>
        {
            if (isDead)
                return;
            // Stop at the target. Otherwise the enemy would push it along.
            if (hasHit)
            {
                PlayIdle();
                return;
            }
            if (rb.Alive() && !rb.IsKinematic)
                rb.Velocity = (direction * speed * (1 - step.Progress)).WithY(rb.Velocity.Y);
            if (!activeTarget.Alive() || Vector3.Distance(Transform.Position, activeTarget.Transform.Position) >= width)
                return;
            hasHit = true;
            animator.ResetLayerWeights();
            ResetVelocity();
            MeleeOnHit();
        }, () => thrown.Set(this, false));
    }

    /// <summary>Shows a leap until another animation starts. Meanwhile, the attack clip must continue until its last event.</summary>
    private void ShowLeap() => animator.PlayAbove("Rush");

    /// <summary>Deals full damage to the target and shows the attack's hit effect.</summary>
    public void MeleeOnHit()
    {
        if (!activeTarget.Alive())
            return;
        DealDamage(activeTarget);
        if (activeTarget.Alive() && lastAttack?.targetActorOnHitVfx is { } hitVfx)
            ST.GameplayManager.ShowVfx(hitVfx, activeTarget.center.Position, Quaternion.Identity, HitEffectSeconds);
    }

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
        if (!CanOperate || !activeTarget.Alive())
            return;
        turningDisabled = false;
        for (int n = 0; n < shots.projectileCountAtSameTime; n++)
            foreach (var muzzle in projectileSpawnPoints)
            {
                if (detail.projectileOnFireVfx is { } fireVfx)
                    ST.GameplayManager.ShowVfx(fireVfx, muzzle.Position, Quaternion.Identity, HitEffectSeconds);
                ST.ProjectileManager.AddGuidedProjectile(Aim(detail, shots, muzzle.Position, angle + 360f / shots.projectileCountAtSameTime * n));
            }
    }

    private ProjectileOrder Aim(EnemyAttackDataSetter.EnemyAttackStruct detail, in RangedAttackDefinition shots, Vector3 muzzle, float angle)
    {
        var target = activeTarget!.Transform.Position;
        float hitRadius = shots.hitSqr > 0 ? shots.hitSqr : 1, randomSpeed = Rng.Between(shots.projectileSpeed.X, shots.projectileSpeed.Y);
        var order = new ProjectileOrder(
            isGuided: false, detail.projectilePrefab, muzzle, new(this, activeTarget),
            (actors, position) => Land(detail, actors, position, dangerZone: null, hitRadius), shots.projectileSpeed.X,
            sineFrequency: shots.slitherFreq, sineAmplitude: shots.slitherSine, projectileHitRadiusSqr: hitRadius);
        switch (shots.shape)
        {
            case EnemyRangedAttackShapes.Basic:
                var aim = cacheTargetPosForStationaryRotation;
                order.nonGuidedTargetPosition = aim + (aim - muzzle).Unit() * Overshoot;
                order.easing = shots.ease;
                order.easingMagnitude = shots.easeMagnitude + 1;
                break;
            case EnemyRangedAttackShapes.V or EnemyRangedAttackShapes.Burst or EnemyRangedAttackShapes.HalfCircle or EnemyRangedAttackShapes.Circle:
                var (sine, cosine) = MathF.SinCos(angle * MathF.PI / 180);
                order.nonGuidedTargetPosition = muzzle + new Vector3(cosine, 0, sine) * RingDistance;
                order.travelSpeed = randomSpeed;
                break;
            case EnemyRangedAttackShapes.Rain:
                var offset = Rng.InDisc() * shots.areaSize;
                order.projectileSpawnPosition = target + new Vector3(offset.X, Rng.Between(15, 18), offset.Y);
                order.animatedAppear = true;
                order.travelSpeed = randomSpeed;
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

    /// <summary>Sends a projectile to a position on the ground and shows a danger zone there.</summary>
    private void Fall(EnemyAttackDataSetter.EnemyAttackStruct detail, ref ProjectileOrder order, Vector3 position, float lift)
    {
        var zone = ST.ContentManager.InstantiatePrefabNonAsync("DangerZoneCircle", position + Vector3.UnitY * lift);
        if (zone is not null)
        {
            zone.Transform.LocalScale *= FallZoneScale;
            // A projectile from above hits the hero's head, so it lands earlier than a lobbed one, which hits his side.
            float touch = order.arcHeight > 0 ? 1 : 1 + MathF.Sqrt(FallRadiusSqr);
            WarningMark.SetSeconds(zone, ProjectileManager.SecondsOfFlight(order.projectileSpawnPosition, position, order.travelSpeed, touch));
            // Remove the danger zone even if the projectile never lands.
            zone.Destroy(MaxFallSeconds);
        }
        order.nonGuidedTargetPosition = position;
        order.projectileHitRadiusSqr = FallRadiusSqr;
        order.actionOnHit = (actors, hit) => Land(detail, actors, hit, zone, FallRadiusSqr);
    }

    private static Vector3 Scatter(float x, float z) => new(Rng.Between(-x, x), 0, Rng.Between(-z, z));

    /// <summary>Not used by the game.</summary>
    public void ProjectileOnHit(
        ProjectileActors actors, Vector3 hitPosition, SceneObject? dangerZone, float sqrHitRadius, SceneObject? hitVfx = null,
        [CallerMemberName] string attackName = "") =>
        Land(lastAttack, actors, hitPosition, dangerZone, sqrHitRadius, hitVfx, attackName);

    /// <summary>Deals full damage to the receiver if its center is close enough to the point of impact, and shows the hit effects.</summary>
    /// <param name="dangerZone">The projectile's danger zone, which is destroyed, or null.</param>
    /// <param name="sender">The attack that launched the projectile, or null.</param>
    private void Land(
        EnemyAttackDataSetter.EnemyAttackStruct? sender, ProjectileActors actors, Vector3 hitPosition, SceneObject? dangerZone, float sqrHitRadius,
        SceneObject? hitVfx = null, [CallerMemberName] string attackName = "")
    {
        dangerZone?.Destroy();
        if (!actors.receiver.Alive())
            return;
        if (Vector3.DistanceSquared(actors.receiver.center.Position, hitPosition) < sqrHitRadius)
            DealDamage(actors.receiver, attackName: attackName);
        if (performantMode)
            return;
        if (sender?.targetActorOnHitVfx is { } ownVfx)
            ST.GameplayManager.ShowVfx(ownVfx, hitPosition, Quaternion.Identity, HitEffectSeconds);
        if (hitVfx is not null)
            ST.GameplayManager.SpawnVfx(hitVfx, hitPosition, Quaternion.Identity, HitEffectSeconds);
    }
}
