using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>A building site in the world, and the building on it, which grows with its level and collects income in a chest.</summary>
public class WorldBuilding : Component, IMapPoi
{
    private const float BurstSeconds = 2;

    /// <summary>Identifies this building in the save.</summary>
    public string uniqueID = "";

    /// <summary>Reminds level designers not to change <see cref="uniqueID"/>, because saves already refer to it. The game ignores this flag.</summary>
    public bool lockUniqueID;

    public WorldBuildingInteract interact = null!;

    /// <summary>Icon, models, income, costs and stat bonuses of this kind of building.</summary>
    public WorldBuildingPresentationData buildingPresentationData = null!;

    /// <summary>Distance between the hero and the building beyond which its prompt closes.</summary>
    public float interactCloseDistance = 10;

    [NotAuthored] public bool initialized;
    [NotAuthored] public BuildingData? buildingData;
    [NotAuthored] public SceneObject? currentBuildingPrefab;
    [NotAuthored] public BottomPopUpController? popUpController;

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    Transform IMapPoi.transform => Transform;

    private static bool IsInPlay => ST.GameplayManager.OrNull() is { gameState: GameState.InGame, gameMode: GameMode.OpenWorld };

    private string BuildingName => ST.ContentManager.GetBuildingName(buildingPresentationData.buildingType);

    protected override void FirstFrame() => Run(Bind());

    private IEnumerator Bind()
    {
        while (!ST.SaveManager.Alive())
            yield return null;
        RegisterPoi();
        var saved = ST.SaveManager.playerWorldData.Buildings;
        if (!saved.TryGetValue(uniqueID, out var building))
            saved[uniqueID] = building = new(buildingPresentationData.buildingType);
        buildingData = building;
        initialized = true;
        interact.OnInteract += OnPlayerInteract;
        building.OnConstructionStart += OnConstructionStart;
        building.OnConstructionComplete += OnConstructionComplete;
        building.OnAccumulation += OnAccumulation;
        building.OnAccumationConsumed += OnAccumulationConsumed;
        CheckState(completeVfx: false);
        OnAccumulation();
    }

    /// <summary>Updates the model, the labels and the construction effects to match the building's current state.</summary>
    public void CheckState(bool completeVfx)
    {
        if (buildingData is not { } building)
            return;
        bool isBuilt = building.level >= 1;
        interact.levelText.Object.Active = interact.obstacleCollider.Enabled = isBuilt;
        if (isBuilt)
            interact.levelText.Text = ST.Text("level_x", building.level);
        if (!building.isUnderConstruction)
            interact.ShowProgress(false);
        interact.icon.Object.Active = !isBuilt && !building.isUnderConstruction;
        interact.text.Object.Active = building.isUnderConstruction;
        if (building.isUnderConstruction)
        {
            interact.text.Text = ST.FormatSecondsNoZero(building.GetRemainingTime());
            if (!currentBuildingPrefab.Alive())
                PlaceModel(building.level);
            interact.EnableConstructionVfx(withMaterial: !isBuilt);
            return;
        }
        currentBuildingPrefab.OrNull()?.DestroyNow();
        currentBuildingPrefab = null;
        if (isBuilt)
            PlaceModel(building.level);
        if (!isBuilt || completeVfx)
            interact.RemoveEffects();
        if (isBuilt && completeVfx)
            interact.PlayConstructionCompleteVfx();
    }

    private void PlaceModel(int level)
    {
        var place = interact.buildingModelParent;
        currentBuildingPrefab = BuildingFeatureSettings.GetBuildingPrefab(buildingPresentationData, level).Instantiate(place.Position, place.Rotation, place);
    }

    protected override void Frame()
    {
        if (!initialized || !IsInPlay)
            return;
        if (popUpController.Alive() && Vector3.Distance(ST.GameplayManager.player.Transform.Position, interact.Transform.Position) > interactCloseDistance)
        {
            ST.UIManager.TriggerCloseBottomPopUps();
            popUpController = null;
        }
        if (buildingData is not { isUnderConstruction: true } building)
            return;
        interact.text.Text =
            $"{ST.GetLocalizedString(LocalizationTable.Buildings, "construction_in_progress_short")}  {ST.FormatSecondsNoZero(building.GetRemainingTime())}";
        interact.ShowProgress(true);
        interact.SetProgress(1 - building.GetRemainingTimeNormalized());
    }

    public void OnPlayerInteract()
    {
        if (!initialized || !IsInPlay || popUpController.Alive())
            return;
        popUpController = ST.UIManager.ShowBottomPopUp(
            ST.GetLocalizedString(LocalizationTable.Buildings, "title_construction_site"),
            ST.GetLocalizedString(LocalizationTable.Buildings, "title_construction_site_message", BuildingName),
            ST.Text("inspect"), () => ST.UIManager.OpenBuildingsPanel(uniqueID, buildingPresentationData.buildingType, openAllBuildingsOnClose: false),
            "Construction");
    }

    /// <summary>Opens the income chest and drops its contents on the ground.</summary>
    public void IncomePickedUp()
    {
        if (buildingData is not { accumulatedIncome.Count: > 0 } building)
            return;
        var chest = interact.incomeCollectController.Transform.Position;
        foreach (var (currency, amount) in building.GetAndConsumeAccumulatedIncome())
            ST.GameplayManager.SpawnCurrency(currency, (int)Math.Min(amount, int.MaxValue), chest);
        if (Templates.Get("IncomeBurst") is { } burst)
            ST.GameplayManager.ShowVfx(burst, chest, Quaternion.Identity, BurstSeconds);
        ST.AudioManager.PlaySound("GenericClaimSuccess");
        interact.EnableChest(false);
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    public void OnConstructionStart() => CheckState(completeVfx: false);

    public void OnConstructionComplete() => CheckState(completeVfx: true);

    public void OnAccumulation()
    {
        if (buildingData is { accumulatedIncome.Count: > 0 })
            interact.EnableChest(true);
    }

    public void OnAccumulationConsumed() => interact.EnableChest(false);

    public string GetPoiUid() => uniqueID;

    public void RegisterPoi() => ST.MapManager.OrNull()?.RegisterPoi(this, MapPoiType.Building);

    public PoiStatus? GetPoiStatus()
    {
        if (buildingData is not { } building)
            return new(isDepleted: false, 0, "");
        bool isBuilt = building.level >= 1;
        if (building.isUnderConstruction)
            return new(
                isDepleted: false, building.GetRemainingTime(),
                $"{BuildingName}{(isBuilt ? $"\n{ST.Text("level")} {building.level}" : "")} -> {building.level + 1}");
        string text = SaveManager.options.mapPreferences.showTimersOnly ? "" : BuildingName + (isBuilt ? "\n" + ST.Text("level_x", building.level) : "");
        return new(!isBuilt, 0, text);
    }
}

public sealed class WoodcutterBuilding : WorldBuilding;

public sealed class MineBuilding : WorldBuilding;

public sealed class TowerBuilding : WorldBuilding;

public sealed class JewelcrafterBuilding : WorldBuilding;
