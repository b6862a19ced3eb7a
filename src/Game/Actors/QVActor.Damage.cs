using System.Numerics;
using System.Runtime.CompilerServices;

namespace Game;

public partial class QVActor
{
    private const float KnockbackCooldown = 1.5f;

    private Action? endKnockbackCooldown;

    /// <summary>The actor that dealt the last damage, or null for hazards such as traps, and the name of the method that dealt it.</summary>
    protected internal (QVActor? By, string Name) lastHit;

    /// <summary>Hits a target. The actor's bonuses and the target's armor apply.</summary>
    /// <param name="amount">Damage before bonuses and armor. If it is negative, the actor's base damage is used.</param>
    /// <param name="damageSource">Identifies the source in the damage details.</param>
    /// <param name="ignoreDamageAmplifications">Whether to ignore slayer, critical hits and armor penetration.</param>
    /// <param name="amplificationEffectiveness">Fraction (0 to 1) of the slayer and critical damage bonuses that applies.</param>
    /// <param name="penetrateActiveArmor">Whether to ignore the target's armor. Armor penetration then increases the damage.</param>
    /// <param name="attackName">Name of the method that deals the damage. It selects the tip shown if the hero dies (<see cref="DeathAdvice"/>).</param>
    public void DealDamage(
        QVActor? target, float amount = -1, DamageInfo? damageInfo = null, bool triggerEvent = true, bool ignoreArmor = false, string? damageSource = null,
        bool ignoreDamageAmplifications = false, float amplificationEffectiveness = 1, DecayingDamageType? decayingDamageType = null,
        bool penetrateActiveArmor = false, [CallerMemberName] string attackName = "")
    {
        if (!CanDealDamage || !target.Alive())
            return;
        if (amount < 0)
            amount = GetDamage();
        if (team == CharacterTeam.Enemy && ST.GameplayManager.ActiveMode is { } mode)
            amount = mode.EnemyDamage(amount);

        bool isHero = team == CharacterTeam.Player, isCrit = false;
        float penetration = 0;
        if (isHero)
        {
            if (IsBlockedByTrialItem(target))
                return;
            damageInfo ??= defaultDamageInfo;
            if (damageInfo?.canLifeSteal == true)
                coreAbilities.ProcessLifeSteal();
            if (!ignoreDamageAmplifications)
            {
                (amount, isCrit) = Amplify(amount, target, amplificationEffectiveness, damageInfo?.canCrit == true);
                penetration = stats.GetActualStatCapped(Stat.ArmorPenetration);
            }
        }

        bool isArmorProcessed = !penetrateActiveArmor && !ignoreArmor;
        if (penetrateActiveArmor)
            amount = target.ProcessArmor(amount, penetration, 0);
        else if (isArmorProcessed)
            amount = target.ProcessArmor(amount, penetration);
        if (isHero)
            amount = target.Endure(Increase(amount, target.stats.GetActualStatCapped(Stat.IncreasedDamageTaken)));

        // The events below are raised even if the target dodges or is immune.
        target.TakeDamage(
            amount, this, damageInfo, isCrit, ignoreArmor: !isArmorProcessed, armorProcessedInDealDamage: isArmorProcessed, attackName: attackName);
        OnDealDamage(target, amount);
        if (decayingDamageType is { } kind)
            OnDecayingDamageDone.Raise(kind, amount, $"{kind}//DOT#{damageSource}", target);
        if (triggerEvent)
            OnDamageDone.Raise(target, amount, damageSource);
    }

    /// <summary>Applies the hero's slayer bonus, which only works against bosses, and his chance of a critical hit.</summary>
    private (float Amount, bool IsCrit) Amplify(float amount, QVActor target, float effectiveness, bool canCrit)
    {
        if (target is Enemy { IsBoss: true })
            amount = Increase(amount, stats.GetActualStatCapped(Stat.Slayer) * effectiveness);
        if (!canCrit || !Rng.Percent(stats.GetActualStatCapped(Stat.CriticalChance)))
            return (amount, false);
        coreAbilities.OnStatAbilityTrigger.Raise("Crit");
        float baseCriticalDamage = GameProgressConfig.PlayerLevelingSettings.defaultCriticalDamageStat;
        return (amount * (stats.GetActualStatCapped(Stat.CriticalDamage) * effectiveness + baseCriticalDamage) / 100, true);
    }

    /// <summary>Takes a hit. Traps and other hazards call this directly.</summary>
    /// <param name="attackName">See <see cref="DealDamage"/>.</param>
    public void TakeDamage(
        float amount, QVActor? damager = null, DamageInfo? damageInfo = null, bool isCrit = false, bool ignoreArmor = false,
        bool armorProcessedInDealDamage = false, bool ignoreFloatingText = false, [CallerMemberName] string attackName = "")
    {
        if (!CanTakeDamage)
            return;
        bool isHero = team == CharacterTeam.Player;
        if (isHero)
        {
            if (!ignoreArmor && coreAbilities.TryDodge())
                return;
            OnGetHitProvidesDamageBeforeMitigation.Raise(amount);
            amount = Increase(amount, stats.GetActualStatCapped(Stat.IncreasedDamageTaken));
            if (!ignoreArmor && !armorProcessedInDealDamage)
                amount = ProcessArmor(amount, 0);
            if (stats.GetActualStatCapped(Stat.DamageReduction) is > 0 and var reduction)
                amount -= ST.Percent(amount, reduction);
        }
        if (!ignoreFloatingText)
            ShowDamage(amount, damageInfo?.floatingTextType ?? FloatingTextType.Normal, isCrit);

        lastHit = (damager, attackName);
        if (!actualDamageTakenPrevented)
            stats.RemoveStat(Stat.CurrentHp, amount);
        if (stats.GetActualStatCapped(Stat.CurrentHp) <= 0)
        {
            stats.SetStat(Stat.CurrentHp, 0);
            Die();
        }
        if (isHero || actualDamageTakenPrevented)
        {
            OnGetHit.Raise(damager);
            OnGetHitProvidesDamage.Raise(amount);
        }
        OnTakeDamage(damager, amount, damageInfo);
        UpdateHpBar();
        ShowHitReaction(damager, amount, damageInfo, isCrit);
    }

    /// <summary>Returns the damage that remains after armor. If penetration is higher than the armor, the damage increases.</summary>
    /// <param name="overrideActiveArmor">If not negative, this value is used instead of the actor's own armor.</param>
    public float ProcessArmor(float damage, float penetratedArmor, float overrideActiveArmor = -1)
    {
        float armor = overrideActiveArmor >= 0 ? overrideActiveArmor : stats.GetActualStatCapped(Stat.Armor);
        if (penetratedArmor > 0)
            armor -= penetratedArmor;
        return armor switch
        {
            0 => damage,
            > 0 => damage / (armor / GameProgressConfig.StatScaling.fiftyPercentArmorReductionThreshold + 1),
            _ => damage * (1 - armor / GameProgressConfig.StatScaling.fiftyPercentDamageIncreaseThresholdOnMinusArmor),
        };
    }

    /// <summary>Returns how much of the hero's damage this actor takes. Bosses reduce it, so that they don't die too soon.</summary>
    protected virtual float Endure(float damage) => damage;

    /// <summary>Kills the actor.</summary>
    /// <param name="ignoreEvent">Whether to skip the event that could still prevent the hero's death.</param>
    public virtual void Die(bool ignoreEvent = false)
    {
        isDead = true;
        if (team != CharacterTeam.Player)
            RemoveHpBar();
        OnDeath.Raise();
        OnDeathProvideSelf.Raise(this);
    }

    /// <summary>Kills the actor even if it is immune.</summary>
    public void InstantDeath()
    {
        stats.SetStat(Stat.CurrentHp, 0);
        Die();
    }

    public void KnockBack(
        Transform damagerTransform, float forceMagnitude, Vector3? extraForceDirection = null, float extraForceMagnitude = 1, bool overrideKnock = false)
    {
        if (!Object.ActiveInHierarchy || knockBackImmune || getHitDistruptionDisabled || isKnockbackOnCooldown && !overrideKnock || !rb.Alive())
            return;
        var direction = (Transform.Position - damagerTransform.Position).Unit();
        if (extraForceDirection is { } extra)
            direction += extra.Unit() * extraForceMagnitude;
        rb.AddVelocity(direction * forceMagnitude);
        isKnockbackOnCooldown = true;
        // Use a delayed call instead of a routine. If the enemy were hidden in the meantime, a routine would end, and the enemy would stay immune to knockback
        // forever.
        this.CallAfter(endKnockbackCooldown ??= () => isKnockbackOnCooldown = false, KnockbackCooldown);
    }

    /// <summary>
    /// Slows the actor relative to its default speed, not to its current one. Slows don't stack, and the first one that ends also ends the others. Bosses are
    /// immune.
    /// </summary>
    public void SetSlow(float slowPercent, float duration)
    {
        if (isDead || slowPercent <= 0 || duration <= 0 || this is Enemy { IsBoss: true })
            return;
        float speed = GetDefaultMovementSpeed();
        stats.SetStat(Stat.MovementSpeed, speed - ST.Percent(speed, slowPercent));
        this.CallAfter(() => stats.SetStat(Stat.MovementSpeed, speed), duration);
    }

    private static float Increase(float amount, float percent) => percent > 0 ? amount + ST.Percent(amount, percent) : amount;

    /// <summary>Returns whether the hero can't hit the target because he uses a trial item. Trial items only work on training dummies.</summary>
    private bool IsBlockedByTrialItem(QVActor target)
    {
        if (target is not Enemy { isTestDummy: false } || !ST.GameplayManager.player.IsUsingTestItem)
            return false;
        if (!testDummyTextShown)
        {
            testDummyTextShown = true;
            ST.UIManager.AddNotification($"<color=red>{ST.Text("test_items_only_dummies")}</color>", NotificationType.System);
            this.CallAfter(() => testDummyTextShown = false, 2);
        }
        return true;
    }

    private void ShowDamage(float amount, FloatingTextType type, bool isCrit)
    {
        if (team == CharacterTeam.Player)
        {
            if (amount > 1)
                Show(Transform.Position, 1.5f, 8, isCrit, offset: false, FloatingTextType.PlayerGetHit);
            return;
        }
        if (!SaveManager.options.floatingDamageTextOn)
            return;
        var position = head.Position;
        switch (type)
        {
            case FloatingTextType.Normal:
                Show(position + Vector3.UnitY * 4, isCrit ? 1.25f : 1, 5.5f, isCrit, offset: true, type);
                break;
            case FloatingTextType.Bleed:
                Show(position + Vector3.UnitY * 2 + head.Right * 2.5f, 1, 5.5f, critical: false, offset: false, type);
                break;
            case FloatingTextType.Poison:
                Show(position + Vector3.UnitY * 2 - head.Right * 2.5f, 1, 5.5f, critical: false, offset: false, type);
                break;
            case FloatingTextType.Fire:
                Show(position + Vector3.UnitY * 2, 1, 5.5f, critical: false, offset: false, type);
                break;
        }

        void Show(Vector3 at, float duration, float size, bool critical, bool offset, FloatingTextType look) =>
            ST.FloatingTextManager.ShowDamage(at, amount, duration, size, critical, offset, look);
    }
}
