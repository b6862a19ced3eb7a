namespace Game;

/// <summary>Lets all buildings go on, once a second, and gives the hero what they add.</summary>
public partial class BuildingsController : Component
{
    private const string BonusTag = "BuildingStatBonuses";

    /// <summary>What the buildings have added to the hero.</summary>
    private readonly OrderedDictionary<Stat, float> appliedBuildingStatBonuses = [];

    private double lastUpdateTime;
    private bool initialized;
    private bool BuildingStatBonusesApplied;

    public static BuildingPresentationsConfig buildingPresentationsConfig => Data.Single<BuildingPresentationsConfig>();

    private static OrderedDictionary<string, BuildingData> playerBuildingData => ST.SaveManager.playerWorldData.Buildings;

    public WorldBuildingPresentationData GetBuildingPresentation(WorldBuildingType building) => buildingPresentationsConfig.GetBuildingPresentation(building);

    public Material? GetDefaultMaterial() => buildingPresentationsConfig.defaultMaterial;

    public Material? GetConstructionMaterial() => buildingPresentationsConfig.constructionMaterial;

    protected override void Activated() => this.WhenHeroIsHere(HeroStep.Strength, JoinHero);

    private void JoinHero()
    {
        initialized = true;
        ResetBuildingsStatBonuses();
    }

    protected override void Frame()
    {
        if (!initialized || playerBuildingData.Count == 0 || Time.Now - lastUpdateTime < 1)
            return;
        lastUpdateTime = Time.Now;
        foreach (var building in playerBuildingData.Values)
            building.CheckConstructionState();
    }

    // What they give the hero.

    /// <summary>Several changes of a frame count once.</summary>
    public void ResetBuildingsStatBonuses()
    {
        if (!initialized)
            return;
        this.OnceSoon(BonusTag, () =>
        {
            RemoveBuildingStatBonuses();
            ApplyBuildingStatBonuses();
        });
    }

    public void RemoveBuildingStatBonuses()
    {
        if (!initialized || !BuildingStatBonusesApplied)
            return;
        foreach (var (stat, amount) in appliedBuildingStatBonuses)
            if (amount > 0)
                ST.GameplayManager.player.stats.RemoveStat(stat, amount);
        appliedBuildingStatBonuses.Clear();
        BuildingStatBonusesApplied = false;
    }

    public void ApplyBuildingStatBonuses()
    {
        if (!initialized || BuildingStatBonusesApplied)
            return;
        foreach (var building in playerBuildingData.Values)
            foreach (var (stat, total) in BuildingFeatureSettings.GetTotalStatBuffs(building.presentationData, building.level))
            {
                if (total <= 0)
                    continue;
                ST.GameplayManager.player.stats.AddStat(stat, total);
                appliedBuildingStatBonuses[stat] = appliedBuildingStatBonuses.GetValueOrDefault(stat) + total;
            }
        BuildingStatBonusesApplied = true;
    }

    /// <summary>Their part of the hero's power.</summary>
    public int GetTotalBuildingHeroPowerContribution() => playerBuildingData.Values.Sum(GetBuildingPower);

    public int GetBuildingPower(BuildingData? building) => building is null ? 0 : GameProgressConfig.CalculateBuildingPower(building);

    public int GetHighestBuildingLevel() => playerBuildingData.Values.Select(static building => building.level).DefaultIfEmpty().Max();
}
