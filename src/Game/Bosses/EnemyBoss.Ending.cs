using System.Numerics;

namespace Game;

// Cleans up when a fight ends for any reason, so that none of its effects remain on the ground, on the screen or on the hero.
public partial class EnemyBoss
{
    private const float ResetSeconds = 0.5f;

    /// <summary>A boss stays hidden for at least this many seconds after a reset, and until a defeated hero has been revived.</summary>
    private const float HiddenSeconds = 1;

    private readonly List<Action> revertActions = [];

    /// <summary>Whether the boss has disappeared after a reset and hasn't been shown since then.</summary>
    private bool hasLeft;

    private static bool _isQuitting => GameLoop.IsEnding;

    /// <summary>Changes the hero temporarily. Call the returned action to revert the change. Otherwise it is reverted at the end of the fight.</summary>
    protected Action ChangeHero(Action<PlayerController> change, Action<PlayerController> revert)
    {
        var hero = ST.GameplayManager.player;
        change(hero);
        Action end = null!;
        end = () =>
        {
            if (revertActions.Remove(end) && hero.Alive())
                revert(hero);
        };
        revertActions.Add(end);
        return end;
    }

    /// <summary>Ends the fight and returns the boss to its birth position with full health.</summary>
    /// <param name="dead">Whether the boss has died. It then stays where it is.</param>
    public void ResetBoss(bool dead)
    {
        if (!engaged || resetting || isDead)
            return;
        StopFighting();
        if (pathfinder.Alive())
        {
            pathfinder.Destination = birthPosition;
            pathfinder.Enabled = false;
        }
        coreAbilities.RemoveAllDecayingDamages();
        isBerserk = false;
        if (isStaggered)
            ShowStagger(false);
        skin.OrNull()?.ShowBerserk(false);
        skin.OrNull()?.Cool();
        stats.SetStat(Stat.IncreasedDamageTaken, 0);
        if (!dead)
        {
            coreAbilities.HealPercentage(100);
            berserkVfx.OrNull()?.StopEmitting();
            animator.PlayAnim(defaultAnim, isForced: true);
            ShowSmoke();
            GoHome();
            this.CallAfter(() =>
            {
                GoHome();
                outOfPlay.Set(this, false);
                resetting = false;
            }, ResetSeconds);
        }
        isStaggered = engaged = false;
        outOfPlay.Set(this, true);
        resetting = true;
        activeTarget = null;
        currentStagger = 0;
        ReleaseHero();
        OnBossReset();
        if (dead)
            return;
        HideByDistance(true);
        cantBeActivated = hasLeft = true;
        this.CallAfter(ComeBack, HiddenSeconds);
    }

    /// <summary>Shows puffs of smoke in which the boss disappears or appears.</summary>
    private void ShowSmoke() => ShowVfx("EnemyDeathPoof", centerTransform.Position, BodySize);

    /// <summary>Never hides a boss during a fight. Otherwise nobody could end the fight.</summary>
    public override void HideByDistance(bool hide)
    {
        if (!hide || !engaged)
            base.HideByDistance(hide);
    }

    /// <summary>Lets the boss appear again, but not before a defeated hero has been revived. Otherwise it could appear on top of him.</summary>
    private void ComeBack()
    {
        if (ST.Hero?.isDead == true)
            this.CallAfter(ComeBack, HiddenSeconds);
        else
            cantBeActivated = false;
    }

    /// <summary>Stops everything that the boss is doing or about to do.</summary>
    private void StopFighting()
    {
        MayWalk(false);
        canRotate = false;
        ForceCancelAllActions();
        InterruptAttack();
        Tweens.Stop(Transform);
        Tweens.Stop(Object);
        Tweens.StopId(BossTransform);
        this.StopCall(FightCalls);
        ST.ProjectileManager.OrNull()?.KillProjectilesCastFrom(this);
        ST.CameraManager.OrNull()?.ShowAround(0);
    }

    /// <summary>Cancels all attacks without a stagger or a reset.</summary>
    public void ForceCancelAllActions()
    {
        this.StopCall(actionAnimTag);
        ClearActiveEntities();
        ClearDangerZones();
        StopAllRoutines();
    }

    /// <summary>Makes large objects of an attack shrink, and removes them. They no longer hurt or stop anybody.</summary>
    protected static void Shrink<T>(ICollection<T> parts) where T : Component
    {
        const double seconds = 0.3;
        foreach (var part in parts)
        {
            if (!part.Alive())
                continue;
            part.Enabled = false;
            foreach (var collider in part.Object.GetAllInChildren<Collider>())
                collider.Enabled = false;
            Tweens.Stop(part.Transform);
            part.Transform.TweenScale(0, seconds).Ease(Ease.InBack);
            part.Object.Destroy(seconds);
        }
        parts.Clear();
    }

    public void ClearActiveEntities() => activeObjectsTiedToBoss.DestroyAll();

    private void GoHome()
    {
        Transform.SetPose(birthPosition, birthRotation);
        if (rb.Alive())
        {
            rb.Position = birthPosition;
            rb.Rotation = birthRotation;
            rb.Velocity = Vector3.Zero;
        }
    }

    /// <summary>Reverts all changes to the hero. If this is the current boss fight, also hides the health bar and restores music and camera.</summary>
    private void ReleaseHero()
    {
        while (revertActions.Count > 0)
            revertActions[^1]();
        if (ST.GameplayManager.OrNull() is { } hub && ReferenceEquals(hub.activeBossFight, this))
            hub.ResetBossHealthBar();
    }

    protected override void Deactivated()
    {
        base.Deactivated();
        if (!_isQuitting)
            ReleaseHero();
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        ClearDangerZones();
        ClearActiveEntities();
    }

    /// <summary>Takes the boss out of the fight after the hero has been removed from a raid.</summary>
    public void DisableBossBySystem()
    {
        outOfPlay.Set(this, true);
        coreAbilities.RemoveAllDecayingDamages();
    }

    /// <summary>Counts the defeat by a world boss. Also shows advice on how to win, unless the Molten Lord has defeated the hero more than once.</summary>
    private void CountDefeat()
    {
        var progress = ST.SaveManager.playerProgressData;
        progress.ProgressStatistics(Statistics.DiedToWorldBosses, 1);
        if (type == EnemyType.BossMoltenLord)
            progress.ProgressStatistics(Statistics.DiedToMoltenLord, 1);
        if (progress.GetStatistics(Statistics.DiedToMoltenLord) > 1)
            return;
        ST.GameplayManager.UpdateShopBundleEligibility();
        var hero = ST.GameplayManager.player;
        // Heroes who fell to their death or drowned get other advice.
        if (!hero.isSlain)
            return;
        hero.CallAfter(() => ST.UIManager.ShowGenericPopUp(
            ST.Text("get_stronger"),
            ST.Text("get_stronger_text", $"<size=45><color=green>{bossName}</color></size>", hero.TakeAdviceAfterDeath() ?? ST.Text($"boss_advice_{type}")),
            [new(ST.Text("i_understand"), ButtonGenericTypes.Positive)], 600, hideCloseButtons: true).MoveBelowHero(), PlayerController.FallSeconds);
    }
}
