namespace Game;

// Bonuses triggered by abilities of valor and fury, and talents that improve some of these abilities.
public partial class SwordAndShieldTalents
{
    // Raised when the hero uses an ability that benefits from valor, or one that benefits from fury.
    public Event OnValorAbilityExecute = new();
    public Event OnFuryAbilityExecute = new();

    /// <summary>Parameters of the talent that makes <see cref="RadiantStrike"/> burn enemies.</summary>
    [NotAuthored] public TalentEffectParams burningRadianceCache;

    /// <summary>Parameters of the talent that adds a second hit to <see cref="ShieldSlam"/>.</summary>
    [NotAuthored] public TalentEffectParams radiantSlamCache;

    private readonly TriggeredBonus valorStrength = new("ValorStrength"), furyMight = new("FuryMight");

    /// <summary>A temporary bonus to a stat that abilities of valor or fury can trigger.</summary>
    private sealed class TriggeredBonus(string template)
    {
        public readonly string template = template;
        public Snapper? snapper;

        /// <summary>Amount of the bonus while it is active, otherwise null.</summary>
        public float? amount;

        public Call ending;
    }

    public void BurningRadiance(TalentEffectParams parameters) => burningRadianceCache = parameters;

    public void RadiantSlam(TalentEffectParams parameters) => radiantSlamCache = parameters;

    /// <summary>Gives abilities of valor a chance to increase a stat for a while.</summary>
    public void ValorStrength(TalentEffectParams parameters) =>
        SubscribeBonus(valorStrength, parameters, handler => OnValorAbilityExecute += handler, handler => OnValorAbilityExecute -= handler);

    /// <summary>Gives abilities of fury a chance to increase a stat for a while.</summary>
    public void FuryMight(TalentEffectParams parameters) =>
        SubscribeBonus(furyMight, parameters, handler => OnFuryAbilityExecute += handler, handler => OnFuryAbilityExecute -= handler);

    private void SubscribeBonus(TriggeredBonus bonus, TalentEffectParams parameters, Action<Action> subscribe, Action<Action> unsubscribe)
    {
        subscribe(Activate);
        SubscribeToResets(Reset, includeRebuilds: true);

        void Activate()
        {
            if (bonus.amount is not null || !Rng.Percent(parameters.chance))
                return;
            bonus.snapper = ShowAround(bonus.template, 0.2f);
            bonus.amount = parameters.power;
            owner.stats.AddStat(parameters.stat, parameters.power);
            auraTracker.AddAuraTracker(AuraType.Buff, GetDamageSourceKey(parameters.talentId), duration: parameters.duration);
            bonus.ending = Calls.After(this, parameters.duration, End);
        }

        void End()
        {
            bonus.ending.Cancel();
            if (bonus.amount is { } amount)
                owner.stats.RemoveStat(parameters.stat, amount);
            bonus.amount = null;
            auraTracker.RemoveAuraTracker(GetDamageSourceKey(parameters.talentId));
            EndSnapper(bonus.snapper);
            bonus.snapper = null;
        }

        void Reset()
        {
            End();
            unsubscribe(Activate);
        }
    }
}
