namespace Game;

/// <summary>Updates all buildings once per second, and adds their stat bonuses to the hero.</summary>
public class BuildingsController : Component
{
    private readonly OrderedDictionary<Stat, float> appliedBuildingStatBonuses = [];

    private double lastUpdateTime;
    private bool initialized;

    public static BuildingPresentationsConfig buildingPresentationsConfig => Data.Single<BuildingPresentationsConfig>();

    private static OrderedDictionary<string, BuildingData> playerBuildingData => ST.SaveManager.playerWorldData.Buildings;

    public WorldBuildingPresentationData GetBuildingPresentation(WorldBuildingType building) => buildingPresentationsConfig.GetBuildingPresentation(building);

    public Material? GetDefaultMaterial() => buildingPresentationsConfig.defaultMaterial;

    public Material? GetConstructionMaterial() => buildingPresentationsConfig.constructionMaterial;

    protected override void Activated() => this.WhenHeroIsHere(HeroSpawnOrder.Strength, OnHeroSpawned);

    private void OnHeroSpawned()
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

    /// <summary>Recalculates the hero's bonuses from buildings. Calls within the same frame are combined.</summary>
    public void ResetBuildingsStatBonuses()
    {
        if (initialized)
            this.OnceSoon(ApplyBuildingStatBonuses);
    }

    public void RemoveBuildingStatBonuses() => ST.GameplayManager.player.stats.RemoveBonuses(appliedBuildingStatBonuses);

    public void ApplyBuildingStatBonuses()
    {
        RemoveBuildingStatBonuses();
        foreach (var building in playerBuildingData.Values)
            foreach (var (stat, amount) in BuildingFeatureSettings.GetTotalStatBuffs(building.presentationData, building.level))
                ST.GameplayManager.player.stats.AddBonus(stat, amount, appliedBuildingStatBonuses);
    }

    /// <summary>Returns the hero power from all buildings together.</summary>
    public int GetTotalBuildingHeroPowerContribution() => playerBuildingData.Values.Sum(GetBuildingPower);

    public int GetBuildingPower(BuildingData? building) => building is null ? 0 : GameProgressConfig.CalculateBuildingPower(building);

    public int GetHighestBuildingLevel() => playerBuildingData.Values.Select(static building => building.level).DefaultIfEmpty().Max();
}
