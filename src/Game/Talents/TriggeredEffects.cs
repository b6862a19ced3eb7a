using Newtonsoft.Json;

namespace Game;

/// <summary>Base class of effects that trigger an ability of their owner. The ability is found by name.</summary>
public abstract class HandlerEffect(TalentEffectType effectType) : TalentEffect(effectType)
{
    /// <summary>Name of the ability in the component given by <see cref="methodSource"/>.</summary>
    public string methodName = "";

    public SpecialEffectSource methodSource = SpecialEffectSource.TalentAbilities;

    [JsonIgnore] public Action<TalentAbilities, TalentEffectParams>? cachedMethod;

    /// <summary>Looks up the ability. If it doesn't exist, the effect does nothing.</summary>
    public virtual void CacheMethodInfo(SpecialEffectSource source)
    {
        // Talent data can't refer to methods of CoreAbilities.
        cachedMethod = source == SpecialEffectSource.TalentAbilities ? TalentAbilities.FindHandler(methodName) : null;
        if (cachedMethod is null)
            Log.Error($"Method {methodName} not found on {source}");
    }

    protected void CallHandler(QVActor? attacker = null, QVActor? hitActor = null) =>
        cachedMethod?.Invoke(
            cachedOwner!.talentAbilities, GetTalentEffectParams() with { OnGetHit_whoDidDamage = attacker, OnDamageDone_whoTookDamage = hitActor });

    protected T CopyHandler<T>(T copy) where T : HandlerEffect
    {
        copy.methodName = methodName;
        copy.methodSource = methodSource;
        return CopyInto(copy);
    }
}

/// <summary>Triggers an ability each time the owner has made a certain number of attacks.</summary>
public sealed class SpecificAttackEffect() : HandlerEffect(TalentEffectType.SpecificAttackEffect)
{
    public int targetAttackCount;

    public override void SubscribeToNeeded()
    {
        cachedOwner!.OnAttackHit += AttackCountChecker;
        CacheMethodInfo(methodSource);
    }

    public override void RemoveEffect() => cachedOwner!.OnAttackHit -= AttackCountChecker;

    /// <param name="weaponAttackCount">Number of attacks that the owner has made so far.</param>
    public void AttackCountChecker(int weaponAttackCount)
    {
        if (weaponAttackCount == 0 || targetAttackCount != 0 && weaponAttackCount % targetAttackCount == 0)
            CallHandler();
    }

    public override TalentEffect DeepCopy()
    {
        var copy = CopyHandler(new SpecificAttackEffect());
        copy.targetAttackCount = targetAttackCount;
        return copy;
    }
}

/// <summary>Triggers an ability after the owner's hits, even if the target dodges them. Damage over time doesn't trigger it.</summary>
public sealed class OnDamageDoneEffect() : HandlerEffect(TalentEffectType.OnDamageDoneEffect)
{
    public override void SubscribeToNeeded()
    {
        cachedOwner!.OnDamageDone += DamageDoneChecker;
        CacheMethodInfo(methodSource);
    }

    public override void RemoveEffect() => cachedOwner!.OnDamageDone -= DamageDoneChecker;

    public void DamageDoneChecker(QVActor damageTaker, float dmg, string? damageSource) => CallHandler(hitActor: damageTaker);

    public override TalentEffect DeepCopy() => CopyHandler(new OnDamageDoneEffect());
}

/// <summary>Triggers an ability whenever the owner is hit.</summary>
public sealed class OnGetHitEffect() : HandlerEffect(TalentEffectType.OnGetHitEffect)
{
    public override void SubscribeToNeeded()
    {
        cachedOwner!.OnGetHit += GetHitCountChecker;
        CacheMethodInfo(methodSource);
    }

    public override void RemoveEffect() => cachedOwner!.OnGetHit -= GetHitCountChecker;

    /// <param name="whoDidDamage">The attacker, or null for traps.</param>
    public void GetHitCountChecker(QVActor? whoDidDamage) => CallHandler(attacker: whoDidDamage);

    public override TalentEffect DeepCopy() => CopyHandler(new OnGetHitEffect());
}
