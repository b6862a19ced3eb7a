using System.Numerics;

namespace Game;

/// <summary>A relic that stores the damage its owner takes and releases it in explosions.</summary>
public sealed class Aegis : QVRelic
{
    private const float ExplosionRadius = 8.5f, MaxArmorFactor = 100_000;
    private const int DamageEntry = 0, ResilienceCooldownEntry = 1, ResilienceEntry = 2, ArmorEntry = 3, GetHitCooldownEntry = 6, GetHitEntry = 7;
    private const string resilienceBuffCdKey = "AegisResilienceBuff", getHitBuffCdKey = "AegisGetHitBuff";

    public float updateTickPerSecond = 0.5f;
    public SceneObject? accumulationExplosionVfx;
    public SceneObject? accumulationExplosionVfxFire;

    // Relic level 2: stored damage is released.
    /// <summary>Seconds between explosions.</summary>
    public float explodePerSeconds = 5;
    public float explodeMultiplier = 10;

    /// <summary>The explosion's damage is multiplied by this percentage of the owner's armor, but at least by 1.</summary>
    public float armorStatBenefitPercent = 10;

    // Level 3: a bonus to resilience at low health.
    public float resilienceHpPercent = 40;
    public float resilienceBuffPercent = 30;
    public float resilienceBuffDuration = 10;
    public float resilienceBuffCooldown = 25;
    public Stat resilienceStat = Stat.Resilience;

    // Level 4: extra armor, which increases as the owner loses health.
    public float maxArmorBuff = 2250;
    public float armorBuffMinHpPercent = 25;
    public float armorBuffMaxHpPercent = 100;

    // Level 5: explosions burn enemies.
    public float aegisExplosionBurnPercent = 350;

    // Level 6: hits that the owner takes can grant him bonuses.
    public float getHitBuffChance = 5;
    public float getHitBuffAmount1 = 10;
    public float getHitBuffAmount2 = 1000;
    public float getHitBuffDuration = 8;
    public float getHitBuffCooldown = 40;
    public Stat getHitBuff1 = Stat.Slayer;
    public Stat getHitBuff2 = Stat.Armor;

    [NotAuthored] public float accumulatedDamageForExplosion;
    [NotAuthored] public int currentArmorBuff;

    private float updateTickTimer;
    private float accumulatedDamageExplosionTimer;

    public string resilienceStatName => NameOf(resilienceStat);
    public string getHitBuffStatName1 => NameOf(getHitBuff1);
    public string getHitBuffStatName2 => NameOf(getHitBuff2);

    protected override void OnRelicDataUpdate()
    {
        Unsubscribe();
        if (!IsRelicLevelEnabled(2))
            return;
        owner.OnGetHitProvidesDamageBeforeMitigation += OnGetHit;
        owner.OnDeath += ResetStoredDamage;
    }

    protected override void EndPerks()
    {
        Unsubscribe();
        ResetStoredDamage();
        SetArmorBuff(0);
    }

    private void Unsubscribe()
    {
        owner.OnGetHitProvidesDamageBeforeMitigation -= OnGetHit;
        owner.OnDeath -= ResetStoredDamage;
    }

    private void ResetStoredDamage()
    {
        HideBuff(DamageEntry);
        accumulatedDamageForExplosion = 0;
    }

    private void OnGetHit(float amount)
    {
        accumulatedDamageForExplosion += amount;
        if (auraTracker.IsAuraActive(damageSourceTag, DamageEntry))
            auraTracker.UpdateStacks(damageSourceTag, (int)accumulatedDamageForExplosion, DamageEntry);
        else
            ShowBuff(accumulatedDamageForExplosion, 0, ST.Text("aura_accumulated_damage"), DamageEntry);
        if (!IsRelicLevelEnabled(6) || !Rng.Percent(getHitBuffChance) || cooldownController.IsOnCooldown(getHitBuffCdKey))
            return;
        cooldownController.StartCooldown(getHitBuffCdKey, getHitBuffCooldown);
        ShowCooldown(getHitBuffCooldown, getHitBuffStatName1, GetHitCooldownEntry);
        ShowBuff(getHitBuffAmount1, getHitBuffDuration, getHitBuffStatName1, GetHitEntry);
        owner.stats.AddTemporaryBonus(getHitBuff1, getHitBuffAmount1, getHitBuffDuration);
        owner.stats.AddTemporaryBonus(getHitBuff2, getHitBuffAmount2, getHitBuffDuration);
    }

    protected override void Frame()
    {
        if (!IsEquipped || (updateTickTimer += Time.Step) < updateTickPerSecond)
            return;
        updateTickTimer = 0;
        if (owner.IsDead)
            return;
        if (IsRelicLevelEnabled(2) && (accumulatedDamageExplosionTimer += updateTickPerSecond) >= explodePerSeconds)
        {
            accumulatedDamageExplosionTimer = 0;
            if (accumulatedDamageForExplosion > 0)
                ReleaseDamage();
        }
        if (IsRelicLevelEnabled(3) && owner.CurrentHealthPercent < resilienceHpPercent && !cooldownController.IsOnCooldown(resilienceBuffCdKey))
        {
            cooldownController.StartCooldown(resilienceBuffCdKey, resilienceBuffCooldown);
            ShowCooldown(resilienceBuffCooldown, resilienceStatName, ResilienceCooldownEntry);
            ShowBuff(resilienceBuffPercent, resilienceBuffDuration, resilienceStatName, ResilienceEntry);
            owner.stats.AddTemporaryBonus(resilienceStat, resilienceBuffPercent, resilienceBuffDuration);
        }
        if (IsRelicLevelEnabled(4))
            SetArmorBuff((int)MathF.Round(maxArmorBuff * GetArmorBuffShare()));
    }

    private float GetArmorBuffShare()
    {
        float range = armorBuffMinHpPercent - armorBuffMaxHpPercent;
        return range == 0 ? 0 : Math.Clamp((owner.CurrentHealthPercent - armorBuffMaxHpPercent) / range, 0, 1);
    }

    private void SetArmorBuff(int armor)
    {
        if (armor == currentArmorBuff)
            return;
        currentArmorBuff = armor;
        SetBonus(Stat.Armor, armor);
        if (armor < 1)
            HideBuff(ArmorEntry);
        else
            ShowBuff(armor, 0, NameOf(Stat.Armor), ArmorEntry);
    }

    private void ReleaseDamage()
    {
        var position = owner.Transform.Position + Vector3.UnitY * 0.75f;
        float armor = Math.Clamp(ST.Percent(owner.stats.GetActualStatCapped(Stat.Armor), armorStatBenefitPercent), 1, MaxArmorFactor);
        float damage = explodeMultiplier * accumulatedDamageForExplosion * armor;
        bool burns = IsRelicLevelEnabled(5);
        ResetStoredDamage();
        ShowExplosion(accumulationExplosionVfx, position);
        if (burns)
            ShowExplosion(accumulationExplosionVfxFire, position);
        foreach (var hitActor in ST.GameplayManager.GetEnemiesInArea(position, ExplosionRadius))
        {
            owner.DealDamage(hitActor, damage, damageSource: damageSourceTag);
            if (burns)
                DealDamageOverTime(hitActor, ST.Percent(damage, aegisExplosionBurnPercent), 2, 0.49f, DecayingDamageType.Fire);
        }
    }
}
