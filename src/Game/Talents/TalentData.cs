using Newtonsoft.Json;

namespace Game;

/// <summary>A talent as content describes it. What an actor has learned is a copy.</summary>
[DataFolder("talents")]
public sealed class TalentData : DataAsset
{
    /// <summary>Saves, texts and statistics name the talent by it; some talents ask for others by theirs.</summary>
    public int id;

    // Notes of the authors; players read the localized texts.
    public string talentName = "";
    public string talentDesc = "";

    public WeaponMasteryType masteryType;
    public Sprite? talentIcon;

    public List<StatBoostEffect> statEffects = [];
    public List<SpecificAttackEffect> attackEffects = [];
    public List<OnGetHitEffect> getHitEffects = [];
    public List<ConditionalEffect> conditionalEffects = [];
    public List<OnDamageDoneEffect> onDamageDoneEffects = [];

    /// <summary>The live effects of a copy.</summary>
    [JsonIgnore] public List<TalentEffect>? combinedEffects;

    protected override int Rank => id;

    public TalentData DeepCopy() => new()
    {
        id = id,
        talentName = talentName,
        talentDesc = talentDesc,
        masteryType = masteryType,
        combinedEffects =
        [
            .. ((IEnumerable<TalentEffect>)[.. statEffects, .. attackEffects, .. getHitEffects, .. conditionalEffects, .. onDamageDoneEffects])
                .Select(effect => effect.DeepCopy()),
        ],
    };
}

/// <summary>Every talent of the game.</summary>
public sealed class TalentDatabase
{
    public List<TalentData> talents = [.. Data.All<TalentData>()];

    public IReadOnlyList<TalentData> Talents => talents;
}
