namespace Game;

/// <summary>
/// The stats of an actor. Items, talents and other features add and remove amounts. Combat uses the capped values, which can't be below the minimum of a stat
/// or above its maximum in the content. Events are only raised for the hero.
/// </summary>
public class CharStats : Component
{
    private const float SmallestChange = 0.00001f;
    private const int Decimals = 3;
    private const float LowestStat = -1000;
    private const float WarnFromShareOfCap = 0.7f;
    private const float WarningDelay = 0.2f;

    private readonly Dictionary<Stat, IStatValue> _stats = [];

    [NotAuthored] public SecureBool isPlayer;
    [NotAuthored] public SecureBool isBoss;

    /// <summary>
    /// Health that the actor should have lost when its maximum health decreased, but didn't, because it always keeps at least 1. Subtracted from the next
    /// increase. Otherwise, removing an item and equipping it again would heal the hero.
    /// </summary>
    private float owedHealth;

    private bool hasInitialHealth;

    /// <summary>Raised when a stat of the hero has changed. Arguments: the stat, its old and its new capped value.</summary>
    public Event<Stat, float, float> OnStatChange = new();

    protected override void Created()
    {
        isPlayer = Object.Get<PlayerController>() is not null;
        isBoss = !isPlayer && Object.Get<EnemyBoss>() is not null;
        foreach (var stat in Enum.GetValues<Stat>())
            _stats[stat] = isPlayer || isBoss ? new StatSecureFloatValue() : new StatFloatValue();
    }

    /// <summary>Not used by the game.</summary>
    public Dictionary<Stat, IStatValue> GetStats() => _stats;

    public float GetUnCappedStat(Stat stat) => _stats[stat].Value;

    public float GetStatCap(Stat stat)
    {
        float cap = ST.ContentManager.GetStatData(stat).maxValue;
        return stat == Stat.MovementSpeed ? cap + MathF.Max(0, GetActualStatCapped(Stat.MovementSpeedCapExceed)) : cap;
    }

    public float GetActualStatCapped(Stat stat)
    {
        float cap = stat == Stat.CurrentHp ? GetActualStatCapped(Stat.MaxHp) : GetStatCap(stat);
        float floor = stat switch
        {
            Stat.CurrentHp or Stat.ExtraAttackTargets or Stat.RangedAttackRicochet => 0,
            Stat.MaxHp => 1,
            _ => LowestStat,
        };
        float value = _stats[stat].Value;
        return value < floor ? floor : value > cap ? cap : value;
    }

    public void AddStat(Stat stat, float amount, bool fireEvent = true) => SetStat(stat, GetUnCappedStat(stat) + amount, isDefaultSetting: false, fireEvent);

    public void RemoveStat(Stat stat, float amount, bool fireEvent = true) => SetStat(stat, GetUnCappedStat(stat) - amount, isDefaultSetting: false, fireEvent);

    /// <summary>
    /// Adds a bonus and records the amount. <see cref="RemoveBonuses"/> then removes the same amount, even if the source of the bonus has changed since.
    /// </summary>
    /// <param name="applied">The bonuses that the actor currently has from this source, such as the hero's buildings.</param>
    public void AddBonus(Stat stat, float amount, IDictionary<Stat, float> applied)
    {
        applied.TryGetValue(stat, out float previous);
        SetBonus(stat, previous + amount, applied);
    }

    /// <summary>Replaces the recorded bonus to a stat, instead of adding to it like <see cref="AddBonus"/>. An amount of 0 ends it.</summary>
    public void SetBonus(Stat stat, float amount, IDictionary<Stat, float> applied)
    {
        applied.TryGetValue(stat, out float previous);
        // Round the recorded amount like the stat. Otherwise the stat would drift with each change.
        applied[stat] = FixFloatFormat(amount, Decimals, SmallestChange);
        AddStat(stat, applied[stat] - previous);
    }

    /// <summary>Removes all bonuses that <see cref="AddBonus"/> and <see cref="SetBonus"/> have recorded, and clears the record.</summary>
    public void RemoveBonuses(IDictionary<Stat, float> applied)
    {
        foreach (var (stat, amount) in applied)
            RemoveStat(stat, amount);
        applied.Clear();
    }

    /// <summary>Adds a bonus for a number of seconds. It ends on time, even if its source has disappeared by then.</summary>
    public void AddTemporaryBonus(Stat stat, float amount, float seconds, Action? atEnd = null)
    {
        AddStat(stat, amount);
        this.CallAfter(
            () =>
            {
                RemoveStat(stat, amount);
                atEnd?.Invoke();
            },
            seconds);
    }

    /// <param name="isDefaultSetting">Whether this is an initial value, for which no event is raised.</param>
    public void SetStat(Stat type, float newValue, bool isDefaultSetting = false, bool fireEvent = true)
    {
        float old = GetActualStatCapped(type);
        float value = FixFloatFormat(newValue, Decimals, SmallestChange);
        switch (type)
        {
            case Stat.CurrentHp:
                SetHealth(MathF.Min(value, HpLimit()));
                break;
            case Stat.MaxHp:
                SetMaxHp(value);
                break;
            case Stat.CurrentHpLimit:
                _stats[type].Value = value;
                if (value > 0 && HpLimit() is var limit && GetActualStatCapped(Stat.CurrentHp) > limit)
                    _stats[Stat.CurrentHp].Value = limit;
                break;
            default:
                _stats[type].Value = value;
                break;
        }

        if (!isPlayer || isDefaultSetting || !AreDifferent(newValue, old, SmallestChange))
            return;
        if (fireEvent)
            OnStatChange.Raise(type, old, GetActualStatCapped(type));
        if (type is Stat.MovementSpeed or Stat.MovementSpeedCapExceed)
            Object.Get<PlayerController>()!.UpdateAnimatorSpeed(GetActualStatCapped(Stat.MovementSpeed));
    }

    /// <summary>Runs an action that changes bonuses, and then restores the current health, as far as the new maximum allows.</summary>
    public void KeepHealthThrough(Action change)
    {
        float health = GetActualStatCapped(Stat.CurrentHp), owed = owedHealth;
        change();
        owedHealth = 0;
        SetStat(Stat.CurrentHp, health);
        if (health > 0 && health < HpLimit())
            owedHealth = owed;
    }

    /// <summary>Warns the player if a stat of the hero is close to its maximum. Calls in quick succession are combined.</summary>
    public void NotifyStatChange(Stat type)
    {
        if (!isPlayer || !SaveManager.options.showStatCapWarnings || !HasCapWarning(type))
            return;
        this.OnceSoon(() => WarnNearCap(type), WarningDelay, type.ToString());
    }

    /// <summary>Not used by the game.</summary>
    public static IReadOnlyList<Stat> GetUtilityStats() => StatCategories.UtilityStats;

    /// <summary>Not used by the game.</summary>
    public static IReadOnlyList<Stat> GetAttackStats() => StatCategories.AttackStats;

    /// <summary>Not used by the game.</summary>
    public static IReadOnlyList<Stat> GetDefensiveStats() => StatCategories.DefensiveStats;

    /// <summary>Returns whether the stat is shown as a percentage.</summary>
    public static bool IsStatPercent(Stat stat) => stat is not (
        Stat.CurrentHp or Stat.MaxHp or Stat.AttackRange or Stat.ExtraAttackTargets or Stat.RangedAttackRicochet or Stat.Knockback
        or Stat.LifeSteal or Stat.Armor or Stat.HpRegen or Stat.ArmorPenetration);

    /// <summary>Not used by the game: returns whether the stat is shown with decimals.</summary>
    public static bool IsStatDecimal(Stat stat) =>
        stat is not (Stat.CurrentHp or Stat.MaxHp or Stat.ExtraAttackTargets or Stat.RangedAttackRicochet);

    /// <summary>Rounds a value. If it is closer to 0 than the threshold, returns 0. Halves are rounded to the nearest even digit.</summary>
    public float FixFloatFormat(float value, int decimalPlaces, float threshold) =>
        MathF.Abs(value) < threshold ? 0 : (float)Math.Round((double)value, decimalPlaces);

    public static bool AreDifferent(float a, float b, float tolerance) => MathF.Abs(a - b) > tolerance;

    private static bool HasCapWarning(Stat stat) => stat is not (
        Stat.CurrentHp or Stat.Luck or Stat.Execute or Stat.IncreasedDamageTaken or Stat.GoldDropBoost or Stat.CurrentHpLimit
        or Stat.DamageReduction or Stat.MovementSpeedCapExceed);

    /// <summary>Returns the maximum health, reduced by <see cref="Stat.CurrentHpLimit"/> if that is set.</summary>
    private float HpLimit()
    {
        float max = GetActualStatCapped(Stat.MaxHp);
        float percent = GetActualStatCapped(Stat.CurrentHpLimit);
        return percent > 0 ? ST.Percent(max, percent) : max;
    }

    /// <summary>Sets the current health. Healing reduces <see cref="owedHealth"/> first. At full health and on death, that is reset to 0.</summary>
    private void SetHealth(float value)
    {
        var current = _stats[Stat.CurrentHp];
        if (value <= 0 || value >= HpLimit())
            owedHealth = 0;
        float paid = Math.Clamp(value - current.Value, 0, owedHealth);
        owedHealth -= paid;
        current.Value = value - paid;
    }

    /// <summary>Sets the maximum health, and changes the current health by the same amount, but never to less than 1. Dead actors stay dead.</summary>
    private void SetMaxHp(float value)
    {
        float old = GetActualStatCapped(Stat.MaxHp);
        _stats[Stat.MaxHp].Value = value;
        float rise = GetActualStatCapped(Stat.MaxHp) - old;
        var current = _stats[Stat.CurrentHp];
        if (!hasInitialHealth)
        {
            hasInitialHealth = true;
            current.Value = value;
        }
        else if (current.Value <= 0)
            return;
        else if (rise > 0)
        {
            float paid = MathF.Min(owedHealth, rise);
            owedHealth -= paid;
            current.Value += rise - paid;
        }
        else
        {
            float remaining = current.Value + rise;
            owedHealth += MathF.Max(0, 1 - remaining);
            current.Value = MathF.Max(1, remaining);
        }
    }

    private void WarnNearCap(Stat type)
    {
        float value = GetUnCappedStat(type), cap = GetStatCap(type);
        if (value < cap * WarnFromShareOfCap)
            return;
        var content = ST.ContentManager;
        string color = value >= cap ? "red" : "orange";
        ST.UIManager.AddNotification(
            $"{content.GetStatName(type)}\n<color={color}>{ContentDatabase.GetFormattedStatBonusText(type, value, includeIcon: false, justValue: true)}"
                + $" / {ContentDatabase.GetFormattedStatBonusText(type, cap, includeIcon: false, justValue: true)}</color>",
            NotificationType.General);
    }
}
