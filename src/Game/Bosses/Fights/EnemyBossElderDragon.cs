using System.Collections;
using System.Numerics;
using System.Runtime.CompilerServices;
using static Game.RectangularDangerZoneController;

namespace Game;

/// <summary>
/// Drops meteors, dashes through the hero, throws fireballs and lands with deadly force. When berserk, the dragon also breathes a beam of fire.
/// </summary>
public class EnemyBossElderDragon : EnemyBoss
{
    private const string transitionToFly_Anim = "Transition_ToFly", transitionToGround_Anim = "Transition_ToGround", flyRun_Anim = "Run_Fly_Forward",
        flyIdle_Anim = "Fly_Idle", meteorShower_Anim = "MeteorRain", beam_Anim = "Beam", flyMortar_Anim = "FlyMortar";

    private const float deepBreathCastTime = 2;
    private const float deepBreathRotationSpeed = 8;

    /// <summary>Distance behind the hero at which the dash ends.</summary>
    private const float deepBreathDistance = 11;

    private const float deepBreathSpeed = 25;
    private const float meteorShowerCastTime = 2;
    private const float meteorCount = 5;

    /// <summary>Chance (0 to 1) that an impact leaves a wandering flame while the dragon is berserk.</summary>
    private const float flameOrbChance = 0.1f;

    private const float mortarTravelSpeed = 8;
    private const float mortarCount = 3;
    private const float crushFlyDuration = 1.75f;

    /// <summary>Seconds between the landing and its damage.</summary>
    private const float LandingSeconds = 0.4f;

    /// <summary>Length of the beam's danger zone beyond the hero.</summary>
    private const float beamDistance = 8;

    /// <summary>Factor for the number of projectiles while the dragon is berserk.</summary>
    private const float BerserkCountFactor = 1.5f;

    private const float DeadlyDamage = 9_999_999;

    /// <summary>Damage that burning ground deals twice per second, as a percentage of the hero's maximum health. Overlapping fires add up.</summary>
    private const float GroundFireDamage = 4;

    /// <summary>How long burning ground deals damage, in seconds. The last flames die out soon afterward.</summary>
    private const float GroundFireSeconds = 4.4f;

    /// <summary>How long the dragon's throat glows before he breathes fire, in seconds.</summary>
    private const float KindleSeconds = 0.9f;

    /// <summary>Scale of the flash at the dragon's mouth when he fires.</summary>
    private const float FlashSize = 0.6f;

    /// <summary>Burning ground that the dash leaves behind.</summary>
    public FlamethrowerController dragonBlastGround = null!;

    /// <summary>Shown on the ground when the dragon lands.</summary>
    public SceneObject landVfxPrefab = null!;

    public FlamethrowerController fireBreathVfxPrefab = null!;
    public SceneObject fireBallVfxPrefab = null!;

    /// <summary>Shown at the dragon's mouth when he fires, and where a fireball lands.</summary>
    public SceneObject fireBallExplosionVfxPrefab = null!;

    /// <summary>A flame that wanders around.</summary>
    public FlamethrowerController fireOrbVfxPrefab = null!;

    public SceneObject meteorVfxPrefab = null!;

    /// <summary>Warns of the deadly landing.</summary>
    public SceneObject? deadlyMark;

    /// <summary>Shadow on the ground while the dragon flies to the hero.</summary>
    public SceneObject? flightShadow;

    /// <summary>Burning areas. They remain when the dragon is staggered.</summary>
    [NotAuthored] public List<FlamethrowerController> activeEntities = [];

    private bool IsFlying => animator.GetCurrentAnim() is transitionToFly_Anim or flyRun_Anim or flyIdle_Anim;

    private Transform Mouth => projectileSpawnPoints[0];

    private ProjectileActors Actors => new(this, activeTarget!);

    protected override bool IsThreatening => base.IsThreatening || activeEntities.Exists(static fire => fire.Alive() && !fire.disabled);

    public override IEnumerator Start()
    {
        defaultAnim = transitionToGround_Anim;
        staggerAnim = "Combat_Ground_Stun";
        return base.Start();
    }

    protected override void OnEngaged() => ST.AudioManager.PlaySound("ElderDragonEngaged");

    protected override void OnDeath() => ST.AudioManager.PlaySound("ElderDragonDeath");

    protected override void OnStaggered() => ShowShadow(false);

    protected override void OnBossReset()
    {
        activeEntities.DestroyAll();
        ShowShadow(false);
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        activeEntities.DestroyAll();
    }

    protected override IEnumerator EngagedNormal() => InTurn(
        (PerformMeteorShower, 2.5f), (PerformMeteorShower, 2.5f), (PerformDeepBreath, 4),
        (PerformDeepBreath, 4), (PerformMortarCombo, 4), (PerformMortarCombo, 5),
        (PerformCrush, 3));

    protected override IEnumerator EngagedBerserk()
    {
        if (IsFlying)
        {
            // Otherwise the dragon would glide to the end of his flight in the pose of the next attack.
            while (IsFlying)
                yield return null;
            yield return Wait.Seconds(LandingSeconds);
        }
        yield return InTurn(
            (PerformMeteorShower, 1.75f), (PerformBeam, 3.5f), (PerformMeteorShower, 1.75f),
            (PerformMeteorShower, 1.75f), (PerformCrush, 3.5f), (PerformBeam, 3.5f),
            (PerformDeepBreath, 3.5f), (PerformDeepBreath, 3.5f), (PerformMortarCombo, 3.5f), (PerformCrush, 3));
    }

    public void PerformMeteorShower()
    {
        canRotate = false;
        Fly(meteorShower_Anim);
        skin.OrNull()?.Kindle(KindleSeconds);
        ST.AudioManager.PlaySound("ElderDragonMeteorShower");
        After(0.1f, () =>
        {
            var hero = activeTarget!.Transform.Position;
            for (int k = 0; k < Count(meteorCount); k++)
                DropMeteor(k == 0 ? hero : hero + new Vector3(Rng.Between(-7, 7), 0, Rng.Between(-7, 7)), k * 0.15f);
        });
    }

    private void DropMeteor(Vector3 position, float delay)
    {
        SceneObject? mark = null;
        mark = MarkCircle(position, meteorShowerCastTime, initialVal: 0.25f, finalVal: 6, delay, () =>
        {
            // Destroyed by its own timer, so that the meteor disappears even if the fight ends while it falls.
            meteorVfxPrefab.Instantiate(position).Destroy(3.175);
            After(0.175f, () => ProjectileOnHit(Actors, position, 10, mark, hitVfx: false, isOneShot: false));
        });
        After(delay + 1.3f, FlashMouth);
    }

    public void PerformDeepBreath()
    {
        canRotate = true;
        var (here, hero) = (Transform.Position, activeTarget!.Transform);
        var goal = ST.TryGetWalkablePosBehindPos(here, hero.Position, deepBreathDistance) ?? hero.Position - hero.Forward * deepBreathDistance;
        float length = Vector3.Distance(here, goal);
        MarkPath(deepBreathCastTime, length, 5, DangerZoneAnimationType.FadeOut, isGrowing: true);
        Fly(transitionToFly_Anim);
        rotationSpeed = deepBreathRotationSpeed;
        After(1.5f, () => canRotate = false);
        After(deepBreathCastTime, () => Dash(WalkableLength(length)));
    }

    /// <summary>
    /// Returns the length of a dash that ends on walkable ground. The dragon has turned since he chose his destination, so it may now be behind a wall.
    /// </summary>
    private float WalkableLength(float maxLength)
    {
        const float step = 1;
        for (float length = maxLength; length > 0; length -= step)
            if (PathService.Active?.Grid?.IsWalkable(Transform.Position + Transform.Forward * length) != false)
                return length;
        return maxLength;
    }

    private void Dash(float length)
    {
        const float hitRange = 2.5f;
        ST.AudioManager.PlaySound("ElderDragonBeam");
        Fly(flyRun_Anim);
        ST.CameraManager.TriggerShake(CameraShake.Large);
        skin.OrNull()?.Kindle(0.1);
        bool hasHit = false;
        int fires = 0;
        var start = Transform.Position;
        Transform.TweenPosition(Transform.Position + Transform.Forward * length, deepBreathSpeed).BySpeed().Delay(0.1).Ease(Ease.OutSine).Id(BossTransform)
            .OnStep(_ =>
            {
                // Follow rising ground instead of flying into it.
                var position = Transform.Position;
                Transform.Position = position.WithY(MathF.Max(position.Y, Terrain.HeightAt(position)));
                if (!hasHit && activeTarget.Alive() && Vector3.Distance(activeTarget.Transform.Position, Transform.Position + Transform.Forward * 2) < hitRange)
                {
                    hasHit = true;
                    DealDamage(activeTarget);
                }
                // Only the first half of the path burns, so that heroes with melee weapons can follow the dragon.
                if (fires > 2 || Vector3.Distance(start.Flat(), position.Flat()) < length * fires * 0.25f)
                    return;
                fires++;
                var fire = Burn(dragonBlastGround.Object.Instantiate(Transform.Position + Transform.Forward * 1.5f, Transform.Rotation), GroundFireDamage);
                fire.Transform.LocalScale *= 1.5f;
                fire.CallAfter(() => fire.disabled = true, GroundFireSeconds);
                fire.Object.Destroy(5);
            })
            .OnEnd(() =>
            {
                rotationSpeed = deepBreathRotationSpeed;
                Fly(transitionToGround_Anim);
                canRotate = true;
            });
    }

    private void PerformMortarCombo()
    {
        canRotate = true;
        Fly(transitionToFly_Anim);
        After(1, () =>
        {
            Fly(flyMortar_Anim);
            skin.OrNull()?.Kindle(KindleSeconds);
        });
        for (int k = 0; k < Count(mortarCount); k++)
            After(1.9f + k * (isBerserk ? 0.4f : 0.55f), LaunchMortar);
    }

    private void LaunchMortar()
    {
        ST.AudioManager.PlaySound("ElderDragonMortarCombo");
        const float warningSeconds = 1.5f;
        var position = activeTarget!.Transform.Position;
        // A fireball at a close target flies more slowly, so that there is always the same time to avoid it.
        float flight = ProjectileManager.SecondsOfFlight(Mouth.Position, position, mortarTravelSpeed),
            speed = mortarTravelSpeed * MathF.Min(1, flight / warningSeconds);
        var mark = MarkCircle(position, seconds: 1, initialVal: 3, finalVal: 4);
        WarningMark.SetSeconds(mark, MathF.Max(warningSeconds, flight));
        FlashMouth();
        ST.ProjectileManager.AddGuidedProjectile(new(
            isGuided: false, fireBallVfxPrefab, Mouth.Position, Actors,
            (actors, hit) => ProjectileOnHit(actors, hit, 7, mark, hitVfx: true, isOneShot: false), speed, arcHeight: 4,
            nonGuidedTargetPosition: position, animatedAppear: true));
    }

    public void PerformCrush()
    {
        canRotate = true;
        Fly(transitionToFly_Anim);
        // Otherwise, if the hero stood at the wall of an arena, the dragon would land in it and be pushed out.
        var position = Walkable(activeTarget!.Transform.Position + activeTarget.Transform.Forward * 1.5f);
        const float riseSeconds = 0.875f;
        var mark = MarkCircle(position, riseSeconds + crushFlyDuration, initialVal: 5, finalVal: 15);
        if (deadlyMark is not null)
        {
            var warning = deadlyMark.Instantiate(position);
            dangerZones.Add(warning);
            warning.Destroy(riseSeconds + crushFlyDuration + LandingSeconds);
        }
        After(riseSeconds, () =>
        {
            ShowShadow(true);
            Fly(flyIdle_Anim);
            Transform.TweenPosition(position, crushFlyDuration).Ease(Ease.InSine).Id(BossTransform).OnEnd(() => Land(position, mark));
        });
    }

    private void Land(Vector3 position, SceneObject? mark)
    {
        ShowShadow(false);
        Fly(transitionToGround_Anim);
        ST.AudioManager.PlaySound("ElderDragonCrush");
        After(LandingSeconds, () =>
        {
            ST.CameraManager.TriggerShake(CameraShake.Large);
            ST.GameplayManager.ShowVfx(landVfxPrefab, position, Quaternion.Identity, 4);
            ProjectileOnHit(Actors, position, 50, mark, hitVfx: false, isOneShot: true);
        });
    }

    private void PerformBeam()
    {
        const float castTime = 1.5f, duration = 1.45f;
        canRotate = true;
        rotationSpeed = 3;
        Fly(beam_Anim);
        skin.OrNull()?.Kindle(castTime);
        MarkPath(
            castTime, Vector3.Distance(Transform.Position, activeTarget!.Transform.Position) + beamDistance, 3,
            DangerZoneAnimationType.FadeOutSlow, isGrowing: false);
        After(castTime, () =>
        {
            ST.AudioManager.PlaySound("ElderDragonBeam");
            rotationSpeed = 0.9f;
            var breath = Burn(fireBreathVfxPrefab.Object.Instantiate(Mouth.Position, Mouth.Rotation, Mouth), 25);
            breath.vfx.OrNull()?.Play();
            // Not tagged as a fight call. Otherwise a stagger would cancel the call, and the fire would never end.
            this.CallAfter(() =>
            {
                if (!breath.Alive())
                    return;
                breath.vfx.OrNull()?.StopEmitting();
                breath.disabled = true;
                breath.Object.Destroy(0.5);
            }, duration);
        });
    }

    /// <summary>Deals damage to the receiver if it is close enough to the point of impact, and shows the hit effects.</summary>
    /// <param name="distance">Squared distance between the receiver's center and the point of impact within which it takes damage.</param>
    private void ProjectileOnHit(
        ProjectileActors actors, Vector3 hitPosition, float distance, SceneObject? dangerZone, bool hitVfx, bool isOneShot,
        [CallerMemberName] string attackName = "")
    {
        if (!CanOperate || !actors.caster.Alive() || !actors.receiver.Alive())
            return;
        ST.AudioManager.PlaySound("ElderDragonProjectileHit");
        if (Vector3.DistanceSquared(actors.receiver.center.Position, hitPosition) < distance)
            DealDamage(actors.receiver, isOneShot ? DeadlyDamage : -1, ignoreArmor: isOneShot, attackName: attackName);
        if (dangerZone.Alive())
            dangerZone.Destroy();
        if (hitVfx)
            ST.GameplayManager.ShowVfx(fireBallExplosionVfxPrefab, hitPosition, RandomRotation, 2.5f);
        if (isBerserk && Rng.Value <= flameOrbChance)
            LetFlameWander(hitPosition + Vector3.UnitY * 0.1f);
    }

    private void LetFlameWander(Vector3 start)
    {
        const double seconds = 3;
        var flame = Burn(fireOrbVfxPrefab.Object.Instantiate(start, Quaternion.Identity), 15);
        var path = Tweens.Sequence(flame);
        for (int i = 0; i < 3; i++)
        {
            var offset = Rng.InDisc() * 4;
            path.Append(flame.Transform.TweenPosition(start + new Vector3(offset.X, 0, offset.Y), seconds).Ease(Ease.InOutSine));
        }
        path.Call(() => flame.Object.Destroy());
    }

    private FlamethrowerController Burn(SceneObject created, float damagePercent)
    {
        var fire = created.Get<FlamethrowerController>()!;
        activeEntities.Add(fire);
        fire.OnTriggersStay += (other, _) => DealDamageToTrigger(other, damagePercent);
        return fire;
    }

    private void DealDamageToTrigger(Collider collider, float damagePercent)
    {
        if (CanOperate && collider.Get<PlayerController>() is { } hero)
            DealDamage(hero, ST.Percent(hero.stats.GetActualStatCapped(Stat.MaxHp), damagePercent), triggerEvent: false, ignoreArmor: true);
    }

    private float Count(float usual) => isBerserk ? usual * BerserkCountFactor : usual;

    private static Quaternion RandomRotation => Rotations.FromEuler(0, Rng.Between(0, 360), 0);

    private void After(float seconds, Action action) => this.CallAfter(action, seconds, FightCalls);

    private void Fly(string clip) => animator.PlayAnim(clip, isForced: true, isCrossFade: true);

    private void ShowShadow(bool on)
    {
        if (!flightShadow.Alive())
            return;
        flightShadow.Active = on;
        if (on)
            flightShadow.Transform.TweenScale(0.9f, crushFlyDuration).From(0.35f);
    }

    private void FlashMouth() => ST.GameplayManager.ShowVfx(fireBallExplosionVfxPrefab, Mouth.Position, RandomRotation, 2, FlashSize);

    private void MarkPath(float castTime, float length, float width, DangerZoneAnimationType animation, bool isGrowing) => ShowDangerZoneRect(
        Transform.Position, Transform.Rotation, castTime, length, width, alpha: 0.3f, isGrowing, snapTo: Transform,
        matchRotation: true, snapOffset: Vector3.UnitY * 0.25f,
        animationType: animation);
}
