using Newtonsoft.Json;

namespace Game;

/// <summary>Data for a talent. Each actor who has learned it uses a copy.</summary>
[DataFolder("talents")]
public sealed class TalentData : DataAsset
{
    /// <summary>Identifies the talent in saves, texts, statistics and code.</summary>
    public int id;

    // Notes for developers. Players see the localized texts instead.
    public string talentName = "";
    public string talentDesc = "";

    public WeaponMasteryType masteryType;
    public Sprite? talentIcon;

    public List<StatBoostEffect> statEffects = [];
    public List<SpecificAttackEffect> attackEffects = [];
    public List<OnGetHitEffect> getHitEffects = [];
    public List<ConditionalEffect> conditionalEffects = [];
    public List<OnDamageDoneEffect> onDamageDoneEffects = [];

    /// <summary>All effects of a copy. Null in the original data.</summary>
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

/// <summary>All talents of the game.</summary>
public sealed class TalentDatabase
{
    public List<TalentData> talents = [.. Data.All<TalentData>()];

    public IReadOnlyList<TalentData> Talents => talents;
}
