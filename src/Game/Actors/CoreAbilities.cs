using System.Numerics;

namespace Game;

/// <summary>What every actor shares: regeneration, lasting damage, healing, life steal, dodge, freezing.</summary>
public partial class CoreAbilities : Component
{
    private const float RegenInterval = 1;
    private const int MostLifeSteals = 4;
    private const float LifeStealWindow = 0.15f;
    private const float TextHeight = 0.5f;
    private const double HealedVfxLife = 3;

    /// <summary>Healing is shown as a number from these shares of the full health on.</summary>
    private const float ToldHealShare = 0.1f, LeastHealShare = 0.01f;

    private float gatheredHeal;

    [NotAuthored] public QVActor? owner;

    /// <summary>Told with "Crit", "LifeSteal", "Heal" or "Dodge".</summary>
    [NotAuthored] public Action<string>? OnStatAbilityTrigger;

    /// <summary>Heals by life steal a moment ago.</summary>
    [NotAuthored] public int lifeStealed;

    [NotAuthored] public float hpRegenTimer = RegenInterval;

    /// <summary>A talent lets every hit miss until it clears this.</summary>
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

    /// <param name="shouldSfx">For the hero: pulse, number and sound.</param>
    /// <param name="justText">The number alone.</param>
    public void Heal(float amount, bool shouldVfx = false, bool shouldSfx = false, bool justText = false)
    {
        var stats = owner!.stats;
        float most = stats.GetActualStatCapped(Stat.MaxHp);
        if (IsHero && stats.GetActualStatCapped(Stat.CurrentHpLimit) is > 0 and var limit)
            most = ST.Percent(most, limit);
        float healed = MathF.Min(most - stats.GetActualStatCapped(Stat.CurrentHp), amount);
        if (healed <= 0)
            return;
        stats.AddStat(Stat.CurrentHp, healed);
        owner.UpdateHpBar();
        if (shouldVfx)
            ST.ContentManager.InstantiatePrefabNonAsync("HealedVfx", owner.Transform.Position, Quaternion.Identity)?.Destroy(HealedVfxLife);
        OnStatAbilityTrigger?.Invoke("Heal");
        if (shouldSfx && IsHero)
        {
            ST.UIManager.Pulse(Color.Green, 0.125f, 0.65f);
            ShowHealed(healed);
            ST.AudioManager.PlaySound("PlayerHealed");
        }
        if (justText)
            GatherHealed(healed, most);
    }

    /// <summary>Heals by a part of the owner's most health.</summary>
    public void HealPercentage(float amount, bool shouldVfx = false, bool shouldSfx = false) =>
        Heal(ST.Percent(owner!.stats.GetActualStatCapped(Stat.MaxHp), amount), shouldVfx, shouldSfx);

    /// <summary>Heals a fixed amount a hit, a few times in a moment at most.</summary>
    public void ProcessLifeSteal()
    {
        float amount = owner!.stats.GetActualStatCapped(Stat.LifeSteal);
        if (amount <= 0 || lifeStealed >= MostLifeSteals)
            return;
        lifeStealed++;
        Heal(amount);
        OnStatAbilityTrigger?.Invoke("LifeSteal");
        this.CallAfter(() => lifeStealed--, LifeStealWindow);
    }

    public bool TryDodge()
    {
        if (!guaranteedDodge && !(IsHero && Rng.Value < owner!.stats.GetActualStatCapped(Stat.Dodge) / 100))
            return false;
        OnStatAbilityTrigger?.Invoke("Dodge");
        ST.FloatingTextManager.ShowFloatingText(owner!.Transform.Position + Vector3.UnitY * TextHeight, ST.Text("dodged"), 1, 10, false, true, Color.White);
        return true;
    }

    /// <summary>How many percent of a hit an armour takes away.</summary>
    public float CalculatePercentReduction(float armor) => armor == 0 ? 0 : 100 - 100 / (MathF.Abs(armor) / 90 + 1);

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

    /// <summary>What comes back every second is told when it has become something, or when he is whole.</summary>
    private void GatherHealed(float healed, float most)
    {
        gatheredHeal += healed;
        bool isWhole = owner!.stats.GetActualStatCapped(Stat.CurrentHp) >= most;
        if (gatheredHeal < most * (isWhole ? LeastHealShare : ToldHealShare))
            return;
        ShowHealed(gatheredHeal);
        gatheredHeal = 0;
    }

    private void ShowHealed(float healed)
    {
        // Nobody wants to read "+0".
        if (healed >= 1)
            ST.FloatingTextManager.ShowFloatingText(
                owner!.Transform.Position + Vector3.UnitY * TextHeight, ST.FormatNumber(healed, true), 1, 8, type: FloatingTextType.PlayerHealed);
    }
}
