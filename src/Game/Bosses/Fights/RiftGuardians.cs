using System.Collections;
using System.Numerics;
using static Game.RectangularDangerZoneController;

namespace Game;

/// <summary>Base class for guardians of the rift. They don't walk, and their attacks hit circles and strips on the ground.</summary>
public abstract class RiftGuardian : EnemyBoss
{
    private const float Turning = 2.5f;
    private const float NoticeDistance = 9;

    /// <summary>Point in an attack clip at which the attack hits, as a fraction (0 to 1) of the clip's length.</summary>
    private const float HitShare = 0.54f;

    /// <summary>Shown where an attack hits, as wide as its area.</summary>
    public SceneObject blastVfx = null!;

    public override IEnumerator Start()
    {
        staggerResistance = 0.6f;
        return base.Start();
    }

    /// <summary>Also starts the fight when the hero comes close, because guardians don't sleep.</summary>
    protected override void Frame()
    {
        base.Frame();
        if (!engaged && !resetting && birthRotation != default && ST.GameplayManager.player is { isDead: false, disabledByUi: false } hero && hero.Alive()
            && Vector3.DistanceSquared(hero.Transform.Position, Transform.Position) < NoticeDistance * NoticeDistance)
            InCombat(hero, alsopullCloseEnemies: false);
    }

    protected override void OnEngaged() => Turn();

    protected override void OnStaggerFinished() => Turn();

    private void Turn()
    {
        canRotate = true;
        rotationSpeed = Turning;
    }

    /// <summary>Plays an attack clip at a speed that makes it hit after the given number of seconds.</summary>
    protected void Play(string clip, float seconds)
    {
        animator.PlayAnim(clip, isUnInterruptable: true, isForced: true);
        SetPace(animator.GetAnimationDurationInSeconds(clip) * HitShare / seconds);
        DelayedAction(() => SetPace(1), seconds);
        skin.OrNull()?.Kindle(seconds);
    }

    protected void Strike(Vector3 position, float seconds, float radius)
    {
        ShowDangerZoneCircle(position, seconds, initialVal: radius, finalVal: radius * 2);
        DelayedAction(() =>
        {
            Show(position, radius);
            if (activeTarget.Alive())
                TryProjectileHit(new(this, activeTarget), position, radius);
        }, seconds);
    }

    protected void StrikeAhead(Vector3 direction, float seconds, float length, float width)
    {
        var start = Transform.Position;
        ShowDangerZoneRect(start, Rotations.Look(direction), seconds, length, width, animatedSize: true, animationType: DangerZoneAnimationType.FadeOut);
        DelayedAction(() =>
        {
            for (float at = width; at < length; at += width)
                Show(start + direction * at, width / 2);
            if (!activeTarget.Alive())
                return;
            var to = (activeTarget.Transform.Position - start).Flat();
            float distance = Vector3.Dot(to, direction);
            if (distance > 0 && distance < length && (to - direction * distance).Length() < width / 2)
                DealDamage(activeTarget);
        }, seconds);
    }

    protected Vector3 DirectionToHero => (activeTarget!.Transform.Position - Transform.Position).Flat() is var direction && direction != Vector3.Zero
        ? direction.Unit()
        : Transform.Forward;

    private void Show(Vector3 position, float size)
    {
        ST.GameplayManager.ShowVfx(blastVfx, position, Quaternion.Identity, 3, size);
        ST.AudioManager.PlaySound("StompFootStep");
        ST.CameraManager.TriggerShake(CameraShake.Small);
    }
}

/// <summary>A walking oasis. It dives through the sand to the hero, breathes hot sand, and creates whirls that wander away.</summary>
public class EnemyBossDesertDrake : RiftGuardian
{
    private const float Depth = 6.5f, SinkSeconds = 0.35f, RiseSeconds = 0.25f;
    private const float DiveRadius = 3.8f, Beside = 2.8f, DustSize = 2.8f;
    private const float BreathLength = 15, BreathWidth = 4;

    public SceneObject whirl = null!;

    /// <summary>Number of dives so far. If the berserk phase starts a dive during another one, the drake only surfaces at the end of the new one.</summary>
    private int dives;

    protected override IEnumerator EngagedNormal() => InTurn((Dive, 3), (Breathe, 2.6f), (Dive, 3), (BeatWhirls, 2.8f));

    protected override IEnumerator EngagedBerserk() => InTurn((Dive, 2), (Dive, 2), (Dive, 2.4f), (BreatheAround, 2.6f), (BeatWhirls, 2.2f));

    private void Dive()
    {
        float seconds = isBerserk ? 1.2f : 1.6f;
        var position = activeTarget!.Transform.Position;
        Strike(position, seconds, DiveRadius);
        // Behind the hero as seen by the player, so that the drake neither touches nor hides him.
        position = Walkable(position + (GameCamera.World.OrNull()?.Transform.Forward.Flat().Unit() ?? -DirectionToHero) * Beside);
        cantBeTargeted = true;
        int dive = ++dives;
        ST.GameplayManager.ShowVfx(blastVfx, Transform.Position, Quaternion.Identity, 3, DustSize);
        bodyTransform.TweenLocalPosition(new(0, -Depth, 0), SinkSeconds).Ease(Ease.InQuad).Id(BossTransform);
        DelayedAction(() =>
        {
            if (dive != dives)
                return;
            Transform.Position = position;
            if (rb.Alive())
            {
                rb.Position = position;
                rb.Velocity = Vector3.Zero;
            }
            LookAtPos(activeTarget.OrNull()?.Transform.Position ?? position);
        }, seconds - RiseSeconds);
        DelayedAction(() =>
        {
            if (dive == dives)
                Surface();
        }, seconds - RiseSeconds / 2);
    }

    private void Surface()
    {
        cantBeTargeted = false;
        bodyTransform.TweenLocalPosition(Vector3.Zero, RiseSeconds).Ease(Ease.OutBack).Id(BossTransform);
    }

    private void Breathe()
    {
        Play("Attack_Special", 1.3f);
        StrikeAhead(DirectionToHero, seconds: 1.3f, BreathLength, BreathWidth);
    }

    private void BreatheAround()
    {
        Play("Attack_Special", 1.4f);
        foreach (float angle in (ReadOnlySpan<float>)[-38, 0, 38])
            StrikeAhead(DirectionToHero.RotateVector(angle), seconds: 1.4f, BreathLength, BreathWidth);
    }

    private void BeatWhirls()
    {
        Play("Attack_Secondary", 1);
        DelayedAction(() =>
        {
            if (activeTarget.Alive())
                FireAround(Shot(whirl, speed: 2.2f, sqrTouch: 2.2f, sqrHit: 3.5f, hitVfx: null), isBerserk ? 9 : 6, arc: 360, distance: 18, offset: 1.5f);
        }, 1);
    }

    protected override void OnStaggered() => Surface();

    protected override void OnBossReset()
    {
        cantBeTargeted = false;
        bodyTransform.LocalPosition = Vector3.Zero;
    }
}

/// <summary>A walking volcano. It throws bombs at the hero, and stomps, first hitting the area close to it and then a ring around that area.</summary>
public class EnemyBossBlazerock : RiftGuardian
{
    private const float BombRadius = 2.8f, BombSpread = 7, FlightSeconds = 1.5f, BombArc = 7;
    private const float StampRadius = 6.5f, RingRadius = 3.6f, RingDistance = 10;
    private const int RingCircles = 10;

    public SceneObject bomb = null!;

    /// <summary>Point from which bombs are thrown.</summary>
    public Transform crater = null!;

    protected override IEnumerator EngagedNormal() => InTurn((Erupt, 3.2f), (Punch, 2), (Stamp, 4), (Punch, 2));

    protected override IEnumerator EngagedBerserk() => InTurn((Stamp, 3.4f), (Erupt, 2.2f), (Punch, 1.5f), (Punch, 1.5f), (Erupt, 2.6f));

    private void Erupt()
    {
        Play("Attack_Secondary", 0.6f);
        int count = isBerserk ? 7 : 4;
        for (int i = 0; i < count; i++)
        {
            bool isAimed = i == 0;
            DelayedAction(() => Throw(isAimed), 0.6f + i * 0.14f);
        }
    }

    private void Throw(bool isAimed)
    {
        if (!activeTarget.Alive())
            return;
        var offset = isAimed ? Vector2.Zero : Rng.InDisc() * BombSpread;
        var position = activeTarget.Transform.Position + new Vector3(offset.X, 0, offset.Y);
        float speed = Vector3.Distance(crater.Position, position) / FlightSeconds;
        ShowDangerZoneCircle(position, ProjectileManager.SecondsOfFlight(crater.Position, position, speed), initialVal: 0.5f, finalVal: BombRadius * 2);
        ST.ProjectileManager.AddGuidedProjectile(new(
            isGuided: false, bomb, crater.Position, new(this, activeTarget), (actors, _) => TryProjectileHit(actors, position, BombRadius, blastVfx),
            speed, arcHeight: BombArc, nonGuidedTargetPosition: position));
    }

    /// <summary>Hits the area around the boss, then a ring farther out.</summary>
    private void Stamp()
    {
        float seconds = isBerserk ? 1.3f : 1.6f;
        Play("Attack_Special", seconds);
        Strike(Transform.Position, seconds, StampRadius);
        DelayedAction(() =>
        {
            for (int i = 0; i < RingCircles; i++)
            {
                var (sin, cos) = MathF.SinCos(i * MathF.Tau / RingCircles);
                Strike(Transform.Position + new Vector3(cos, 0, sin) * RingDistance, seconds, RingRadius);
            }
        }, seconds);
    }

    private void Punch()
    {
        Play("Attack_Basic", 1.1f);
        StrikeAhead(DirectionToHero, seconds: 1.1f, length: 14, width: 3.4f);
    }
}
