using System.Collections;

namespace Game;

/// <summary>
/// Manages the gathering professions: the player's progress, and the bonuses for the hero. Other files of this class handle gathering, labor points and
/// resource nodes.
/// </summary>
public partial class ProfessionController : Component
{
    private readonly OrderedDictionary<Stat, float> appliedProfessionStatBonuses = [];

    private bool initialized;

    /// <summary>Raised when the hero has gained experience in a profession.</summary>
    public Event<ProfessionType> OnProfessionSkillGain = new();

    /// <summary>Raised each time the hero has reached a new rank in a profession.</summary>
    public Event<ProfessionType> OnProfessionRankUp = new();

    /// <summary>Raised each time the hero has finished gathering from a node.</summary>
    public Event<ProfessionType> OnProfessionSkillComplete = new();

    /// <summary>Raised when the hero has used up a node.</summary>
    public Event<ProfessionInteractSpawnPoint> OnResourceNodeCollected = new();

    public static ProfessionPrefabData professionDefinitionData => Data.Single<ProfessionPrefabData>();

    public static PlayerProfessionData ProfessionData => ST.SaveManager.playerProgressData.professionData;

    public static OrderedDictionary<ProfessionType, PlayerProfessionTypeData> ProfessionTypeData => ProfessionData.professionTypeData;

    private static PlayerController Hero => ST.GameplayManager.player;

    private static DateTime Now => ZavikTimeManager.ServerTime;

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

    /// <summary>Returns the player's progress in a profession. If the save has none yet, adds it.</summary>
    public static PlayerProfessionTypeData GetProfessionSaveData(ProfessionType profession)
    {
        if (!ProfessionTypeData.TryGetValue(profession, out var data))
            ProfessionTypeData[profession] = data = new();
        return data;
    }

    /// <summary>Returns how long the hero takes to gather from a node, in seconds.</summary>
    public static float GetSkillDuration(ProfessionType profession)
    {
        float duration = GetProfessionDefinition(profession).skillDuration;
        return duration - ST.Percent(
            duration, professionDefinitionData.ProfessionRankDefinitions[GetProfessionRankFor(profession)].skillDurationReductionPercentage);
    }

    /// <summary>Returns whether the hero has at least started the quest that teaches a profession.</summary>
    public static bool PlayerKnowHowTo(ProfessionType profession) => ST.QuestManager.IsQuestActiveOrCompleted(GetTeachQuestIdFor(profession));

    public static bool AnySkillLearnt() => ProfessionData.anySkillLearnt;

    public static void EnableProfession(ProfessionType profession, bool enable)
    {
        GetProfessionSaveData(profession).IsEnabled = enable;
        ST.SaveManager.SaveAll_Local(isForced: true);
    }

    public static string GetProfessionName(ProfessionType profession) => ST.Text($"profession_name_{profession.ToString().ToLowerInvariant()}");

    public static string GetProfessionRankName(ProfessionRank rank) => ST.Text($"profession_rank_name_{rank.ToString().ToLowerInvariant()}");

    public static string GetNotEnoughSkillMessageFor(ProfessionType profession, ProfessionRank required) =>
        ST.Text(GetProfessionDefinition(profession).notEnoughSkillTextKey, GetProfessionRankName(required));

    public static string GetProfessionMissionMessage(ProfessionType profession, int targetAmount) =>
        ST.Text(GetProfessionDefinition(profession).missionMessageKey, targetAmount);

    protected override void FirstFrame() => Run(WaitForHero());

    private IEnumerator WaitForHero()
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
            ST.QuestManager.OnQuestComplete += OnQuestCompleted;
        initialized = true;
        ResetProfessionStatBonuses();
    }

    private void OnQuestCompleted(Quest quest)
    {
        CheckAnySkillLearnt();
        if (AnySkillLearnt())
            ST.QuestManager.OnQuestComplete -= OnQuestCompleted;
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

    /// <summary>Returns the bonus that a profession gives the hero. The amount is 0 for a novice.</summary>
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

    /// <summary>Recalculates the hero's bonuses from professions. Calls within the same frame are combined.</summary>
    public void ResetProfessionStatBonuses() => this.OnceSoon(ApplyProfessionStatBonuses);

    public void ApplyProfessionStatBonuses()
    {
        RemoveProfessionStatBonuses();
        foreach (var profession in GetProfessions())
        {
            var (stat, amount) = GetProfessionStatBuff(profession);
            Hero.stats.AddBonus(stat, amount, appliedProfessionStatBonuses);
        }
    }

    public void RemoveProfessionStatBonuses() => Hero.stats.RemoveBonuses(appliedProfessionStatBonuses);

    public static int GetProfessionHeroPowerContribution(ProfessionType profession) => (int)MathF.Round(
        GetProfessionDefinition(profession).heroPowerMultiplier
            * professionDefinitionData.ProfessionRankDefinitions[GetProfessionRankFor(profession)].heroPowerContribution);

    /// <summary>Returns the hero power from all professions together.</summary>
    public int GetTotalProfessionHeroPowerContribution() => GetProfessions().Sum(GetProfessionHeroPowerContribution);
}
