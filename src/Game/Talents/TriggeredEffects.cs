namespace Game;

/// <summary>An effect that runs an ability of its owner, found by name.</summary>
public abstract class HandlerEffect(TalentEffectType effectType) : TalentEffect(effectType)
{
    /// <summary>An operation of the component that <see cref="methodSource"/> names.</summary>
    public string methodName = "";

    public SpecialEffectSource methodSource = SpecialEffectSource.TalentAbilities;

    [Newtonsoft.Json.JsonIgnore] public Action<TalentAbilities, TalentEffectParams>? cachedMethod;

    protected T CopyHandler<T>(T copy) where T : HandlerEffect
    {
        copy.methodName = methodName;
        copy.methodSource = methodSource;
        return CopyInto(copy);
    }

    [NotBuilt]
    public virtual void CacheMethodInfo(SpecialEffectSource source) => NotBuilt.Report();
}

/// <summary>Fires with every so many attack hits.</summary>
public sealed class SpecificAttackEffect() : HandlerEffect(TalentEffectType.SpecificAttackEffect)
{
    public int targetAttackCount;

    [NotBuilt]
    public void AttackCountChecker(int weaponAttackCount) => NotBuilt.Report();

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
    [NotBuilt]
    public void DamageDoneChecker(QVActor damageTaker, float dmg, string? damageSource) => NotBuilt.Report();

    public override TalentEffect DeepCopy() => CopyHandler(new OnDamageDoneEffect());
}

/// <summary>Fires with every hit that the owner takes.</summary>
public sealed class OnGetHitEffect() : HandlerEffect(TalentEffectType.OnGetHitEffect)
{
    [NotBuilt]
    public void GetHitCountChecker(QVActor? whoDidDamage) => NotBuilt.Report();

    public override TalentEffect DeepCopy() => CopyHandler(new OnGetHitEffect());
}
