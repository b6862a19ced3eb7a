using System.Numerics;

namespace Game;

/// <summary>However a fight ends, nothing of it stays behind: not on the ground, not on the screen, not with the hero.</summary>
public partial class EnemyBoss
{
    private const float ResetSeconds = 0.5f;

    /// <summary>A boss that has withdrawn stays away so long.</summary>
    private const float HiddenSeconds = 1;

    private readonly List<Action> borrowed = [];

    private static bool _isQuitting => GameLoop.IsEnding;

    /// <summary>
    /// Changes something about the hero for this fight. It is given back once: by the returned
    /// action, or else when the fight ends, however that comes.
    /// </summary>
    protected Action Borrow(Action<PlayerController> change, Action<PlayerController> giveBack)
    {
        var hero = ST.GameplayManager.player;
        change(hero);
        Action end = null!;
        end = () =>
        {
            if (borrowed.Remove(end) && hero.Alive())
                giveBack(hero);
        };
        borrowed.Add(end);
        return end;
    }

    /// <summary>Back to full health at its place of birth.</summary>
    /// <param name="dead">Only tidies up.</param>
    public void ResetBoss(bool dead)
    {
        if (!engaged || resetting || isDead)
            return;
        StopFighting();
        if (pathfinder.Alive())
        {
            pathfinder.Destination = birthPosition;
            pathfinder.MayMove = pathfinder.Enabled = false;
        }
        SetPace(1);
        coreAbilities.RemoveAllDecayingDamages();
        isBerserk = false;
        skin.OrNull()?.ShowFury(false);
        skin.OrNull()?.Cool();
        stats.SetStat(Stat.IncreasedDamageTaken, 0);
        if (!dead)
        {
            coreAbilities.HealPercentage(100);
            berserkVfx.OrNull()?.StopEmitting();
            animator.PlayAnim(defaultAnim, isForced: true);
            GoHome();
            this.CallAfter(() =>
            {
                GoHome();
                isDisabled = resetting = false;
            }, ResetSeconds);
        }
        if (isStaggered)
            ShowStagger(false);
        isStaggered = engaged = false;
        resetting = isDisabled = true;
        activeTarget = null;
        currentStagger = 0;
        LeaveStage();
        StopAllRoutines();
        ClearActiveEntities();
        this.StopCall(actionAnimTag);
        OnBossReset();
        if (dead)
            return;
        HideByDistance(true);
        cantBeActivated = true;
        this.CallAfter(ComeBack, HiddenSeconds);
    }

    /// <summary>A boss that is hidden in a fight gives up first, since nobody could end that fight any more.</summary>
    public override void HideByDistance(bool hide)
    {
        if (!hide || !engaged)
            base.HideByDistance(hide);
    }

    /// <summary>Not while the beaten hero still lies where it would sleep on him.</summary>
    private void ComeBack()
    {
        if (ST.Hero?.isDead == true)
            this.CallAfter(ComeBack, HiddenSeconds);
        else
            cantBeActivated = false;
    }

    /// <summary>Ends what the boss does now and was about to do.</summary>
    private void StopFighting()
    {
        StopAllRoutines();
        Tweens.Stop(Transform);
        Tweens.Stop(Object);
        Tweens.StopId(BossTransform);
        this.StopCall(FightCalls);
        ClearDangerZones();
        ST.CameraManager.OrNull()?.ShowAround(0);
    }

    /// <summary>Ends everything, without a stagger or a reset.</summary>
    public void ForceCancelAllActions()
    {
        this.StopCall(actionAnimTag);
        ClearActiveEntities();
        ClearDangerZones();
        StopAllRoutines();
    }

    public void ClearActiveEntities() => activeObjectsTiedToBoss.DestroyAll();

    private void GoHome()
    {
        Transform.SetPose(birthPosition, birthRotation);
        if (rb.Alive())
            (rb.Position, rb.Rotation, rb.Velocity) = (birthPosition, birthRotation, Vector3.Zero);
    }

    /// <summary>Gives back the hero, and the bar, the music and the camera if they were this boss's.</summary>
    private void LeaveStage()
    {
        while (borrowed.Count > 0)
            borrowed[^1]();
        if (ST.GameplayManager is { } hub && hub.Alive() && ReferenceEquals(hub.activeBossFight, this))
            hub.ResetBossHealthBar();
    }

    protected override void Deactivated()
    {
        base.Deactivated();
        if (!_isQuitting)
            LeaveStage();
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        ClearDangerZones();
        ClearActiveEntities();
    }

    /// <summary>Takes part no longer: the hero has been removed from a raid.</summary>
    public void DisableBossBySystem()
    {
        isDisabled = true;
        coreAbilities.RemoveAllDecayingDamages();
    }

    /// <summary>Tells who has lost to a boss of the world what would help.</summary>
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
        // Who has fallen off the land is told that.
        if (!hero.isSlain)
            return;
        hero.CallAfter(() => ST.UIManager.ShowGenericPopUp(
            ST.Text("get_stronger"),
            ST.Text("get_stronger_text", $"<size=45><color=green>{bossName}</color></size>", hero.TakeAdviceAfterDeath() ?? ST.Text($"boss_advice_{type}")),
            [new(ST.Text("i_understand"), ButtonGenericTypes.Positive)], 600, hideCloseButtons: true).StandBelow(), PlayerController.FallSeconds);
    }
}
