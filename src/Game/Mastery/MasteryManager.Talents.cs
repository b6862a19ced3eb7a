namespace Game;

public partial class MasteryManager
{
    private const int MaxDescribedLevel = 10;

    /// <summary>Returns the talent, or null if it doesn't exist.</summary>
    public TalentData? GetTalent(int id)
    {
        foreach (var talent in talentDatabase.talents)
            if (talent.id == id)
                return talent;
        return null;
    }

    /// <summary>Returns whether a talent exists. Saves can contain talents that have been removed from the game.</summary>
    public bool IsTalentExists(int id) => GetTalent(id) is not null;

    public Sprite? GetTalentIcon(int id) => GetTalent(id)?.talentIcon;

    public static string GetTalentName(int id) => ST.GetLocalizedString(LocalizationTable.Talent, $"Talent_{id}_Name");

    /// <summary>Returns the description with its placeholders.</summary>
    public static string GetTalentDescriptionStatic(int id) => ST.GetLocalizedString(LocalizationTable.Talent, $"Talent_{id}_Desc");

    /// <summary>Returns the hero's instance of a talent, or null if the talent isn't active.</summary>
    public static Talent? GetPlayerTalent(int id) => ST.GameplayManager.player.talents.activeTalents.Find(talent => talent.data.id == id);

    /// <summary>Returns a talent's description with the values of its current level, or of level 1 if it hasn't been learned.</summary>
    /// <param name="withNextLevel">Whether to add the values of the next level.</param>
    /// <param name="owner">The actor whose damage and stats are used. Null: the hero.</param>
    public string GetTalentDescription(int id, WeaponMasteryType mastery, bool withNextLevel, QVActor? owner = null)
    {
        var talent = GetTalent(id)!;
        owner ??= ST.GameplayManager.player;
        string text = GetTalentDescriptionStatic(id);
        // The indices in placeholders refer to this order.
        foreach (var (index, authored) in ((IEnumerable<TalentEffect>)
            [.. talent.attackEffects, .. talent.conditionalEffects, .. talent.getHitEffects, .. talent.statEffects, .. talent.onDamageDoneEffects]).Index())
        {
            // Use a copy. The original is never unloaded, so it would keep its owner and the owner's scene in memory.
            var effect = authored.DeepCopy();
            effect.level = Math.Clamp(GetMasteryTalentPoint(mastery, id), 1, MaxDescribedLevel);
            effect.cachedOwner = owner;
            TalentEffect? next = null;
            if (withNextLevel)
            {
                next = effect.DeepCopy();
                next.level++;
            }
            text = new EffectPlaceholders(effect, next, owner).FillIn(text, index);
        }
        return text;
    }

    /// <summary>Fills in an effect's placeholders. Values are green. If the next level changes a value, an arrow and the new value follow.</summary>
    private readonly struct EffectPlaceholders(TalentEffect effect, TalentEffect? next, QVActor owner)
    {
        private const float MinDifference = 0.001f;

        public string FillIn(string text, int index)
        {
            float share = effect.EffectChance(), damage = effect.EffectActualDamage();
            text = text
                .Replace($"{{{{{{{{effectDamage{index}}}}}}}}} * MAX_HP}}}}", Green(Number(ST.Percent(Capped(Stat.MaxHp), share) * damage)))
                .Replace($"{{{{{{{{effectDamage{index}}}}}}}}} * ARMOR}}}}", Green(Number((ST.Percent(Capped(Stat.Armor), share) + 1) * damage)))
                .Replace($"{{{{effectDamage{index}}}}}", Value(damage, next?.EffectActualDamage()))
                .Replace($"{{{{effectPower{index}}}}}", Power())
                .Replace($"{{{{effectCount{index}}}}}%", Count("%"))
                .Replace($"{{{{effectCount{index}}}}}", Count(""))
                .Replace($"{{{{effectDuration{index}}}}}", Value(effect.EffectDuration(), next?.EffectDuration()))
                .Replace($"{{{{effectEveryX{index}}}}}", Value(effect.EffectEveryXSeconds(), next?.EffectEveryXSeconds()))
                .Replace($"{{{{effectCooldown{index}}}}}", Cooldown())
                .Replace($"{{{{effectChance{index}}}}}", Value(share, next?.EffectChance(), "%"));
            if (effect is SpecificAttackEffect attack)
                text = text.Replace($"{{{{attackCount{index}}}}}", Green(attack.targetAttackCount.ToString()));
            return text
                .Replace($"{{{{statName{index}}}}}", Green(ST.ContentManager.GetStatName(effect.EffectStat())))
                .Replace($"{{{{statPower{index}}}}}", Power());
        }

        private string Count(string unit) => Value(effect.EffectCount(), next?.EffectCount(), unit, static count => count.ToString("0"));

        private float Capped(Stat stat) => owner.stats.GetActualStatCapped(stat);

        private string Power()
        {
            // CurrentHp is the default of effects that don't change a stat. Their power is a percentage.
            string unit = effect.EffectStat() == Stat.CurrentHp || CharStats.IsStatPercent(effect.EffectStat()) ? "%" : "";
            return effect.EffectStat() is Stat.ExtraAttackTargets or Stat.RangedAttackRicochet
                ? Value(MathF.Round(effect.EffectPower()), next is null ? null : MathF.Round(next.EffectPower()), unit, static whole => whole.ToString("0"))
                : Value(effect.EffectPower(), next?.EffectPower(), unit);
        }

        /// <summary>Shows a decimal place only if the next level changes the cooldown. Otherwise a whole number such as 6 is easier to read.</summary>
        private string Cooldown()
        {
            float now = effect.EffectCooldown();
            return next?.EffectCooldown() is { } then && MathF.Abs(then - now) > MinDifference
                ? Value(now, then, format: static now => $"{now:N1}", nextFormat: Number)
                : Value(now, then: null);
        }

        private static string Value(float now, float? then, string unit = "", Func<float, string>? format = null, Func<float, string>? nextFormat = null)
        {
            format ??= Number;
            string text = Green(format(now) + unit);
            return then is { } later && MathF.Abs(later - now) > MinDifference ? $"{text} -> {(nextFormat ?? format)(later)}{unit}" : text;
        }

        private static string Number(float value) => ST.FormatNumber(value);

        private static string Green(string text) => $"<color=green>{text}</color>";
    }
}
