using System.Collections;
using System.Numerics;
using System.Runtime.CompilerServices;

namespace Game;

/// <summary>Weapons can't hurt this boss. He throws bombs, which the hero has to kick back at him.</summary>
public class EnemyBossJackOBone : EnemyBoss
{
    private const string Intro = "JackOBaneInt";
    private const float FuseSeconds = 6.15f;
    private const float KickLength = 13, KickHeight = 4;

    /// <summary>How strongly a kicked bomb is steered toward the boss, from 0 to 1.</summary>
    private const float KickAim = 0.4f;

    private const float StaggerPerBomb = 0.25f;
    private const float HeroSpeed = 200;
    private const float DiscSize = 20, DiscSeconds = 12;

    private static readonly Color captionColor = new(0.14f, 0.2f, 0.2f);

    public JackOBomb bomb = null!;
    public SceneObject bombExplode = null!;
    public SceneObject bombProjectile = null!;

    /// <summary>Grows around the boss while he is staggered, and kills the hero on contact.</summary>
    public TouchTriggerer jackOBaneDisc = null!;

    public SceneObject smashVfx = null!;

    /// <summary>Whether the boss can walk. False at the start of the fight and shortly after each stagger.</summary>
    [NotAuthored] public bool ready;

    [NotAuthored] public float hpRegenStatBeforeEngage, leechStatBeforeEngage;

    private Call recovery;

    /// <summary>Whether the boss stands still because a bomb has hit him.</summary>
    public bool gotBombed => recovery.IsWaiting;

    protected override SceneObject RunStepVfx => smashVfx;

    public override IEnumerator Start()
    {
        resetDistance = 3500;
        staggerResistance = 0;
        damageMultiplier = 2;
        playIdleAfterStagger = false;
        return base.Start();
    }

    private void DefaultSpeeds()
    {
        rotationSpeed = 1;
        SetWalk(speed: 3.15f, turning: 9, stopDistance: 10);
        SetPace(1);
    }

    protected override void Activated()
    {
        base.Activated();
        ST.CameraManager.OnCinematicTrigger.While(this, OnCinematicTrigger);
    }


    public void OnCinematicTrigger(string cinematicKey)
    {
        if (cinematicKey != Intro)
            return;
        ST.AudioManager.PlayMusic("HalloweenBossFight");
        Gesture("Emote_Laugh");
        skin.OrNull()?.Calm();
        ST.CameraManager.CinematicOn(
            Transform, centerTransform, "JackOBaneStart", text: bossName, textColor: captionColor, pauseMusic: false, distance: victoryDistance);
        foreach (float beat in (ReadOnlySpan<float>)[0.35f, 1, 1.65f])
            DelayedAction(() => ST.GameplayManager.ShowVfx(smashVfx, Transform.Position + new Vector3(0, 1.35f, 0), Transform.Rotation, 2), beat);
        ST.GameplayManager.CallAfter(() => ST.CameraManager.CinematicOff(continueMusic: false), 4);
    }

    protected override void OnEngaged()
    {
        cantBeTargeted = true;
        animator.Flush();
        ChangeHero(
            hero =>
            {
                hpRegenStatBeforeEngage = Take(hero, Stat.HpRegen);
                leechStatBeforeEngage = Take(hero, Stat.LifeSteal);
                hero.stats.AddStat(Stat.MovementSpeed, HeroSpeed);
            },
            hero =>
            {
                hero.stats.AddStat(Stat.HpRegen, Math.Max(0, hpRegenStatBeforeEngage));
                hero.stats.AddStat(Stat.LifeSteal, Math.Max(0, leechStatBeforeEngage));
                hero.stats.RemoveStat(Stat.MovementSpeed, HeroSpeed);
                hpRegenStatBeforeEngage = leechStatBeforeEngage = 0;
            });
        DefaultSpeeds();
        ST.AudioManager.PlaySound("JackOBaneStart");
        Gesture("Emote_Laugh");
        StopAllRoutines();
        DelayedAction(() =>
        {
            StopAllRoutines();
            Gesture("Emote_Applaud");
            ST.AudioManager.PlaySound("GlacironAbility");
            DelayedAction(() =>
            {
                ST.GameplayManager.ShowVfx(smashVfx, Transform.Position + Transform.Forward * 1.5f, Transform.Rotation, 2, 2);
                ST.AudioManager.PlaySound("StompFootStep");
                ST.CameraManager.TriggerShake(CameraShake.Small);
                SpawnBombs(4, 0);
            }, 0.85f);
            DelayedAction(() =>
            {
                MayWalk(true);
                ready = true;
                StartEngageRoutine();
            }, 2.5f);
        }, 2.7f);

        static float Take(PlayerController hero, Stat stat)
        {
            float value = hero.stats.GetActualStatCapped(stat);
            hero.stats.SetStat(stat, 0);
            return value;
        }
    }

    protected override IEnumerator EngagedNormal() => Throw(before: 3, betweenFirst: 1, pause: 4, betweenSecond: 1.25f, after: 4);

    protected override IEnumerator EngagedBerserk() => Throw(before: 4.25f, betweenFirst: 0.75f, pause: 3, betweenSecond: 0.35f, after: 3);

    /// <summary>Throws three bombs, then four. All parameters are pauses in seconds.</summary>
    private IEnumerator Throw(float before, float betweenFirst, float pause, float betweenSecond, float after)
    {
        yield return WaitIfTargetValid(before);
        SpawnBombs(3, betweenFirst);
        yield return WaitIfTargetValid(pause);
        SpawnBombs(4, betweenSecond);
        yield return WaitIfTargetValid(after);
        StartEngageRoutine();
    }

    protected override void OnUpdate()
    {
        if (!activeTarget.Alive() || activeTarget.isDead || !ready || gotBombed || !pathfinder.Alive())
            return;
        if (isStaggered)
        {
            animator.PlayAnim("Stun", isCrossFade: true);
            return;
        }
        pathfinder.MaxSpeed = isBerserk ? 7 : 4;
        FollowTarget("Idle", isBerserk ? "Run" : "Walk");
    }

    public void SpawnBombs(int amount, float delayBetween)
    {
        for (int i = 0; i < amount; i++)
            DelayedAction(ThrowBomb, i * delayBetween);
    }

    private void ThrowBomb()
    {
        animator.PlayAbove("CallBomb");
        ST.AudioManager.PlaySound("ShieldThrow1", isForced: true);
        var instance = bomb.Instantiate(ST.GetRandomWalkablePosInRing(Transform.Position, 6.5f, 13.5f), Quaternion.Identity);
        activeObjectsTiedToBoss.Add(instance.Object);
        instance.touchTriggerer.OnTouchTriggered += toucher => OnBombTouched(toucher, instance);
        instance.OnTimerFinish += OnBombExploded;
        instance.StartTimer(FuseSeconds);
    }

    public void OnBombTouched(QVActor? toucher, JackOBomb? touchedBomb)
    {
        if (!toucher.Alive() || !touchedBomb.Alive())
            return;
        if (ReferenceEquals(toucher, this) && touchedBomb.touchedByPlayer && !isStaggered)
            TakeBomb(touchedBomb);
        else if (ReferenceEquals(toucher, activeTarget) && !touchedBomb.touchedByPlayer)
            Kick(touchedBomb, toucher);
    }

    private void TakeBomb(JackOBomb bomb)
    {
        canRotate = false;
        MayWalk(false);
        Gesture("GetHit");
        ST.AudioManager.PlaySound("ShortExplosion");
        ST.AudioManager.PlaySound("JackoBombHitHim");
        ST.GameplayManager.ShowVfx(bombExplode, Transform.Position + Vector3.UnitY, Quaternion.Identity, 2);
        bomb.Object.Destroy();
        recovery = DelayedAction(() =>
        {
            canRotate = true;
            MayWalk(true);
        }, 1);
        // Must come last, because it may stagger the boss, which cancels the call above.
        currentStagger += StaggerPerBomb;
        BossTakeDamage(isBerserk ? 3.5f : 2.5f);
    }

    private void Kick(JackOBomb kicked, QVActor hero)
    {
        ST.AudioManager.PlaySound("JackoBombHit");
        ST.AudioManager.PlaySound("ShieldThrow1");
        kicked.touchedByPlayer = true;
        var position = kicked.Transform.Position;
        var direction = (position - hero.Transform.Position).Flat().Unit();
        direction = (direction + ((Transform.Position - position).Flat().Unit() - direction) * KickAim).Unit();
        var end = position + direction * KickLength;
        end = PathService.Active?.Nearest(end)?.Position ?? end;
        // Hides the danger zone during the flight without stopping its countdown.
        kicked.mark.OrNull()?.Transform.LocalScale = Vector3.Zero;
        kicked.Transform.TweenJump(end, KickHeight, 1).Ease(Ease.OutCubic).OnEnd(() =>
        {
            kicked.touchedByPlayer = false;
            kicked.Transform.Position = end;
            kicked.mark.OrNull()?.Transform.LocalScale = Vector3.One;
        });
    }

    /// <summary>Called when a bomb's fuse has burned down. The bomb explodes and sends a projectile at the hero.</summary>
    public void OnBombExploded(JackOBomb? bombInstance)
    {
        if (!bombInstance.Alive())
            return;
        var position = bombInstance.Transform.Position;
        ST.AudioManager.PlaySound("ShortExplosion");
        ST.CameraManager.TriggerShake(CameraShake.Small);
        ST.GameplayManager.ShowVfx(bombExplode, position, Quaternion.Identity, 2);
        bombInstance.Object.Destroy();
        ST.AudioManager.PlaySound("JackOFail");
        if (activeTarget.Alive())
            ST.ProjectileManager.AddGuidedProjectile(new(
                isGuided: true, bombProjectile, position + new Vector3(0, 2, 0), new(this, activeTarget), (_, _) => DealHealthDamage(15), 7, arcHeight: 5,
                easing: ZavikEase.OutSine, easingMagnitude: 1, projectileHitRadiusSqr: 3));
    }

    /// <summary>Deals damage as a percentage of the hero's maximum health.</summary>
    private void DealHealthDamage(float percent, [CallerMemberName] string attackName = "")
    {
        if (activeTarget.Alive() && !activeTarget.isDead)
            activeTarget.TakeDamage(activeTarget.stats.GetActualStatCapped(Stat.MaxHp) * percent / 100, ignoreArmor: true, attackName: attackName);
    }

    private void BossTakeDamage(float hpPercent)
    {
        if (!isDead)
            TakeDamage(stats.GetActualStatCapped(Stat.MaxHp) * hpPercent / 100, ignoreArmor: true);
    }

    protected override void OnStaggered()
    {
        var position = ST.GetRandomWalkablePosInRing(Transform.Position, 6, 13);
        for (int i = 0; i < (isBerserk ? 2 : 1); i++)
            ST.GameplayManager.SpawnHealthGlobe(position);
        SpawnJackOBaneDisc();
        for (int i = 1; i < (isBerserk ? 4 : 3); i++)
            DelayedAction(SpawnJackOBaneDisc, i * 2.5f);
        ST.AudioManager.PlaySound("JackoStun");
        Gesture("Stun");
        DefaultSpeeds();
    }

    public void SpawnJackOBaneDisc()
    {
        if (!activeTarget.Alive() || activeTarget.isDead)
            return;
        var disc = jackOBaneDisc.Instantiate(Transform.Position + Vector3.UnitY, Rotations.Yaw(Rng.Between(0f, 360)) * Transform.Rotation);
        activeObjectsTiedToBoss.Add(disc.Object);
        disc.Transform.TweenScale(DiscSize, DiscSeconds).From(1).Ease(Ease.InSine).OnEnd(disc.Object.Destroy);
        if (isBerserk && Rng.Value is > 0.5f and var spin)
            disc.Transform.TweenRotation(new Vector3(0, spin > 0.75f ? 360 : -360, 0), DiscSeconds, TurnMode.Added).Ease(Ease.Linear).Loops(-1, LoopMode.AddOn);
        disc.OnTouchTriggered += _ => DealHealthDamage(100);
    }

    protected override void OnStaggerFinished()
    {
        ST.AudioManager.PlaySound("GlacironAbility");
        ready = false;
        Gesture("Emote_Rude");
        DelayedAction(() =>
        {
            MayWalk(true);
            ready = canRotate = true;
        }, 2);
        DefaultSpeeds();
        canRotate = true;
        animator.Flush();
    }

    protected override void OnBerserk() => ST.AudioManager.PlaySound("JackOBaneStart");

    protected override void OnBossReset()
    {
        cantBeTargeted = ready = false;
        SetPace(1);
    }

    protected override void OnDeath()
    {
        for (int i = 0; i < 3; i++)
            ST.GameplayManager.SpawnCurrency(CurrencyType.Candy, 1, Transform.Position);
    }

    private void Gesture(string clip) => animator.PlayAnim(clip, isUnInterruptable: true, isForced: true, isCrossFade: true);
}
