using System.Numerics;

namespace Game;

// Hits fill the stagger meter. When it is full, the boss is staggered and takes double damage until the meter is empty.
public partial class EnemyBoss
{
    /// <summary>Damage that fills the meter, as a fraction of the boss's maximum health.</summary>
    private const float StaggerShare = 0.05f;

    private const float StaggeredDecay = 0.125f;
    private const float ReadyDecay = 0.05f;
    private const float StaggerCooldown = 10;
    private const float ForcedLevel = 1.1f;
    private const float StaggeredDamage = 100;

    /// <summary>Level of the stagger meter from 0 to 1, or 1.1 after a forced stagger.</summary>
    [NotAuthored] public float currentStagger;

    [NotAuthored] public bool staggerOnCd;

    /// <summary>Raised when the boss has been staggered.</summary>
    public Event OnStagger = new();

    private readonly List<SceneObject> staggerMarks = [];

    private void GainStagger(float amount)
    {
        if (isStaggered || staggerOnCd)
            return;
        currentStagger += amount / (StaggerShare * stats.GetActualStatCapped(Stat.MaxHp)) * staggerResistance;
        if (currentStagger < 1)
            return;
        currentStagger = 1;
        Staggered();
    }

    private void DecayStagger()
    {
        if (staggerOnCd || currentStagger <= 0)
            return;
        currentStagger -= Time.Step * (isStaggered ? StaggeredDecay : ReadyDecay) * staggerDecaySpeed;
        if (currentStagger > 0)
            return;
        currentStagger = 0;
        if (isStaggered)
            FinishStagger();
    }

    /// <summary>Staggers the boss immediately, unless it is protected. Returns whether the boss was staggered.</summary>
    public bool ForcedStagger()
    {
        if (isDead || isDisabled || isStaggered || isImmune || stunImmune)
            return false;
        currentStagger = ForcedLevel;
        Staggered();
        return true;
    }

    /// <summary>Staggers the boss and cancels its attacks.</summary>
    public void Staggered()
    {
        if (isDead || isDisabled)
            return;
        StopFighting();
        stats.SetStat(Stat.IncreasedDamageTaken, StaggeredDamage);
        isStaggered = true;
        animator.PlayAnim(staggerAnim, isUnInterruptable: true, isForced: true, isCrossFade: true);
        ShowStagger(true);
        OnStaggered();
        OnStagger.Raise();
    }

    public void FinishStagger()
    {
        currentStagger = 0;
        if (!isStaggered)
            return;
        EndStagger();
        if (!isDead && playIdleAfterStagger)
            animator.PlayAnim(defaultAnim, isForced: true, isCrossFade: true);
        staggerOnCd = true;
        this.CallAfter(() => staggerOnCd = false, StaggerCooldown);
        this.StopCall(actionAnimTag);
        StopAllRoutines();
        StartEngageRoutine();
        OnStaggerFinished();
    }

    /// <summary>Ends the stagger without a cooldown and without restarting the attacks.</summary>
    protected void EndStagger()
    {
        isStaggered = false;
        currentStagger = 0;
        ShowStagger(false);
        stats.SetStat(Stat.IncreasedDamageTaken, 0);
    }

    /// <summary>Shows or hides the signs of a stagger: stars around the head and a ring on the ground.</summary>
    protected void ShowStagger(bool on)
    {
        staggerMarks.DestroyAll();
        if (!on)
        {
            skin.OrNull()?.Calm();
            return;
        }
        skin.OrNull()?.Cool();
        Add("BossStunnedGround", Transform);
        Add("BossStunnedStars", head);

        void Add(string key, Transform at)
        {
            if (ST.ContentManager.InstantiatePrefabNonAsync(key, at.Position, Quaternion.Identity, at) is { } mark)
                staggerMarks.Add(mark);
        }
    }
}
