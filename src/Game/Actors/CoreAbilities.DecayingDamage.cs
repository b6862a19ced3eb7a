namespace Game;

public partial class CoreAbilities
{
    /// <summary>Fraction (0 to 1) of the slayer and critical damage bonuses that applies to damage over time.</summary>
    private const float TickAmplification = 0.5f;

    /// <summary>Tolerance in seconds, because the sum of frame times is never exact.</summary>
    private const float Tolerance = 0.001f;

    private static readonly DamageInfo bleeding = TickInfo(FloatingTextType.Bleed), poison = TickInfo(FloatingTextType.Poison),
        fire = TickInfo(FloatingTextType.Fire);

    private List<DecayingDamageEffect>? decayingDamageEffects;

    /// <summary>
    /// Deals damage at regular intervals. Damage of the same type from the same source doesn't stack: a stronger effect replaces the old one, and any other
    /// only resets the old one's duration.
    /// </summary>
    /// <param name="damageSource">Identifies the source. If it is null or empty, the name of the source's object is used.</param>
    public void DecayingDamage(float amount, float duration, float everyXSeconds, DecayingDamageType type, QVActor source, string? damageSource = null)
    {
        string key = string.IsNullOrEmpty(damageSource) ? source.Name : damageSource;
        decayingDamageEffects ??= [];
        foreach (var effect in decayingDamageEffects)
        {
            if (effect.type != type || effect.damageSource != key)
                continue;
            if (amount > effect.amount)
                effect.UpdateDecayEffect(amount, duration, everyXSeconds);
            else
                effect.RefreshDuration(duration);
            return;
        }
        decayingDamageEffects.Add(new(amount, duration, everyXSeconds, owner!, source, type, key));
    }

    private static DamageInfo TickInfo(FloatingTextType text) =>
        new(canCrit: true, canTriggerBloodVfx: false, canLifeSteal: true, canKnockback: false, text);

    public void RemoveAllDecayingDamages() => decayingDamageEffects = null;

    private void RunDecayingDamages()
    {
        // Iterate backward and check the list itself, because a tick can add effects or remove all of them.
        var effects = decayingDamageEffects;
        for (int i = (effects?.Count ?? 0) - 1; i >= 0 && ReferenceEquals(effects, decayingDamageEffects); i--)
            if (effects![i].Advance(Time.Step))
                effects.RemoveAt(i);
    }

    /// <summary>An active damage-over-time effect.</summary>
    public sealed class DecayingDamageEffect(
        float amount, float duration, float frequency, QVActor target, QVActor source, DecayingDamageType type, string damageSource)
    {
        public readonly string damageSource = damageSource;

        /// <summary>Damage per tick, before the source's bonus for this type of damage.</summary>
        public float amount = amount;

        /// <summary>Remaining seconds.</summary>
        public float duration = duration;

        /// <summary>Seconds between two ticks.</summary>
        public float frequency = frequency;

        /// <summary>Seconds until the next tick.</summary>
        public float nextTickTime = frequency;
        public readonly DecayingDamageType type = type;
        public readonly QVActor target = target;
        public readonly QVActor source = source;

        public void UpdateDecayEffect(float newAmount, float newDuration, float newFrequency)
        {
            amount = newAmount;
            duration = newDuration;
            frequency = newFrequency;
            nextTickTime = newFrequency;
        }

        public void RefreshDuration(float newDuration) => duration = newDuration;

        /// <returns>Whether the effect has ended.</returns>
        internal bool Advance(float step)
        {
            if (!source.Alive() || !target.Alive() || target.stats.GetActualStatCapped(Stat.CurrentHp) <= 0)
                return true;
            duration -= step;
            nextTickTime -= step;
            // A tick that is due at the very end doesn't happen.
            if (nextTickTime > Tolerance || nextTickTime >= duration - Tolerance)
                return duration <= Tolerance;
            // Count from the time the tick was due, not from this frame. Otherwise the number of ticks would depend on the frame rate.
            nextTickTime += frequency;
            var (bonus, info) = type switch
            {
                DecayingDamageType.Bleed => (Stat.BleedDamage, bleeding),
                DecayingDamageType.Poison => (Stat.PoisonDamage, poison),
                _ => (Stat.FireDotDamage, fire),
            };
            float increasedAmount = amount + ST.Percent(amount, MathF.Max(0, source.stats.GetActualStatCapped(bonus)));
            source.DealDamage(
                target, increasedAmount, info, triggerEvent: false, damageSource: damageSource, amplificationEffectiveness: TickAmplification,
                decayingDamageType: type);
            return duration <= Tolerance;
        }
    }
}
