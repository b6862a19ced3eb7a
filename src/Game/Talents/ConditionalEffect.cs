using Newtonsoft.Json;

namespace Game;

/// <summary>Grants a stat or an aura, or triggers an ability, while a condition is met or when an event occurs.</summary>
public sealed class ConditionalEffect() : HandlerEffect(TalentEffectType.ConditionalEffect)
{
    private const float TargetCheckInterval = 1;

    public ConditionalEffectCondition condition;

    /// <summary>
    /// The aura or core ability that the condition is about. For conditions on health or targets, the aura that the owner gets while the condition is met.
    /// </summary>
    public string conditionTarget = "";

    [JsonIgnore] public bool isTriggered;

    /// <summary>Amount currently added to the owner's stat. Stored so that it can be removed later.</summary>
    [JsonIgnore] public float alreadyAddedAmount;

    /// <summary>Seconds since the number of targets was last checked.</summary>
    [JsonIgnore] public float updateThrottleTimer;

    private bool GrantsAura => conditionTarget.Length > 0 && condition is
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

    /// <summary>Triggers the effect immediately if its condition is already met. Conditions on targets are checked a moment later.</summary>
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
        if (GrantsAura)
        {
            cachedOwner!.AddAura(conditionTarget);
            isTriggered = true;
        }
        if (!isTriggered)
            return;
        // If a core ability triggers the effect, the cooldown is also the effect's duration.
        float seconds = condition == ConditionalEffectCondition.OnStatAbilityTrigger ? EffectCooldown() : EffectDuration();
        if (seconds > 0)
            ST.AnimationManager.CallAfter(EffectFinish, seconds);
    }

    public void EffectFinish()
    {
        if (!isTriggered)
            return;
        if (GrantsAura)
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

    /// <summary>Compares the owner's health with the effect's count, which is a percentage of maximum health.</summary>
    public void OnHpChange(Stat statType, float before, float after)
    {
        if (statType is not (Stat.CurrentHp or Stat.CurrentHpLimit))
            return;
        // Don't use the event's values. They can be those of the health limit instead of the health.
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
        bool isMet = condition switch
        {
            ConditionalEffectCondition.IsSingleTargetFight => targets == 1 && ST.IsSingleTargetFight(cachedOwner.Transform.Position),
            ConditionalEffectCondition.OnActiveTargetBelow => targets < EffectCount(),
            _ => targets > EffectCount(),
        };
        if (isMet)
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

    /// <summary>Ends the effect, unless it has a duration and will end automatically.</summary>
    private void FinishUnlessTimed()
    {
        if (EffectDuration() <= 0)
            EffectFinish();
    }
}
