using Newtonsoft.Json;

namespace Game;

/// <summary>A stat, an aura or an ability while something holds, or when it happens.</summary>
public sealed class ConditionalEffect() : HandlerEffect(TalentEffectType.ConditionalEffect)
{
    private const float TargetCheckInterval = 1;

    public ConditionalEffectCondition condition;

    /// <summary>
    /// The aura or the ability of the core that is watched; for conditions of health and targets an aura that the owner has meanwhile.
    /// </summary>
    public string conditionTarget = "";

    [JsonIgnore] public bool isTriggered;

    /// <summary>What the owner's stat has now.</summary>
    [JsonIgnore] public float alreadyAddedAmount;

    /// <summary>Seconds gathered towards the next look at the targets.</summary>
    [JsonIgnore] public float updateThrottleTimer;

    private bool GivesAura => conditionTarget.Length > 0 && condition is
        ConditionalEffectCondition.IsHpBelow or ConditionalEffectCondition.IsHpHigher or ConditionalEffectCondition.OnActiveTargetAbove
        or ConditionalEffectCondition.OnActiveTargetBelow or ConditionalEffectCondition.IsSingleTargetFight;

    public override void CacheMethodInfo(SpecialEffectSource source)
    {
        if (methodName.Length > 0)
            base.CacheMethodInfo(source);
    }

    public override void SubscribeToNeeded()
    {
        var owner = cachedOwner!;
        switch (condition)
        {
            case ConditionalEffectCondition.DuringAura or ConditionalEffectCondition.AfterAura:
                owner.OnAuraStart += OnAuraStart;
                owner.OnAuraEnd += OnAuraEnd;
                break;
            case ConditionalEffectCondition.IsHpBelow or ConditionalEffectCondition.IsHpHigher:
                owner.stats.OnStatChange += OnHpChange;
                break;
            case ConditionalEffectCondition.OnSelected or ConditionalEffectCondition.JustTriggerMethodOnSelect:
                break;
            case ConditionalEffectCondition.OnEnemyKill:
                owner.OnEnemyKill += OnEnemyKill;
                break;
            case ConditionalEffectCondition.OnStatAbilityTrigger:
                owner.coreAbilities.OnStatAbilityTrigger += OnStatAbilityTrigger;
                break;
            case ConditionalEffectCondition.OnActiveTargetAbove or ConditionalEffectCondition.OnActiveTargetBelow
                or ConditionalEffectCondition.IsSingleTargetFight:
                ST.GameplayManager.OnGameUpdate += OnActiveTargetCheck;
                break;
            default:
                throw new ArgumentOutOfRangeException(nameof(condition));
        }
        CacheMethodInfo(methodSource);
    }

    /// <summary>What holds already counts at once.</summary>
    public override void ApplyEffect()
    {
        switch (condition)
        {
            case ConditionalEffectCondition.IsHpBelow or ConditionalEffectCondition.IsHpHigher:
                float health = cachedOwner!.stats.GetActualStatCapped(Stat.CurrentHp);
                OnHpChange(Stat.CurrentHp, health, health);
                break;
            case ConditionalEffectCondition.JustTriggerMethodOnSelect when cachedMethod is not null:
                isTriggered = true;
                CallHandler();
                break;
            case ConditionalEffectCondition.OnSelected:
                EffectTrigger();
                break;
            case ConditionalEffectCondition.DuringAura when cachedOwner!.IsAuraExists(conditionTarget):
                OnAuraStart(conditionTarget);
                break;
        }
    }

    public override void RemoveEffect()
    {
        EffectFinish();
        var owner = cachedOwner!;
        owner.OnAuraStart -= OnAuraStart;
        owner.OnAuraEnd -= OnAuraEnd;
        owner.stats.OnStatChange -= OnHpChange;
        owner.OnEnemyKill -= OnEnemyKill;
        owner.coreAbilities.OnStatAbilityTrigger -= OnStatAbilityTrigger;
        ST.GameplayManager.OnGameUpdate -= OnActiveTargetCheck;
    }

    public void EffectTrigger()
    {
        if (isTriggered)
            return;
        if (cachedMethod is not null)
        {
            CallHandler();
            isTriggered = true;
        }
        if (properties.effectStatType != Stat.CurrentHp)
        {
            alreadyAddedAmount = GetAmount();
            cachedOwner!.stats.AddStat(properties.effectStatType, alreadyAddedAmount);
            isTriggered = true;
        }
        if (GivesAura)
        {
            cachedOwner!.AddAura(conditionTarget);
            isTriggered = true;
        }
        if (!isTriggered)
            return;
        // For what the core reports, the cooldown is both the effect's length and its pause.
        float seconds = condition == ConditionalEffectCondition.OnStatAbilityTrigger ? EffectCooldown() : EffectDuration();
        if (seconds > 0)
            ST.AnimationManager.CallAfter(EffectFinish, seconds);
    }

    public void EffectFinish()
    {
        if (!isTriggered)
            return;
        if (GivesAura)
            cachedOwner!.RemoveAura(conditionTarget);
        if (alreadyAddedAmount != 0)
        {
            cachedOwner!.stats.RemoveStat(properties.effectStatType, alreadyAddedAmount);
            alreadyAddedAmount = 0;
        }
        isTriggered = false;
    }

    public float GetAmount() => alreadyAddedAmount != 0 ? alreadyAddedAmount : EffectPower();

    public void OnAuraStart(string auraName)
    {
        if (auraName == conditionTarget && condition == ConditionalEffectCondition.DuringAura)
            EffectTrigger();
    }

    public void OnAuraEnd(string auraName)
    {
        if (auraName != conditionTarget)
            return;
        if (condition == ConditionalEffectCondition.DuringAura)
            FinishUnlessTimed();
        else if (condition == ConditionalEffectCondition.AfterAura)
            EffectTrigger();
    }

    /// <summary>The count is the threshold, in percent of the most health.</summary>
    public void OnHpChange(Stat statType, float before, float after)
    {
        if (statType is not (Stat.CurrentHp or Stat.CurrentHpLimit))
            return;
        // Read anew, since the event may tell of the limit instead of the health.
        var stats = cachedOwner!.stats;
        float health = stats.GetActualStatCapped(Stat.CurrentHp);
        float threshold = ST.Percent(stats.GetActualStatCapped(Stat.MaxHp), EffectCount());
        if (condition == ConditionalEffectCondition.IsHpBelow ? health <= threshold : health >= threshold)
            EffectTrigger();
        else
            FinishUnlessTimed();
    }

    public void OnEnemyKill(Enemy enemy) => CallHandler();

    public void OnStatAbilityTrigger(string ability)
    {
        if (ability == conditionTarget)
            EffectTrigger();
    }

    public void OnActiveTargetCheck()
    {
        if (!ST.GameplayManager.IsInGame())
            return;
        updateThrottleTimer += Time.Step;
        if (updateThrottleTimer < TargetCheckInterval)
            return;
        updateThrottleTimer = 0;
        if (cachedOwner is not QVHumanoidActor { targeter: { } targeter })
            return;
        int targets = targeter.activeTargets.Count;
        bool holds = condition switch
        {
            ConditionalEffectCondition.IsSingleTargetFight => targets == 1 && ST.IsSingleTargetFight(cachedOwner.Transform.Position),
            ConditionalEffectCondition.OnActiveTargetBelow => targets < EffectCount(),
            _ => targets > EffectCount(),
        };
        if (holds)
            EffectTrigger();
        else
            EffectFinish();
    }

    public override TalentEffect DeepCopy()
    {
        var copy = CopyHandler(new ConditionalEffect());
        copy.condition = condition;
        copy.conditionTarget = conditionTarget;
        return copy;
    }

    /// <summary>A timed effect runs out by itself.</summary>
    private void FinishUnlessTimed()
    {
        if (EffectDuration() <= 0)
            EffectFinish();
    }
}
