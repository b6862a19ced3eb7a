using Newtonsoft.Json;

namespace Game;

/// <summary>An effect that runs an ability of its owner, found by name.</summary>
public abstract class HandlerEffect(TalentEffectType effectType) : TalentEffect(effectType)
{
    /// <summary>An ability of the component that <see cref="methodSource"/> names.</summary>
    public string methodName = "";

    public SpecialEffectSource methodSource = SpecialEffectSource.TalentAbilities;

    [JsonIgnore] public Action<TalentAbilities, TalentEffectParams>? cachedMethod;

    /// <summary>Looks the ability up; without one the effect never fires.</summary>
    public virtual void CacheMethodInfo(SpecialEffectSource source)
    {
        // The core has no abilities that content may name.
        cachedMethod = source == SpecialEffectSource.TalentAbilities ? TalentAbilities.FindHandler(methodName) : null;
        if (cachedMethod is null)
            Log.Error($"Method {methodName} not found on {source}");
    }

    protected void CallHandler(QVActor? attacker = null, QVActor? struck = null) =>
        cachedMethod?.Invoke(
            cachedOwner!.talentAbilities, GetTalentEffectParams() with { OnGetHit_whoDidDamage = attacker, OnDamageDone_whoTookDamage = struck });

    protected T CopyHandler<T>(T copy) where T : HandlerEffect
    {
        copy.methodName = methodName;
        copy.methodSource = methodSource;
        return CopyInto(copy);
    }
}

/// <summary>Fires with every so many attack hits.</summary>
public sealed class SpecificAttackEffect() : HandlerEffect(TalentEffectType.SpecificAttackEffect)
{
    public int targetAttackCount;

    public override void SubscribeToNeeded()
    {
        cachedOwner!.OnAttackHit += AttackCountChecker;
        CacheMethodInfo(methodSource);
    }

    public override void RemoveEffect() => cachedOwner!.OnAttackHit -= AttackCountChecker;

    /// <param name="weaponAttackCount">The running count of the owner's hits.</param>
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

/// <summary>Fires with all damage that the owner deals, ticks of lasting damage apart.</summary>
public sealed class OnDamageDoneEffect() : HandlerEffect(TalentEffectType.OnDamageDoneEffect)
{
    public override void SubscribeToNeeded()
    {
        cachedOwner!.OnDamageDone += DamageDoneChecker;
        CacheMethodInfo(methodSource);
    }

    public override void RemoveEffect() => cachedOwner!.OnDamageDone -= DamageDoneChecker;

    public void DamageDoneChecker(QVActor damageTaker, float dmg, string? damageSource) => CallHandler(struck: damageTaker);

    public override TalentEffect DeepCopy() => CopyHandler(new OnDamageDoneEffect());
}

/// <summary>Fires with every hit that the owner takes.</summary>
public sealed class OnGetHitEffect() : HandlerEffect(TalentEffectType.OnGetHitEffect)
{
    public override void SubscribeToNeeded()
    {
        cachedOwner!.OnGetHit += GetHitCountChecker;
        CacheMethodInfo(methodSource);
    }

    public override void RemoveEffect() => cachedOwner!.OnGetHit -= GetHitCountChecker;

    /// <param name="whoDidDamage">None for traps.</param>
    public void GetHitCountChecker(QVActor? whoDidDamage) => CallHandler(attacker: whoDidDamage);

    public override TalentEffect DeepCopy() => CopyHandler(new OnGetHitEffect());
}
