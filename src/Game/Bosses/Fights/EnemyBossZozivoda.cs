using System.Collections;
using System.Numerics;
using static Game.RectangularDangerZoneController;

namespace Game;

/// <summary>
/// A stove that walks among his own crates. His wind puts them out, and his fire lights them. When he explodes, only a crate that isn't burning gives cover.
/// </summary>
public partial class EnemyBossZozivoda : EnemyBoss
{
    private const float GustLength = 20, GustWidth = 4, GustCastTime = 2;
    private const float StompRadius = 16;
    private const float StrikeSeconds = 0.1f;

    /// <summary>Position of the danger zones for wind and fire, relative to the boss.</summary>
    private static readonly Vector3 MarkOffset = new(0, 0.3f, 0);

    public SceneObject projectilePrefab = null!;
    public SceneObject projectileHitVfx = null!;
    public SceneObject explosionVfx = null!;
    public ZozivodaBox boxPrefab = null!;
    public Transform shield = null!;
    public TouchTriggerer zozivodaGustOfWind = null!;
    public TouchTriggerer zozivodaGustOfFire = null!;
    public HeadLook? lookAnimator;
    public SceneObject smashVfx = null!;
    public ParticleSystem[] handVfx = [];

    /// <summary>Shown while the boss is berserk or about to explode.</summary>
    public ParticleSystem[] steamVfx = [];

    public ParticleSystem? muzzleSteam;
    public SceneObject bigExplosionVfx = null!;

    /// <summary>Shows where a crate gives cover.</summary>
    public SceneObject? coverVfx;

    /// <summary>Rattles faster and faster until the boss explodes.</summary>
    public Transform? kettle;

    [NotAuthored] public bool isShieldActive;
    [NotAuthored] public List<ZozivodaBox> boxes = [];
    [NotAuthored] public float timePassedBeforeExplosion;

    /// <summary>Whether the boss is running home to explode, or exploding.</summary>
    [NotAuthored] public bool performingExplosion;

    private Call gustOfWind;
    private float rattle;

    /// <summary>Raised every frame while the boss stands where he will explode.</summary>
    public Event OnReachDestination = new();

    public bool performingGustOfWind => gustOfWind.IsWaiting;

    private float explosionTimeThreshold => isEasyMode ? 25 : 22;

    protected override bool IsBusy => performingExplosion;

    protected override SceneObject RunStepVfx => smashVfx;

    public override IEnumerator Start()
    {
        staggerResistance = 0;
        resetDistance = 750;
        playIdleAfterStagger = false;
        return base.Start();
    }

    private void DefaultSpeeds()
    {
        rotationSpeed = 1;
        SetWalk(speed: 3.15f, turning: 9, stopDistance: 3);
        SetPace(1);
    }

    protected override IEnumerator EngagedNormal() => Attack();

    protected override IEnumerator EngagedBerserk() => Attack();

    /// <summary>Runs the attacks once. Afterward, the boss follows the hero and finally explodes, which starts the attacks again.</summary>
    private IEnumerator Attack()
    {
        yield return WaitIfTargetValid(3);
        PerformGustOfWind();
        yield return WaitIfTargetValid(7);
        PerformStomp();
        yield return WaitIfTargetValid(2);
        PerformBarrage();
        yield return WaitIfTargetValid(3);
        PerformBeam();
        yield return WaitIfTargetValid(3);
        PerformBeam();
    }

    protected override void OnUpdate()
    {
        if (!activeTarget.Alive() || !pathfinder.Alive())
            return;
        if (activeTarget.isDead)
        {
            if (!performingExplosion)
                FollowTarget("Idle", "Run");
            else if (HasArrived && OnReachDestination.IsHeard)
                // The boss doesn't start to explode until the hero has been revived.
                animator.PlayAnim("Idle", isCrossFade: true);
            return;
        }
        if (lookAnimator.Alive() && !lookAnimator.Target.Alive())
        {
            lookAnimator.Target = activeTarget.head;
            lookAnimator.Strength = 100;
        }
        if (!performingExplosion)
            FollowTarget("Idle", "Run");
        else if (!pathfinder.Arrived)
            animator.PlayAnim("Sprint", isCrossFade: true);
        else
        {
            LookAtPos(activeTarget.Transform.Position);
            OnReachDestination.Raise();
        }
        if (isStaggered || performingExplosion)
        {
            timePassedBeforeExplosion = 0;
            return;
        }
        timePassedBeforeExplosion += Time.Step;
        Rattle(timePassedBeforeExplosion / explosionTimeThreshold);
        if (timePassedBeforeExplosion <= explosionTimeThreshold || performingGustOfWind)
            return;
        ForceCancelAllActions();
        PerformExplosion();
        timePassedBeforeExplosion = 0;
    }

    private void Rattle(float share)
    {
        const float maxSpeed = 5;
        rattle += Time.Step * share * share * maxSpeed;
        if (rattle < 1 || !kettle.Alive())
            return;
        rattle = 0;
        kettle.TweenPunchRotation(new(0, 0, 14), 0.3);
        kettle.TweenPunchPosition(new(0, 0.16f, 0), 0.2);
    }

    public void PerformGustOfWind()
    {
        if (performingGustOfWind)
            return;
        MayWalk(false);
        Play("attack", 0.2f);
        canRotate = true;
        rotationSpeed = 0.1f;
        var strip = ShowDangerZoneRect(
            Transform.Position, Transform.Rotation, GustCastTime, GustLength, GustWidth, animatedSize: true, snapTo: Transform, matchRotation: true,
            snapOffset: MarkOffset, animationType: DangerZoneAnimationType.FadeOut);
        strip?.SetColor(Color.White.WithAlpha(0.5f));
        ShowText(ST.Text("zozivoda_line_wind"), 3);
        DelayedAction(() =>
        {
            canRotate = false;
            strip.OrNull()?.ClearSnap();
        }, GustCastTime * 0.75f);
        gustOfWind = DelayedAction(() =>
        {
            WalkOn();
            ST.AudioManager.PlaySound("ZozivodaAbility");
            Blow(zozivodaGustOfWind, Transform.Rotation, box =>
            {
                box.DisableBurnEffect();
                Puff(box.Transform.Position + new Vector3(0, 0.4f, 0));
            });
        }, GustCastTime);
    }

    /// <summary>Breathes fire forward, or in four directions when the boss is berserk.</summary>
    public void PerformBeam()
    {
        MayWalk(false);
        Play("attack", 0.2f);
        skin.OrNull()?.Kindle(GustCastTime);
        canRotate = true;
        rotationSpeed = 0.6f;
        DelayedAction(() => canRotate = false, GustCastTime * 0.75f);
        for (int side = 0; side < (isBerserk ? 4 : 1); side++)
            SendBeam(Rotations.Yaw(90 * side));
    }

    private void SendBeam(Quaternion offset)
    {
        var rotation = Transform.Rotation * offset;
        var strip = ShowDangerZoneRect(
            Transform.Position, rotation, GustCastTime, GustLength, GustWidth, animatedSize: true, snapTo: Transform, matchRotation: true,
            snapOffset: MarkOffset, animationType: DangerZoneAnimationType.FadeOut);
        strip?.MatchRotationWithOffset(offset);
        DelayedAction(() =>
        {
            if (!strip.Alive())
                return;
            strip.ClearSnap();
            rotation = strip.Transform.Rotation;
            foreach (var box in GetBoxesInGust(zozivodaGustOfFire, rotation))
                if (box.isBurning)
                    MarkBursting(box, GustCastTime * 0.25f);
        }, GustCastTime * 0.75f);
        DelayedAction(() =>
        {
            ST.AudioManager.PlaySound("ZozivodaAbility");
            WalkOn();
            Blow(zozivodaGustOfFire, rotation, box =>
            {
                var middle = box.Transform.Position + new Vector3(0, 0.4f, 0);
                if (box.isBurning)
                    DestroyBox(box, noDamage: false, oneShot: false);
                else
                    box.EnableBurnEffect();
                ST.GameplayManager.ShowVfx(projectileHitVfx, middle, Quaternion.Identity, 2, 1.2f);
            });
        }, GustCastTime);
    }

    private Vector3 GustStart(Quaternion rotation) => Transform.Position + Vector3.Transform(new(0, 2, 2), rotation);

    /// <summary>Returns all crates that the gust will touch.</summary>
    private List<ZozivodaBox> GetBoxesInGust(TouchTriggerer volume, Quaternion rotation)
    {
        var area = volume.Get<BoxCollider>()!;
        var colliders = new Collider[16];
        int count = Physics.OverlapBox(
            GustStart(rotation) + Vector3.Transform(area.Center, rotation), area.Size / 2, colliders, rotation,
            LayerMask.Of(Layer.OnlySelfAndPlayer), triggers: false);
        return boxes.FindAll(box => colliders.AsSpan(0, count).Contains(box.Get<Collider>()));
    }

    /// <summary>Releases a gust of wind or fire. It only hits what it touches at the very start, and remains visible for a while.</summary>
    /// <param name="onCrateHit">Called for each crate that it hits.</param>
    private void Blow(TouchTriggerer volume, Quaternion rotation, Action<ZozivodaBox> onCrateHit)
    {
        var gust = volume.Instantiate(GustStart(rotation), rotation);
        gust.OnTouchTriggeredObject += other =>
        {
            if (other.Get<ZozivodaBox>() is { } box)
                onCrateHit(box);
        };
        gust.OnTouchTriggered += actor =>
        {
            if (actor.team == CharacterTeam.Player)
                DealDamage(actor);
        };
        // Scheduled on the gust, because the boss's own calls may have been canceled by then.
        gust.CallAfter(() => gust.isDisabled = true, StrikeSeconds);
        gust.Object.Destroy(2);
    }

    /// <summary>
    /// Makes nearby crates explode, which is the only damage of this attack. If there are none, the boss raises his shield. If one of them is burning, his
    /// shield breaks.
    /// </summary>
    public void PerformStomp()
    {
        canRotate = false;
        MayWalk(false);
        Play("Attack01", 0.2f);
        ShowDangerZoneCircle(Transform.Position, duration: 2, initialVal: StompRadius * 0.6f, finalVal: StompRadius);
        foreach (var box in GetBoxesInStomp())
            MarkBursting(box, 2);
        DelayedAction(() =>
        {
            WalkOn();
            ST.AudioManager.PlaySound("StompFootStep");
            ST.GameplayManager.ShowVfx(smashVfx, Transform.Position, Quaternion.Identity, 2, 2);
            ST.GameplayManager.ShowVfx(explosionVfx, Transform.Position, Quaternion.Identity, 2, 2);
            var near = GetBoxesInStomp();
            if (near.Count == 0)
            {
                EnableShield();
                return;
            }
            bool breaksShield = isEasyMode || near.Exists(box => box.isBurning);
            foreach (var box in near)
                DestroyBox(box, noDamage: false, oneShot: false);
            if (breaksShield)
                BreakShield();
        }, 2);
    }

    private List<ZozivodaBox> GetBoxesInStomp() => GetBoxesWithinRadius(Transform.Position, StompRadius * 0.5f + 0.75f);

    /// <summary>Fires several rings of four projectiles, each ring at a different angle.</summary>
    public void PerformBarrage()
    {
        var (rings, between, castTime, speed) = isBerserk ? (6, 0.3f, 1f, 2.25f) : (4, 0.5f, 1.5f, 1.75f);
        SetPace(0.4f);
        animator.PlayAnim("attack", isSpammable: true, isForced: true, isCrossFade: true);
        skin.OrNull()?.Kindle(castTime);
        canRotate = false;
        MayWalk(false);
        for (int ring = 0; ring < rings; ring++)
        {
            float offset = 360f / (rings - 1) * ring;
            DelayedAction(() =>
            {
                for (int i = 0; i < 4; i++)
                    Shoot(Vector3.UnitZ.RotateVector(90 * i + offset), castTime, speed);
            }, between * ring);
        }
        DelayedAction(() =>
        {
            SetPace(1);
            MayWalk(true);
        }, castTime);
    }

    private void Shoot(Vector3 direction, float castTime, float speed)
    {
        var start = Transform.Position + direction * 5;
        ShowDangerZoneCircle(start, castTime, initialVal: 1, finalVal: 2);
        start.Y += 1.15f;
        DelayedAction(
            () => ST.ProjectileManager.AddGuidedProjectile(new(
                isGuided: false, projectilePrefab, start, new(this, activeTarget!),
                (actors, position) => TryProjectileHit(actors, position, 2, projectileHitVfx), speed,
                nonGuidedTargetPosition: start + direction * 20, easing: ZavikEase.InSine, easingMagnitude: 1.25f, projectileHitRadiusSqr: 1.25f)),
            castTime);
    }

    protected override void OnEngaged()
    {
        MayWalk(true);
        canRotate = true;
        timePassedBeforeExplosion = 0;
        DefaultSpeeds();
        SpawnBoxes();
        ST.AudioManager.PlaySound("ZozivodaStart");
    }

    protected override void OnBerserk()
    {
        DelayedAction(() => ShowText(ST.Text("zozivoda_line_3"), 3), 1.5f);
        timePassedBeforeExplosion = 0;
        SteamVfx(true);
    }

    protected override void OnStaggered()
    {
        OnReachDestination.Clear();
        timePassedBeforeExplosion = 0;
        performingExplosion = false;
        DefaultSpeeds();
    }

    protected override void OnStaggerFinished()
    {
        MayWalk(true);
        DefaultSpeeds();
        animator.Flush();
    }

    protected override void OnBossReset()
    {
        skin.OrNull()?.ShowRim(false);
        if (lookAnimator.Alive())
        {
            lookAnimator.Target = null;
            lookAnimator.Strength = 0;
        }
        ClearBoxes();
        OnReachDestination.Clear();
        timePassedBeforeExplosion = 0;
        performingExplosion = false;
        SetPace(1);
        DisableShield();
        SteamVfx(false);
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        ClearBoxes();
    }

    protected override void OnDeath() => ST.AudioManager.PlaySound("ZozivodaAbility");

    private void Play(string clip, float pace)
    {
        SetPace(pace);
        animator.PlayAnim(clip, isSpammable: true, isUnInterruptable: true, isForced: true);
    }

    private void WalkOn()
    {
        SetPace(1);
        MayWalk(true);
    }

    private void SteamVfx(bool play)
    {
        foreach (var steam in steamVfx)
            if (play)
                steam.Play();
            else
                steam.StopEmitting();
    }

    private void HandVfxPlay()
    {
        foreach (var hand in handVfx)
            hand.Play();
    }

    private static void ShowText(string text, float seconds) => ST.UIManager.ShowBossCall(text, Color.White, seconds);
}
