using System.Numerics;

namespace Game;

/// <summary>Abilities that all actors have: health regeneration, healing, life steal, dodging, damage over time and freezing.</summary>
public partial class CoreAbilities : Component
{
    private const float RegenInterval = 1;
    private const int MaxLifeSteals = 4;
    private const float LifeStealWindow = 0.15f;
    private const float TextHeight = 0.5f;
    private const double HealedVfxSeconds = 3;

    /// <summary>
    /// Fraction (0 to 1) of the maximum health that must be regenerated before it is shown as a number. <see cref="MinHealShare"/> applies when the actor has
    /// just reached full health.
    /// </summary>
    private const float ShownHealShare = 0.1f, MinHealShare = 0.01f;

    private float unshownHeal;

    [NotAuthored] public QVActor? owner;

    /// <summary>Called when an ability has taken effect. Argument: "Crit", "LifeSteal", "Heal" or "Dodge".</summary>
    public Event<string> OnStatAbilityTrigger = new();

    /// <summary>Number of times that life steal has healed the owner within the last <see cref="LifeStealWindow"/> seconds.</summary>
    [NotAuthored] public int lifeStealed;

    [NotAuthored] public float hpRegenTimer = RegenInterval;

    /// <summary>Whether the owner dodges every hit that can be dodged. Set and cleared by a talent.</summary>
    [NotAuthored] public bool guaranteedDodge;

    private bool IsHero => owner!.team == CharacterTeam.Player;

    protected override void Frame()
    {
        if (!owner.Alive() || owner.IsDead)
            return;
        RunDecayingDamages();
        if (!owner.IsDead)
            Regenerate(owner.stats);
    }

    /// <summary>Heals the owner up to his maximum health or his current health limit.</summary>
    /// <param name="shouldSfx">For the hero: whether to play a sound, flash the screen and show a number.</param>
    /// <param name="justText">Whether to show a number without other effects. Small amounts are added up first.</param>
    public void Heal(float amount, bool shouldVfx = false, bool shouldSfx = false, bool justText = false)
    {
        var stats = owner!.stats;
        float max = stats.GetActualStatCapped(Stat.MaxHp);
        if (IsHero && stats.GetActualStatCapped(Stat.CurrentHpLimit) is > 0 and var limit)
            max = ST.Percent(max, limit);
        float healed = MathF.Min(max - stats.GetActualStatCapped(Stat.CurrentHp), amount);
        if (healed <= 0)
            return;
        stats.AddStat(Stat.CurrentHp, healed);
        owner.UpdateHpBar();
        if (shouldVfx)
            ST.ContentManager.InstantiatePrefabNonAsync("HealedVfx", owner.Transform.Position, Quaternion.Identity)?.Destroy(HealedVfxSeconds);
        OnStatAbilityTrigger.Raise("Heal");
        if (shouldSfx && IsHero)
        {
            ST.UIManager.Pulse(Color.Green, 0.125f, 0.65f);
            ShowHealed(healed);
            ST.AudioManager.PlaySound("PlayerHealed");
        }
        if (justText)
            AddUpHealed(healed, max);
    }

    /// <summary>Heals the owner by a percentage of his maximum health.</summary>
    public void HealPercentage(float amount, bool shouldVfx = false, bool shouldSfx = false) =>
        Heal(ST.Percent(owner!.stats.GetActualStatCapped(Stat.MaxHp), amount), shouldVfx, shouldSfx);

    /// <summary>Heals the owner by his life steal stat after a hit. In quick succession, only the first few hits count.</summary>
    public void ProcessLifeSteal()
    {
        float amount = owner!.stats.GetActualStatCapped(Stat.LifeSteal);
        if (amount <= 0 || lifeStealed >= MaxLifeSteals)
            return;
        lifeStealed++;
        Heal(amount);
        OnStatAbilityTrigger.Raise("LifeSteal");
        this.CallAfter(() => lifeStealed--, LifeStealWindow);
    }

    public bool TryDodge()
    {
        if (!guaranteedDodge && !(IsHero && Rng.Value < owner!.stats.GetActualStatCapped(Stat.Dodge) / 100))
            return false;
        OnStatAbilityTrigger.Raise("Dodge");
        ST.FloatingTextManager.ShowFloatingText(
            owner!.Transform.Position + Vector3.UnitY * TextHeight, ST.Text("dodged"), 1, 10, isCritical: false, isRandomOffset: true, Color.White);
        return true;
    }

    /// <summary>Returns the percentage by which armor reduces the damage of a hit.</summary>
    public float CalculatePercentReduction(float armor) =>
        armor == 0 ? 0 : 100 - 100 / (MathF.Abs(armor) / GameProgressConfig.StatScaling.fiftyPercentArmorReductionThreshold + 1);

    private void Regenerate(CharStats stats)
    {
        float regen = stats.GetActualStatCapped(Stat.HpRegen);
        if (regen < 1 || stats.GetActualStatCapped(Stat.CurrentHp) >= stats.GetActualStatCapped(Stat.MaxHp))
            return;
        hpRegenTimer -= Time.Step;
        if (hpRegenTimer > 0)
            return;
        Heal(regen, justText: true);
        hpRegenTimer = RegenInterval;
    }

    /// <summary>Adds up regenerated health. Shows it as a number when it has become noticeable, or when the owner is fully healed.</summary>
    private void AddUpHealed(float healed, float max)
    {
        unshownHeal += healed;
        bool isFullyHealed = owner!.stats.GetActualStatCapped(Stat.CurrentHp) >= max;
        if (unshownHeal < max * (isFullyHealed ? MinHealShare : ShownHealShare))
            return;
        ShowHealed(unshownHeal);
        unshownHeal = 0;
    }

    private void ShowHealed(float healed)
    {
        // Smaller amounts could be shown as "+0".
        if (healed >= 1)
            ST.FloatingTextManager.ShowFloatingText(
                owner!.Transform.Position + Vector3.UnitY * TextHeight, ST.FormatNumber(healed, ignoreDecimalsBelow1k: true), 1, 8,
                type: FloatingTextType.PlayerHealed);
    }
}
