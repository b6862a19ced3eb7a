using System.Collections;

namespace Game;

/// <summary>
/// The gathering professions: what the hero knows of them and what they give him. Their parts: labor, the gathering itself, and the nodes of the world.
/// </summary>
public partial class ProfessionController : Component
{
    private const string BonusTag = "ProfessionStatBonuses";

    /// <summary>What the professions have added to the hero.</summary>
    private readonly OrderedDictionary<Stat, float> appliedProfessionStatBonuses = [];

    private bool initialized;
    private bool ProfessionStatBonusesApplied;

    /// <summary>After skill was gained.</summary>
    [NotAuthored] public Action<ProfessionType>? OnProfessionSkillGain;

    /// <summary>Once for each new rank.</summary>
    [NotAuthored] public Action<ProfessionType>? OnProfessionRankUp;

    /// <summary>Raised after every gathering.</summary>
    [NotAuthored] public Action<ProfessionType>? OnProfessionSkillComplete;

    /// <summary>A node is used up.</summary>
    [NotAuthored] public Action<ProfessionInteractSpawnPoint>? OnResourceNodeCollected;

    public static ProfessionPrefabData professionDefinitionData => Data.Single<ProfessionPrefabData>();

    public static PlayerProfessionData ProfessionData => ST.SaveManager.playerProgressData.professionData;

    public static OrderedDictionary<ProfessionType, PlayerProfessionTypeData> ProfessionTypeData => ProfessionData.professionTypeData;

    private static PlayerController Hero => ST.GameplayManager.player;

    private static DateTime Now => ZavikTimeManager.ServerTime;

    // Definitions.

    public static ProfessionPrefabData.ProfessionDefinition GetProfessionDefinition(ProfessionType profession) =>
        professionDefinitionData.ProfessionDefinitions[profession];

    public static List<ProfessionType> GetProfessions() => [.. professionDefinitionData.ProfessionDefinitions.Keys];

    public static ProfessionType GetRandomProfessionType() => Rng.Pick(GetProfessions());

    public static ProfessionType GetProfessionTypeFor(ResourceNodeType node) => Node(node).forProfession;

    public static ItemRank GetNodeRankFor(ResourceNodeType node) => Node(node).nodeRank;

    public static ProfessionRank GetRequiredRankFor(ResourceNodeType node) => Node(node).requiredRank;

    public static int GetExperienceForNodeRank(ItemRank rank) =>
        professionDefinitionData.ResourceNodeRankDefinitions.GetValueOrDefault(rank)?.xpReward
        ?? throw new KeyNotFoundException($"Resource node rank definition not found for {rank}");

    public static int GetExperienceRequiredForRank(ProfessionRank rank) =>
        professionDefinitionData.ProfessionRankDefinitions.GetValueOrDefault(rank)?.requiredExperience
        ?? throw new KeyNotFoundException($"Rank definition not found for {rank}");

    public static int GetTeachQuestIdFor(ProfessionType profession) => GetProfessionDefinition(profession).teachQuestId;

    public static List<CurrencyType> GetProfessionRelatedCurrencies(ProfessionType profession) => GetProfessionDefinition(profession).relatedCurrencies;

    public static float GetDistanceForProfession(ProfessionType profession) => GetProfessionDefinition(profession).distanceToInteract;

    public static string GetIconKeyForProfession(ProfessionType profession) => GetProfessionDefinition(profession).iconKey;

    private static ProfessionPrefabData.ResourceNodeDefinition Node(ResourceNodeType node) =>
        professionDefinitionData.ResourceNodeDefinitions.GetValueOrDefault(node)
            ?? throw new KeyNotFoundException($"Resource node definition not found for {node}");

    // What the player knows.

    /// <summary>How far a profession is; it begins when somebody asks.</summary>
    public static PlayerProfessionTypeData GetProfessionSaveData(ProfessionType profession)
    {
        if (!ProfessionTypeData.TryGetValue(profession, out var saved))
            ProfessionTypeData[profession] = saved = new();
        return saved;
    }

    /// <summary>Seconds for one gathering.</summary>
    public static float GetSkillDuration(ProfessionType profession)
    {
        float duration = GetProfessionDefinition(profession).skillDuration;
        return duration - ST.Percent(
            duration, professionDefinitionData.ProfessionRankDefinitions[GetProfessionRankFor(profession)].skillDurationReductionPercentage);
    }

    /// <summary>His teacher has at least begun.</summary>
    public static bool PlayerKnowHowTo(ProfessionType profession) => ST.QuestManager.IsQuestActiveOrCompleted(GetTeachQuestIdFor(profession));

    public static bool AnySkillLearnt() => ProfessionData.anySkillLearnt;

    public static void EnableProfession(ProfessionType profession, bool enable)
    {
        GetProfessionSaveData(profession).IsEnabled = enable;
        ST.SaveManager.SaveAll_Local(true);
    }

    // Texts.

    public static string GetProfessionName(ProfessionType profession) => ST.Text($"profession_name_{profession.ToString().ToLowerInvariant()}");

    public static string GetProfessionRankName(ProfessionRank rank) => ST.Text($"profession_rank_name_{rank.ToString().ToLowerInvariant()}");

    public static string GetNotEnoughSkillMessageFor(ProfessionType profession, ProfessionRank required) =>
        ST.Text(GetProfessionDefinition(profession).notEnoughSkillTextKey, GetProfessionRankName(required));

    public static string GetProfessionMissionMessage(ProfessionType profession, int targetAmount) =>
        ST.Text(GetProfessionDefinition(profession).missionMessageKey, targetAmount);

    // Life.

    protected override void Started() => Run(JoinHero());

    private IEnumerator JoinHero()
    {
        while (!ST.GameplayManager.Alive() || !Hero.Alive() || !ST.GameplayManager.IsInGame())
            yield return null;
        Hero.OnTriggerStayEvent += OnPlayerTriggerStay;
        Hero.OnDeath += SkillInterrupted;
        Hero.OnClimb += SkillInterrupted;
        Hero.OnZipline += SkillInterrupted;
        Hero.OnRail += SkillInterrupted;
        Hero.OnTeleport += _ => SkillInterrupted();
        Hero.OnGetHit += _ => SkillInterrupted();
        Scene.Unloaded += OnSceneUnloaded;
        OnResourceNodeCollected += OnAnyResourceNodeCollected;
        OnProfessionRankUp += OnProfessionRankUpHandler;
        CheckAnySkillLearnt();
        if (!AnySkillLearnt())
            ST.QuestManager.OnQuestComplete += LookWhatWasLearnt;
        initialized = true;
        ResetProfessionStatBonuses();
    }

    protected override void Destroyed() => Scene.Unloaded -= OnSceneUnloaded;

    private void LookWhatWasLearnt(Quest quest)
    {
        CheckAnySkillLearnt();
        if (AnySkillLearnt())
            ST.QuestManager.OnQuestComplete -= LookWhatWasLearnt;
    }

    private static void CheckAnySkillLearnt() =>
        ProfessionData.anySkillLearnt = AnySkillLearnt()
            || GetProfessions().Exists(static profession => ST.QuestManager.IsQuestCompleted(GetTeachQuestIdFor(profession)));

    protected override void Frame()
    {
        if (!initialized)
            return;
        HandleFishingLineRenderer();
        HandlePlayerRotationOverride();
        if (AnySkillLearnt())
            HandleRegenLaborPoints();
        else
            (ProfessionData.laborPoints, ProfessionData.lastLaborRegenerationTime) = (ProfessionSettings.DefaultLaborPoints, Now);
    }

    // What they give the hero.

    /// <summary>Nothing for a novice.</summary>
    public static (Stat Stat, float Amount) GetProfessionStatBuff(ProfessionType profession)
    {
        var definition = GetProfessionDefinition(profession);
        var rank = GetProfessionRankFor(profession);
        float sum = rank == ProfessionRank.Novice
            ? 0
            : professionDefinitionData.ProfessionRankDefinitions.Where(entry => entry.Key <= rank).Sum(static entry => entry.Value.statBonusAdditiveMultiplier);
        return (definition.statBonus, definition.baseStatBonus * sum);
    }

    private void OnProfessionRankUpHandler(ProfessionType profession) => ResetProfessionStatBonuses();

    /// <summary>Several changes of a frame count once.</summary>
    public void ResetProfessionStatBonuses()
    {
        this.OnceSoon(BonusTag, () =>
        {
            RemoveProfessionStatBonuses();
            ApplyProfessionStatBonuses();
        });
    }

    public void ApplyProfessionStatBonuses()
    {
        if (ProfessionStatBonusesApplied)
            return;
        foreach (var profession in GetProfessions())
        {
            var (stat, amount) = GetProfessionStatBuff(profession);
            Hero.stats.AddStat(stat, amount);
            appliedProfessionStatBonuses[stat] = appliedProfessionStatBonuses.GetValueOrDefault(stat) + amount;
        }
        ProfessionStatBonusesApplied = true;
    }

    public void RemoveProfessionStatBonuses()
    {
        if (!ProfessionStatBonusesApplied)
            return;
        foreach (var (stat, amount) in appliedProfessionStatBonuses)
            if (amount > 0)
                Hero.stats.RemoveStat(stat, amount);
        appliedProfessionStatBonuses.Clear();
        ProfessionStatBonusesApplied = false;
    }

    public static int GetProfessionHeroPowerContribution(ProfessionType profession) => (int)MathF.Round(
        GetProfessionDefinition(profession).heroPowerMultiplier
            * professionDefinitionData.ProfessionRankDefinitions[GetProfessionRankFor(profession)].heroPowerContribution);

    /// <summary>Their part of the hero's power.</summary>
    public int GetTotalProfessionHeroPowerContribution() => GetProfessions().Sum(GetProfessionHeroPowerContribution);
}
