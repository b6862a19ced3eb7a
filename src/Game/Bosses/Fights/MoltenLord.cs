using System.Collections;
using System.Numerics;
using static Game.RectangularDangerZoneController;

namespace Game;

/// <summary>
/// This boss never leaves his hearth. He slams the ground at his sides, fires a beam, drops meteors, and causes an explosion from which only a wall protects
/// the hero.
/// </summary>
public class MoltenLord : EnemyBoss
{
    private const string ChannelAnimKey = "Channel", CastingAnimKey = "Casting", RoarAnimKey = "Roar", AttackLeftAnimKey = "AttackLeft",
        AttackRightAnimKey = "AttackRight";

    private const float bigExplosionRadius = 70;
    private const float wallOffset = 9;
    private const float defaultMeteorFallTime = 1.5f;
    private const float DeadlyDamage = 1_000_000_000;
    private const float SlamSeconds = 2.3f;
    private const float SlamLength = 35;
    private const float SlamWidth = 18;
    private const float SlamOffset = 5;
    private const float BeamSeconds = 1.75f;
    private const float MeteorRadius = 3.5f;
    private const float FireFieldHealth = 75;
    private const float FireFieldDistance = 12;

    /// <summary>Forwards the events of the boss's animation, which control his slams.</summary>
    public AnimationEventListener animationEventListener = null!;

    /// <summary>The area that a slam hits. Extends along the z axis.</summary>
    public TouchTriggerer sideBlast = null!;

    /// <summary>The beam. Created at its far end, pointing back at the boss.</summary>
    public TouchTriggerer beam = null!;

    public TouchTriggerer rotatingFire = null!;
    public SceneObject meteorVfx = null!;
    public SceneObject bigExplosionVfx = null!;
    public SceneObject wallBreakVfx = null!;
    public SceneObject hideBehindWallPrefab = null!;

    /// <summary>Announces a slam by filling the gutters with fire.</summary>
    public SceneObject? gutterVfx;

    [NotAuthored] public Vector3 initialDirection;
    [NotAuthored] public bool fireFieldsSpawned;
    [NotAuthored] public List<SceneObject> activeFireFields = [];

    /// <summary>Walls that protect the hero from the explosion.</summary>
    [NotAuthored] public List<Transform> walls = [];

    [NotAuthored] public GenericCastBar? bigExplosionCastBar;

    /// <summary>Game time of the next explosion, or of the last one.</summary>
    private double explosionTime;

    private float bigExplosionCastTime => isBerserk ? 4 : 5;

    private int defaultMeteorShowerWaveCount => isBerserk ? 3 : 2;

    private float defaultMeteorShowerWaveDelay => isBerserk ? 0.75f : 1;

    private int defaultMeteorPerWave => isBerserk ? 4 : 3;

    private float defaultPerMeteorDelay => isBerserk ? 0.15f : 0.25f;

    private float meteorFallTime => isBerserk ? defaultMeteorFallTime * 0.75f : defaultMeteorFallTime;

    public override IEnumerator Start()
    {
        staggerResistance = 0.625f;
        resetDistance = 800;
        initialDirection = Transform.Forward;
        animationEventListener.OnAnimationEventTriggered += Slam;
        return base.Start();
    }

    protected override void Activated()
    {
        base.Activated();
        SetPace(1);
    }

    protected override IEnumerator EngagedNormal()
    {
        yield return WaitIfTargetValid(0.5f);
        yield return InTurn(
            (PerformLeftRightAttack, 6), (PerformBigExplosion, bigExplosionCastTime + 2), (PerformBeam, 3), (PerformBeam, 3), (PerformMeteorShower, 5));
    }

    protected override IEnumerator EngagedBerserk()
    {
        // Otherwise the next attack would interrupt the animation of the slams, and they would never hit. A hero who hides from the explosion would have to leave
        // his cover.
        while (animator.GetCurrentAnim() is AttackLeftAnimKey or AttackRightAnimKey || Time.Now < explosionTime)
            yield return null;
        yield return WaitIfTargetValid(1.5f);
        yield return InTurn(
            (PerformMeteorShower, 4), (PerformMeteorShower, 4), (PerformLeftRightAttack, 5),
            (PerformBigExplosion, bigExplosionCastTime + 2), (PerformBeam, 2.75f),
            (PerformBeam, 2.75f));
    }

    /// <summary>Slams the ground, first on the boss's left and then on his right. His animation controls the timing.</summary>
    public void PerformLeftRightAttack()
    {
        canRotate = false;
        animator.PlayAnim(AttackLeftAnimKey, isSpammable: true, isCrossFade: true);
    }

    public override void OnAnimationEvent(string eventString)
    {
        base.OnAnimationEvent(eventString);
        if (isDead)
            return;
        switch (eventString)
        {
            case "AnimSlow":
                SetPace(0.1f);
                break;
            case "AnimFast":
                SetPace(1.2f);
                break;
            case "AnimNormal":
                SetPace(1);
                break;
        }
    }

    private void Slam(AnimationEvent moment)
    {
        switch (moment.Text)
        {
            case "LeftAttackStarted":
                MarkSide(-1);
                break;
            case "RightAttackStarted":
                MarkSide(1);
                break;
            case "LeftAttackHit":
                StrikeSide(-1);
                break;
            case "RightAttackHit":
                StrikeSide(1);
                break;
            case "LeftAttackEnded":
                animator.PlayAnim(AttackRightAnimKey, isSpammable: true);
                break;
            case "RightAttackEnded":
                animator.PlayAnim("Idle", isSpammable: true, isCrossFade: true);
                canRotate = true;
                break;
        }
    }

    private Vector3 SideStart(int side) => Transform.Position + Transform.Right * (SlamOffset * side) - Transform.Forward * (SlamLength / 2);

    private void MarkSide(int side)
    {
        var start = SideStart(side);
        skin.OrNull()?.Kindle(SlamSeconds);
        ShowDangerZoneRect(
            start + Vector3.UnitY * 0.3f, Transform.Rotation, SlamSeconds, SlamLength, SlamWidth, alpha: 0.3f, animatedSize: true,
            animationType: DangerZoneAnimationType.FadeIn);
        if (gutterVfx is not null)
        {
            var fire = gutterVfx.Instantiate(start, Transform.Rotation);
            fire.Destroy(SlamSeconds);
            activeObjectsTiedToBoss.Add(fire);
        }
        AttemptBerserkRandomMeteor();
    }

    private void StrikeSide(int side)
    {
        AttemptBerserkRandomMeteor();
        var blast = sideBlast.Object.Instantiate(SideStart(side) + Vector3.UnitY, Transform.Rotation).Get<TouchTriggerer>()!;
        blast.disableAfterTrigger = true;
        blast.OnTouchTriggered += DealDamageToTrigger;
        this.CallAfter(() =>
        {
            if (blast.Alive())
                blast.isDisabled = true;
        }, 0.2f);
        blast.Object.Destroy(1.5);
        ST.AudioManager.PlaySound("WargothHitGround");
        ST.CameraManager.TriggerShake(CameraShake.Large);
    }

    public void PerformMeteorShower()
    {
        canRotate = true;
        animator.PlayAnim(ChannelAnimKey, isSpammable: true, isCrossFade: true);
        skin.OrNull()?.Kindle(1);
        for (int wave = 0; wave < defaultMeteorShowerWaveCount; wave++)
            for (int m = 0; m < defaultMeteorPerWave; m++)
            {
                bool isAimed = m == 0;
                DelayedAction(() => DropMeteor(isAimed), wave * defaultMeteorShowerWaveDelay + m * defaultPerMeteorDelay);
            }
    }

    private void AttemptBerserkRandomMeteor()
    {
        if (!CanOperate || !isBerserk)
            return;
        DelayedAction(() =>
        {
            int count = 0;
            do
                DropMeteor(count++ == 0);
            while (count < Rng.Whole(1, 3));
        }, 0.5f);
    }

    private void DropMeteor(bool isAimed)
    {
        if (activeTarget.Alive())
            SpawnMeteor(activeTarget.Transform.Position + (isAimed ? Vector3.Zero : new(Rng.Between(-10f, 10), 0, Rng.Between(-10f, 10))));
    }

    public void SpawnMeteor(Vector3 fallPos)
    {
        if (!CanOperate)
            return;
        var mark = MarkCircle(fallPos, meteorFallTime, initialVal: 2, finalVal: 7);
        DelayedAction(() =>
        {
            if (!CanOperate && !isBerserk || !engaged)
                return;
            meteorVfx.Instantiate(fallPos).Destroy(1.5);
            this.CallAfter(() =>
            {
                if (mark.Alive())
                    mark.Destroy();
                DealDamageBasedOnDistance(fallPos, MeteorRadius);
            }, 0.625f);
        }, meteorFallTime);
    }

    public void PerformBeam()
    {
        canRotate = true;
        ShowDangerZoneRect(
            Transform.Position, Transform.Rotation, BeamSeconds, height: 20, width: 5, alpha: 0.3f, animatedSize: true, snapTo: Transform, matchRotation: true,
            snapOffset: new(0, 0.25f, 0),
            animationType: DangerZoneAnimationType.FadeOut);
        animator.PlayAnim(CastingAnimKey, isSpammable: true, isCrossFade: true);
        rotationSpeed = 5;
        skin.OrNull()?.Kindle(BeamSeconds);
        DelayedAction(() => canRotate = false, BeamSeconds * 0.75f);
        DelayedAction(FireBeam, BeamSeconds);
    }

    private void FireBeam()
    {
        if (!CanOperate || isStaggered)
            return;
        var end = Transform.Position + Transform.Forward * 20 + new Vector3(0, 3, 0);
        var fire = beam.Object.Instantiate(end, Rotations.Look(-Transform.Forward)).Get<TouchTriggerer>()!;
        fire.disableAfterTrigger = true;
        fire.OnTouchTriggered += DealDamageToTrigger;
        fire.Object.Destroy(1.1);
        activeObjectsTiedToBoss.Add(fire.Object);
        ST.AudioManager.PlaySound("ElderDragonBeam");
        animator.PlayAnim(RoarAnimKey, isSpammable: true, isCrossFade: true);
    }

    /// <summary>Causes an explosion from which only a wall protects the hero.</summary>
    public void PerformBigExplosion()
    {
        canRotate = false;
        animator.PlayAnim(CastingAnimKey, isSpammable: true, isCrossFade: true);
        skin.OrNull()?.Kindle(bigExplosionCastTime);
        var mark = MarkCircle(Transform.Position + Vector3.UnitY * 0.15f, bigExplosionCastTime, initialVal: 5, finalVal: bigExplosionRadius);
        bigExplosionCastBar = ShowCast(ST.Text("boss_line_casting"), new(1, 0.5f, 0), new(1, 0.75f, 0), bigExplosionCastTime);
        RaiseWall(1);
        RaiseWall(-1);
        ST.CameraManager.ShowAround(wallOffset + 1.5f, bigExplosionCastTime);
        Warn(ST.Text("boss_danger"));
        explosionTime = Time.Now + bigExplosionCastTime;
        DelayedAction(() => Explode(mark), bigExplosionCastTime);
    }

    private void RaiseWall(int side) => walls.Add(
        hideBehindWallPrefab.Instantiate(Transform.Position + Transform.Right * (wallOffset * side), Rotations.Look(-Transform.Right * side)).Transform);

    private void Explode(SceneObject? mark)
    {
        if (!CanOperate)
            return;
        ST.GameplayManager.SpawnVfx(bigExplosionVfx, Transform.Position, Quaternion.Identity, 4);
        ST.AudioManager.PlaySound("GravemawShieldExplode");
        ST.CameraManager.TriggerShake(CameraShake.Large, overridePrevious: true);
        animator.PlayAnim(RoarAnimKey, isSpammable: true);
        if (mark.Alive())
            mark.Destroy();
        if (activeTarget.Alive() && IsInSight(activeTarget))
            DealDamage(activeTarget, DeadlyDamage, ignoreArmor: true);
        foreach (var wall in walls)
            ST.GameplayManager.SpawnVfx(wallBreakVfx, wall.Position, wall.Rotation, 5);
        walls.DestroyAll();
        ClearActiveEntities();
    }

    private bool IsInSight(QVActor hero)
    {
        // At chest height, so that the ray stays below the top of the walls.
        var direction = hero.Transform.Position - Transform.Position;
        return Physics.RayCast(
            Transform.Position + Vector3.UnitY, direction.Unit(), out var hit, bigExplosionRadius, LayerMask.Of(Layer.Obstacle, Layer.Player), triggers: false)
            && hit.Object.IsHero();
    }

    protected override void LateFrame()
    {
        base.LateFrame();
        if (fireFieldsSpawned || bossDisabledForRaid || !CanOperate)
            return;
        if (ActiveGameMode != GameMode.EternalRift)
        {
            if (CurrentHealthPercent > FireFieldHealth)
                return;
            ClearActiveFireFields();
            var side = initialDirection.RotateVector(90);
            foreach (var direction in (ReadOnlySpan<Vector3>)[initialDirection, -initialDirection, side, -side])
                PlaceFireField(Transform.Position + direction * FireFieldDistance);
        }
        fireFieldsSpawned = true;
    }

    private void PlaceFireField(Vector3 position)
    {
        const float warningSeconds = 3;
        ShowDangerZoneCircle(position, warningSeconds, initialVal: 1, finalVal: 10);
        var fire = rotatingFire.Object.Instantiate(position + Vector3.UnitY * 0.5f, Quaternion.Identity);
        fire.Active = false;
        activeFireFields.Add(fire);
        fire.Transform.TweenLocalRotation(new Vector3(0, 360, 0), 10, TurnMode.Added).Ease(Ease.Linear).Loops(-1);
        DelayedAction(() =>
        {
            if (!fire.Alive())
                return;
            fire.Active = true;
            fire.Get<TouchTriggerer>()!.OnTouchTriggered += DealActualDamageToTrigger;
        }, warningSeconds);
    }

    public void ClearActiveFireFields() => activeFireFields.DestroyAll();

    public void DealDamageToTrigger(QVActor touchedActor)
    {
        if (CanOperate && touchedActor is PlayerController)
            DealDamage(touchedActor, triggerEvent: false);
    }

    /// <summary>Damages the hero when he touches a fire, even if the boss can't attack at the moment.</summary>
    public void DealActualDamageToTrigger(QVActor touchedActor)
    {
        if (!isDead && touchedActor is PlayerController)
            touchedActor.TakeDamage(GetDamage() * 0.75f);
    }

    public void DealDamageBasedOnDistance(Vector3 origin, float distance)
    {
        if (CanOperate && activeTarget.Alive() && Vector3.Distance(activeTarget.Transform.Position, origin) < distance)
            DealDamage(activeTarget);
    }

    protected override void OnBerserk() => SetPace(1);

    protected override void OnStaggered() => Shrink(walls);

    protected override void OnBossReset()
    {
        fireFieldsSpawned = false;
        ClearActiveFireFields();
        Shrink(walls);
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        ClearActiveFireFields();
        walls.DestroyAll();
    }
}
