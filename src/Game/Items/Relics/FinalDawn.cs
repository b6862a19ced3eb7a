namespace Game;

/// <summary>A relic that heals and revives its owner, and grants him bonuses while his health is high.</summary>
public sealed class FinalDawn : QVRelic
{
    private const int HealEntry = 0, RadianceEntry = 1, RadianceCooldownEntry = 3, ReviveCooldownEntry = 4, ReviveEntry = 5, AfterReviveEntry = 7,
        HighHealthEntry = 8;
    private const string thresholdHealCdKey = "FinalDawnThresholdHeal", radianceHealCdKey = "RadianceHeal", reviveCdKey = "FinalDawnRevive";

    public float updateTickPerSecond = 0.5f;

    // Relic level 2: a full heal at low health.
    public float hpDropThreshold = 50;
    public float healToPercent = 100;
    public float healCooldown = 60;

    // Level 3: stacks that build up over time. Each heals the owner once when he is hit.
    public float radiancePerSeconds = 30;
    public int maxRadianceStack = 3;
    public float radianceHealPercent = 15;
    public float radianceHealCooldown = 10;

    // Level 4: revives the owner.
    public float reviveHp = 100;
    public float immunityDuration = 5;
    public float reviveCooldown = 120;
    public SceneObject? reviveVfxPrefab;

    // Level 5: a bonus after the owner has been revived.
    public float afterReviveBuffAmount = 10;
    public float afterReviveBuffDuration = 10;
    public Stat afterReviveBuffStatType = Stat.Overkill;

    // Level 6: bonuses while the owner's health is high.
    public float buffAboveHpPercent = 70;
    public float buffAboveHpBuffPercent = 30;
    public Stat buffAboveHpStatType1 = Stat.AllDamage;
    public Stat buffAboveHpStatType2 = Stat.CriticalDamage;

    [NotAuthored] public int currentRadianceStacks;
    [NotAuthored] public bool buffAboveHpPercentApplied;

    private float updateTickTimer;
    private float radianceTimer;

    public string afterReviveStatName => NameOf(afterReviveBuffStatType);
    public string buffAboveHpBuffName1 => NameOf(buffAboveHpStatType1);
    public string buffAboveHpBuffName2 => NameOf(buffAboveHpStatType2);

    protected override void OnRelicDataUpdate()
    {
        Unsubscribe();
        if (IsRelicLevelEnabled(3))
            owner.OnGetHit += OnGetHit;
        if (IsRelicLevelEnabled(4))
            ownerHumanoid?.OnPreDeath += OnPreDeath;
    }

    protected override void EndPerks()
    {
        Unsubscribe();
        foreach (int entry in (ReadOnlySpan<int>)[AfterReviveEntry, RadianceEntry, ReviveEntry])
            HideBuff(entry);
        SetHighHealthBuff(false);
    }

    private void Unsubscribe()
    {
        owner.OnGetHit -= OnGetHit;
        ownerHumanoid?.OnPreDeath -= OnPreDeath;
    }

    protected override void Frame()
    {
        if (!IsEquipped || (updateTickTimer += Time.Step) < updateTickPerSecond)
            return;
        updateTickTimer = 0;
        float health = owner.CurrentHealthPercent;
        // Don't waste the heal and its cooldown on a dead owner.
        if (IsRelicLevelEnabled(2) && !owner.IsDead && health < hpDropThreshold && !cooldownController.IsOnCooldown(thresholdHealCdKey))
        {
            owner.coreAbilities.HealPercentage(healToPercent, shouldVfx: true, shouldSfx: true);
            cooldownController.StartCooldown(thresholdHealCdKey, healCooldown);
            ShowCooldown(healCooldown, ST.Text("aura_low_health_heal"), HealEntry);
        }
        if (IsRelicLevelEnabled(3) && (radianceTimer += updateTickPerSecond) >= radiancePerSeconds)
        {
            radianceTimer = 0;
            if (currentRadianceStacks < maxRadianceStack)
                SetRadiance(currentRadianceStacks + 1);
        }
        if (IsRelicLevelEnabled(4))
            ShowRevive();
        if (IsRelicLevelEnabled(6))
            SetHighHealthBuff(health > buffAboveHpPercent);
    }

    private void ShowRevive()
    {
        bool isReady = !cooldownController.IsOnCooldown(reviveCdKey);
        if (auraTracker.IsAuraActive(damageSourceTag, isReady ? ReviveEntry : ReviveCooldownEntry))
            return;
        if (isReady)
            ShowBuff(0, 0, ST.Text("aura_revive_ready"), ReviveEntry);
        else
            ShowCooldown(cooldownController.TimeRemaining(reviveCdKey), "Revive", ReviveCooldownEntry);
    }

    private void SetRadiance(int stacks)
    {
        currentRadianceStacks = stacks;
        if (stacks == 0)
            HideBuff(RadianceEntry);
        else
            ShowBuff(stacks, 0, ST.Text("aura_radiance_stacks"), RadianceEntry);
    }

    private void SetHighHealthBuff(bool isOn)
    {
        if (isOn == buffAboveHpPercentApplied)
            return;
        buffAboveHpPercentApplied = isOn;
        float bonus = isOn ? buffAboveHpBuffPercent : 0;
        SetBonus(buffAboveHpStatType1, bonus);
        SetBonus(buffAboveHpStatType2, bonus);
        if (isOn)
            ShowBuff(buffAboveHpPercent, 0, $"Above {buffAboveHpPercent}% HP", HighHealthEntry);
        else
            HideBuff(HighHealthEntry);
    }

    private void OnGetHit(QVActor? damager)
    {
        if (owner.IsDead || currentRadianceStacks < 1 || cooldownController.IsOnCooldown(radianceHealCdKey))
            return;
        cooldownController.StartCooldown(radianceHealCdKey, radianceHealCooldown);
        ShowCooldown(radianceHealCooldown, index: RadianceCooldownEntry);
        owner.coreAbilities.HealPercentage(radianceHealPercent, shouldVfx: true, shouldSfx: true);
        SetRadiance(currentRadianceStacks - 1);
    }

    private void OnPreDeath()
    {
        if (cooldownController.IsOnCooldown(reviveCdKey) || ownerHumanoid is not { } humanoid)
            return;
        cooldownController.StartCooldown(reviveCdKey, reviveCooldown);
        humanoid.coreAbilities.HealPercentage(reviveHp, shouldVfx: true, shouldSfx: true);
        humanoid.nextDeathPrevented = true;
        humanoid.immunity.Set(this, true);
        humanoid.CallAfter(() => humanoid.immunity.Set(this, false), immunityDuration);
        ST.FloatingTextManager.ShowFloatingText(
            humanoid.Transform.Position, ST.Text("final_dawn_revive"), 2, 8, color: Color.Green, type: FloatingTextType.Notification);
        if (reviveVfxPrefab is { } vfx)
            ST.GameplayManager.SpawnVfx(vfx, humanoid.Transform.Position, humanoid.Transform.Rotation, immunityDuration, humanoid.Transform);
        HideBuff(ReviveEntry);
        if (!IsRelicLevelEnabled(5))
            return;
        ShowBuff(afterReviveBuffAmount, afterReviveBuffDuration, afterReviveStatName, AfterReviveEntry);
        owner.stats.AddTemporaryBonus(afterReviveBuffStatType, afterReviveBuffAmount, afterReviveBuffDuration);
    }
}
