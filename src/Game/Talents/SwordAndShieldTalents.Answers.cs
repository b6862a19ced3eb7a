namespace Game;

// What follows from abilities of valor and of fury.
public partial class SwordAndShieldTalents
{
    // Raised by the abilities that are counted as such.
    public event Action? OnValorAbilityExecute;
    public event Action? OnFuryAbilityExecute;

    /// <summary>What sets fire to those whom <see cref="RadiantStrike"/> meets.</summary>
    [NotAuthored] public TalentEffectParams burningRadianceCache;

    /// <summary>The second blow of <see cref="ShieldSlam"/>.</summary>
    [NotAuthored] public TalentEffectParams radiantSlamCache;

    private readonly AnswerBuff valorStrength = new("ValorStrength"), furyMight = new("FuryMight");

    /// <summary>A stat that rises now and then when an ability of its kind is used.</summary>
    private sealed class AnswerBuff(string template)
    {
        public readonly string template = template;
        public Snapper? snapper;

        /// <summary>None while it rests.</summary>
        public float? provided;

        public Call ending;
    }

    public void BurningRadiance(TalentEffectParams parameters) => burningRadianceCache = parameters;

    public void RadiantSlam(TalentEffectParams parameters) => radiantSlamCache = parameters;

    /// <summary>Abilities of valor raise a stat now and then.</summary>
    public void ValorStrength(TalentEffectParams parameters) =>
        Answer(valorStrength, parameters, answer => OnValorAbilityExecute += answer, answer => OnValorAbilityExecute -= answer);

    /// <summary>Abilities of fury raise a stat now and then.</summary>
    public void FuryMight(TalentEffectParams parameters) =>
        Answer(furyMight, parameters, answer => OnFuryAbilityExecute += answer, answer => OnFuryAbilityExecute -= answer);

    private void Answer(AnswerBuff buff, TalentEffectParams parameters, Action<Action> listen, Action<Action> stopListening)
    {
        listen(Begin);
        HearOfResets(Reset, alsoOfRebuilds: true);

        void Begin()
        {
            if (buff.provided is not null || !Passes(parameters.chance))
                return;
            buff.snapper = ShowAround(buff.template, 0.2f);
            buff.provided = parameters.power;
            owner.stats.AddStat(parameters.stat, parameters.power);
            auraTracker.AddAuraTracker(AuraType.Buff, GetDamageSourceKey(parameters.talentId), duration: parameters.duration);
            buff.ending = Calls.After(this, parameters.duration, End);
        }

        void End()
        {
            buff.ending.Cancel();
            if (buff.provided is { } provided)
                owner.stats.RemoveStat(parameters.stat, provided);
            buff.provided = null;
            auraTracker.RemoveAuraTracker(GetDamageSourceKey(parameters.talentId));
            EndSnapper(buff.snapper);
            buff.snapper = null;
        }

        void Reset()
        {
            End();
            stopListening(Begin);
            StopHearingOfResets(Reset);
        }
    }
}
