using System.Collections;
using System.Numerics;
using System.Runtime.CompilerServices;
using static Game.RectangularDangerZoneController;

namespace Game;

/// <summary>Fire from the sky, a dash through the hero, fireballs, a landing that kills, and in fury a beam.</summary>
public partial class EnemyBossElderDragon : EnemyBoss
{
    private const string transitionToFly_Anim = "Transition_ToFly", transitionToGround_Anim = "Transition_ToGround", flyRun_Anim = "Run_Fly_Forward",
        flyIdle_Anim = "Fly_Idle", meteorShower_Anim = "MeteorRain", beam_Anim = "Beam", flyMortar_Anim = "FlyMortar";

    private const float deepBreathCastTime = 2;
    private const float deepBreathRotationSpeed = 8;

    /// <summary>How far behind the hero the dash ends.</summary>
    private const float deepBreathDistance = 11;

    private const float deepBreathSpeed = 25;
    private const float meteorShowerCastTime = 2;
    private const float meteorCount = 5;

    /// <summary>Chance of a wandering flame at each landing, in fury.</summary>
    private const float flameOrbChance = 0.1f;

    private const float mortarTravelSpeed = 8;
    private const float mortarCount = 3;
    private const float crushFlyDuration = 1.75f;

    /// <summary>From the ground to the blow.</summary>
    private const float Landing = 0.4f;

    /// <summary>How far beyond the hero the beam reaches.</summary>
    private const float beamDistance = 8;

    /// <summary>Fury throws so many times as much.</summary>
    private const float FuryCount = 1.5f;

    private const float DeadlyDamage = 9_999_999;

    /// <summary>Percent of his health, twice a second. Two fires overlap.</summary>
    private const float GroundFireDamage = 4;

    /// <summary>Its flames are out by then.</summary>
    private const float GroundFireSeconds = 4.4f;

    /// <summary>The hottest moment of the throat before the fire.</summary>
    private const float KindleSeconds = 0.9f;

    /// <summary>Size of the flash at his mouth when he fires.</summary>
    private const float FlashSize = 0.6f;

    /// <summary>Burns behind the dash.</summary>
    public FlamethrowerController dragonBlastGround = null!;

    /// <summary>The ground answers to his landing.</summary>
    public SceneObject landVfxPrefab = null!;

    public FlamethrowerController fireBreathVfxPrefab = null!;
    public SceneObject fireBallVfxPrefab = null!;

    /// <summary>The flash of his mouth, and of what lands.</summary>
    public SceneObject fireBallExplosionVfxPrefab = null!;

    /// <summary>The wandering flame.</summary>
    public FlamethrowerController fireOrbVfxPrefab = null!;

    public SceneObject meteorVfxPrefab = null!;

    /// <summary>Warns of a blow that nobody survives.</summary>
    public SceneObject? deadlyMark;

    /// <summary>On the ground below him, while he flies at the hero.</summary>
    public SceneObject? flightShadow;

    /// <summary>Burning areas. A stagger leaves them alone.</summary>
    [NotAuthored] public List<FlamethrowerController> activeEntities = [];

    private Transform Mouth => projectileSpawnPoints[0];

    private ProjectileActors Actors => new(this, activeTarget!);

    protected override bool IsThreatening => base.IsThreatening || activeEntities.Exists(static fire => fire.Alive() && !fire.disabled);

    public override IEnumerator Start()
    {
        (defaultAnim, staggerAnim) = (transitionToGround_Anim, "Combat_Ground_Stun");
        return base.Start();
    }

    protected override void OnEngaged() => ST.AudioManager.PlaySound("ElderDragonEngaged");

    public override void Die(bool ignoreEvent = false)
    {
        base.Die(ignoreEvent);
        ST.AudioManager.PlaySound("ElderDragonDeath");
    }

    protected override void OnStaggered() => ShowShadow(false);

    protected override void OnBossReset()
    {
        ClearActiveEntities();
        ShowShadow(false);
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        ClearActiveEntities();
    }

    /// <summary>Puts out all fires.</summary>
    public new void ClearActiveEntities() => activeEntities.DestroyAll();

    protected override IEnumerator EngagedNormal() => InTurn(
        (PerformMeteorShower, 2.5f), (PerformMeteorShower, 2.5f), (PerformDeepBreath, 4),
        (PerformDeepBreath, 4), (PerformMortarCombo, 4), (PerformMortarCombo, 5),
        (PerformCrush, 3));

    protected override IEnumerator EngagedBerserk() => InTurn(
        (PerformMeteorShower, 1.75f), (PerformBeam, 3.5f), (PerformMeteorShower, 1.75f),
        (PerformMeteorShower, 1.75f), (PerformCrush, 3.5f), (PerformBeam, 3.5f),
        (PerformDeepBreath, 3.5f), (PerformDeepBreath, 3.5f), (PerformMortarCombo, 3.5f), (PerformCrush, 3));

    public void PerformMeteorShower()
    {
        if (!CanOperate)
            return;
        canRotate = false;
        animator.PlayAnim(meteorShower_Anim, isForced: true);
        skin.OrNull()?.Kindle(KindleSeconds);
        ST.AudioManager.PlaySound("ElderDragonMeteorShower");
        After(0.1f, () =>
        {
            var hero = activeTarget!.Transform.Position;
            for (int k = 0; k < Count(meteorCount); k++)
                DropMeteor(k == 0 ? hero : hero + new Vector3(Rng.Between(-7, 7), 0, Rng.Between(-7, 7)), k * 0.15f);
        });
    }

    private void DropMeteor(Vector3 place, float delay)
    {
        SceneObject? mark = null;
        mark = MarkCircle(place, meteorShowerCastTime, 0.25f, 6, delay, () =>
        {
            // It goes even if the fight ends while it falls.
            meteorVfxPrefab.Instantiate(place).Destroy(3.175);
            After(0.175f, () => ProjectileOnHit(Actors, place, 10, mark, false, false));
        });
        After(delay + 1.3f, FlashMouth);
    }

    public void PerformDeepBreath()
    {
        if (!CanOperate)
            return;
        canRotate = true;
        var (here, hero) = (Transform.Position, activeTarget!.Transform);
        var goal = ST.TryGetWalkablePosBehindPos(here, hero.Position, deepBreathDistance) ?? hero.Position - hero.Forward * deepBreathDistance;
        float length = Vector3.Distance(here, goal);
        MarkWay(deepBreathCastTime, length, 5, DangerZoneAnimationType.FadeOut, isGrowing: true);
        Fly(transitionToFly_Anim);
        rotationSpeed = deepBreathRotationSpeed;
        After(1.5f, () => canRotate = false);
        After(deepBreathCastTime, () => Dash(LengthInside(length)));
    }

    /// <summary>He has turned since he chose his goal: the dash ends where somebody can stand, not behind the wall of an arena.</summary>
    private float LengthInside(float wanted)
    {
        const float step = 1;
        for (float length = wanted; length > 0; length -= step)
            if (PathService.Active?.Grid?.IsWalkable(Transform.Position + Transform.Forward * length) != false)
                return length;
        return wanted;
    }

    private void Dash(float length)
    {
        const float reach = 2.5f;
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
                // Up the slopes around him, not into them.
                var place = Transform.Position;
                Transform.Position = place.WithY(MathF.Max(place.Y, Terrain.HeightAt(place)));
                if (!hasHit && activeTarget.Alive() && Vector3.Distance(activeTarget.Transform.Position, Transform.Position + Transform.Forward * 2) < reach)
                {
                    hasHit = true;
                    DealDamage(activeTarget);
                }
                // Whoever runs after him with a blade finds clear ground beside him.
                if (fires > 2 || Vector3.Distance(start.Flat(), place.Flat()) < length * fires * 0.25f)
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
        if (!CanOperate)
            return;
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
        const float warning = 1.5f;
        var place = activeTarget!.Transform.Position;
        // Whoever stands close to him has as long to leave as others.
        float flight = ProjectileManager.SecondsOfFlight(Mouth.Position, place, mortarTravelSpeed), speed = mortarTravelSpeed * MathF.Min(1, flight / warning);
        var mark = MarkCircle(place, 1, 3, 4);
        WarningMark.Tell(mark, MathF.Max(warning, flight));
        FlashMouth();
        ST.ProjectileManager.AddGuidedProjectile(new(
            false, fireBallVfxPrefab, Mouth.Position, Actors,
            (actors, hit) => ProjectileOnHit(actors, hit, 7, mark, true, false), speed, arcHeight: 4,
            nonGuidedTargetPosition: place, animatedAppear: true));
    }

    private void PerformCrush()
    {
        if (!CanOperate)
            return;
        canRotate = true;
        Fly(transitionToFly_Anim);
        var place = activeTarget!.Transform.Position + activeTarget.Transform.Forward * 1.5f;
        const float rise = 0.875f;
        var mark = MarkCircle(place, rise + crushFlyDuration, 5, 15);
        if (deadlyMark is not null)
        {
            var warning = deadlyMark.Instantiate(place);
            dangerZones.Add(warning);
            warning.Destroy(rise + crushFlyDuration + Landing);
        }
        After(rise, () =>
        {
            ShowShadow(true);
            Fly(flyIdle_Anim);
            Transform.TweenPosition(place, crushFlyDuration).Ease(Ease.InSine).Id(BossTransform).OnEnd(() => Land(place, mark));
        });
    }

    private void Land(Vector3 place, SceneObject? mark)
    {
        ShowShadow(false);
        Fly(transitionToGround_Anim);
        ST.AudioManager.PlaySound("ElderDragonCrush");
        After(Landing, () =>
        {
            ST.CameraManager.TriggerShake(CameraShake.Large);
            ST.GameplayManager.ShowVfx(landVfxPrefab, place, Quaternion.Identity, 4);
            ProjectileOnHit(Actors, place, 50, mark, false, true);
        });
    }

    private void PerformBeam()
    {
        if (!CanOperate)
            return;
        const float castTime = 1.5f, duration = 1.45f;
        (canRotate, rotationSpeed) = (true, 3);
        Fly(beam_Anim);
        skin.OrNull()?.Kindle(castTime);
        MarkWay(
            castTime, Vector3.Distance(Transform.Position, activeTarget!.Transform.Position) + beamDistance, 3,
            DangerZoneAnimationType.FadeOutSlow, isGrowing: false);
        After(castTime, () =>
        {
            ST.AudioManager.PlaySound("ElderDragonBeam");
            rotationSpeed = 0.9f;
            var breath = Burn(fireBreathVfxPrefab.Object.Instantiate(Mouth.Position, Mouth.Rotation, Mouth), 25);
            breath.vfx.OrNull()?.Play();
            // Without the fight's tag: the fire goes out by itself even when he is stunned.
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

    /// <summary>Something of his has landed.</summary>
    /// <param name="distance">Squared, to the receiver's middle.</param>
    private void ProjectileOnHit(
        ProjectileActors actors, Vector3 hitPosition, float distance, SceneObject? dangerZone, bool hitVfx, bool isOneShot,
        [CallerMemberName] string blow = "")
    {
        if (!CanOperate || !actors.caster.Alive() || !actors.receiver.Alive())
            return;
        ST.AudioManager.PlaySound("ElderDragonProjectileHit");
        if (Vector3.DistanceSquared(actors.receiver.center.Position, hitPosition) < distance)
            DealDamage(actors.receiver, isOneShot ? DeadlyDamage : -1, ignoreArmor: isOneShot, blow: blow);
        if (dangerZone.Alive())
            dangerZone.Destroy();
        if (hitVfx)
            ST.GameplayManager.ShowVfx(fireBallExplosionVfxPrefab, hitPosition, AnyTurn, 2.5f);
        if (isBerserk && Rng.Value <= flameOrbChance)
            LetFlameWander(hitPosition + Vector3.UnitY * 0.1f);
    }

    private void LetFlameWander(Vector3 start)
    {
        const double seconds = 3;
        var flame = Burn(fireOrbVfxPrefab.Object.Instantiate(start, Quaternion.Identity), 15);
        var way = Tweens.Sequence(flame);
        for (int i = 0; i < 3; i++)
        {
            var aside = Rng.InDisc() * 4;
            way.Append(flame.Transform.TweenPosition(start + new Vector3(aside.X, 0, aside.Y), seconds).Ease(Ease.InOutSine));
        }
        way.Call(() => flame.Object.Destroy());
    }

    private FlamethrowerController Burn(SceneObject made, float damagePercent)
    {
        var fire = made.Get<FlamethrowerController>()!;
        activeEntities.Add(fire);
        fire.OnTriggersStay += (other, _) => DealDamageToTrigger(other, damagePercent);
        return fire;
    }

    private void DealDamageToTrigger(Collider collider, float damagePercent)
    {
        if (CanOperate && collider.Get<PlayerController>() is { } hero)
            DealDamage(hero, ST.Percent(hero.stats.GetActualStatCapped(Stat.MaxHp), damagePercent), triggerEvent: false, ignoreArmor: true);
    }

    private float Count(float usual) => isBerserk ? usual * FuryCount : usual;

    private static Quaternion AnyTurn => Rotations.FromEuler(0, Rng.Between(0, 360), 0);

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

    private void FlashMouth() => ST.GameplayManager.ShowVfx(fireBallExplosionVfxPrefab, Mouth.Position, AnyTurn, 2, FlashSize);

    private void MarkWay(float castTime, float length, float width, DangerZoneAnimationType animation, bool isGrowing) => ShowDangerZoneRect(
        Transform.Position, Transform.Rotation, castTime, length, width, 0.3f, isGrowing, snapTo: Transform,
        matchRotation: true, snapOffset: Vector3.UnitY * 0.25f,
        animationType: animation);
}
