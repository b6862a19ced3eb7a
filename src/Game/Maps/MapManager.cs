using System.Collections;

namespace Game;

/// <summary>
/// Manages the objects that have icons on the maps. New objects are published together, one second after the last registration, so that the maps update only
/// once.
/// </summary>
public class MapManager : Component
{
    private const float BatchDelay = 1;

    /// <summary>Kinds of objects whose captions stay visible if the player has chosen to see only times.</summary>
    public static readonly HashSet<MapPoiType> timerBasedPoiTypes =
    [
        MapPoiType.TreasureBasic, MapPoiType.TreasureEpic, MapPoiType.TreasureLegendary, MapPoiType.TreasureMythic,
        MapPoiType.Boss, MapPoiType.Building, MapPoiType.LootGoblinSpawnPoint,
    ];

    [NotAuthored] public SceneObject? minimapParent;
    [NotAuthored] public SceneObject? worldmapParent;
    public FogOfWarSystem? fogOfWarSystem;

    /// <summary>The map of the current world.</summary>
    [NotAuthored] public MapBaker? activeMapBaker;

    [NotAuthored] public OrderedDictionary<IMapPoi, MapPoiType> allPois = new(ReferenceEqualityComparer.Instance);

    /// <summary>Objects that are registered but not published yet.</summary>
    [NotAuthored] public OrderedDictionary<IMapPoi, MapPoiType> poiThrottle = new(ReferenceEqualityComparer.Instance);

    private Call publishing;

    public Event OnMapChanged = new();
    public Event OnMapIsChanging = new();
    public Event<IMapPoi, MapPoiType> OnPoiRegistered = new();
    public Event<IMapPoi> OnPoiUnregistered = new();

    /// <summary>Raised when the maps must remove all icons.</summary>
    public Event OnClearMapPinged = new();

    public Event OnMapSettingsChanged = new();

    public MapsConfigData mapsConfigData => Data.Single<MapsConfigData>();

    public bool miniMapOn => SaveManager.options.mapPreferences.showMinimap;

    private static bool AcceptsPois => ST.GameplayManager.OrNull()?.gameMode == GameMode.OpenWorld || ST.IsSceneTransitioning;

    protected override void Created() => RootManager.mapManager = this;

    protected override void FirstFrame() => Run(Begin());

    private IEnumerator Begin()
    {
        ST.OnSceneTransition += OnSceneTransition;
        while (!ST.UIManager.Alive())
            yield return null;
        minimapParent = MakeMap("Minimap", ST.UIManager.MainCanvasRect);
        worldmapParent = MakeMap("WorldMap", ST.UIManager.OverlayCanvasRect);
        ST.UIManager.OnPlayUiStateChange += HideForMenu;
        HideForMenu(ST.UIManager.currentUiMode);
        while (ST.GameplayManager.OrNull() is not { gameInitialized: true, gameState: GameState.InGame })
            yield return null;
        yield return Wait.Seconds(BatchDelay);
        ApplyMinimapRule();
        ST.GameplayManager.OnGameModeChange += _ => UpdateMapState();
        ST.GameplayManager.OnWorldLevelChange += UpdateMapState;
    }

    public void RegisterPoi(IMapPoi registeredPoi, MapPoiType registeredType)
    {
        if (!AcceptsPois || !IsAlive(registeredPoi))
            return;
        poiThrottle[registeredPoi] = registeredType;
        publishing = this.OnceSoon(Publish, BatchDelay);
    }

    public void UnregisterPoi(IMapPoi poi)
    {
        if (poi is null)
            return;
        poiThrottle.Remove(poi);
        if (allPois.Remove(poi))
            OnPoiUnregistered.Raise(poi);
    }

    public OrderedDictionary<IMapPoi, MapPoiType> GetPois() => allPois;

    /// <summary>Sets the map of a world that has just been loaded.</summary>
    public void UpdateMapBaker(MapBaker mapBaker)
    {
        activeMapBaker = mapBaker;
        OnMapChanged.Raise();
    }

    public MapBaker? GetActiveMapData() => activeMapBaker;

    /// <summary>Returns a texture of the explored areas of the current world, or null if they aren't tracked.</summary>
    public Texture? GetExploredRT() => fogOfWarSystem.OrNull()?.GetExploredRT();

    public MapPoiPresentation? GetMapPoiPresentation(MapPoiType type) => mapsConfigData.GetPoiPresentation(type);

    public void ShowWorldMap(bool show)
    {
        if (worldmapParent.Alive())
            worldmapParent.Active = show;
    }

    public void MapSettingsChanged()
    {
        ApplyMinimapRule();
        OnMapSettingsChanged.Raise();
    }

    /// <summary>Creates a map, which stays hidden until it is needed. Returns null if the canvas or the template is missing.</summary>
    private static SceneObject? MakeMap(string key, RectTransform canvas) => canvas.Alive() ? Templates.Get(key)?.Instantiate(canvas) : null;

    private void Publish()
    {
        if (!AcceptsPois)
            return;
        KeyValuePair<IMapPoi, MapPoiType>[] batch = [.. poiThrottle];
        poiThrottle.Clear();
        foreach (var (poi, type) in batch)
        {
            if (!IsAlive(poi))
                continue;
            allPois[poi] = type;
            OnPoiRegistered.Raise(poi, type);
        }
    }

    private void OnSceneTransition()
    {
        publishing.Cancel();
        ClearPois();
        OnMapIsChanging.Raise();
    }

    private void UpdateMapState()
    {
        if (ST.GameplayManager.gameMode == GameMode.OpenWorld)
        {
            if (miniMapOn)
                ShowMinimap(true);
            return;
        }
        ClearPois();
        OnClearMapPinged.Raise();
        ShowMinimap(false);
    }

    private void ApplyMinimapRule()
    {
        if (!miniMapOn)
            ShowMinimap(false);
        else if (ST.GameplayManager.OrNull()?.gameMode == GameMode.OpenWorld)
            ShowMinimap(true);
    }

    /// <summary>Hides the minimap while the menu is open, because the menu has buttons in the same place.</summary>
    private void HideForMenu(UiMode mode)
    {
        if (minimapParent.OrNull()?.Get<CanvasGroup>() is not { } group)
            return;
        group.BlocksTouches = mode == UiMode.Game;
        Tweens.Stop(group);
        group.TweenAlpha(mode == UiMode.Game ? 1 : 0, 0.25);
    }

    private void ShowMinimap(bool show)
    {
        if (minimapParent.Alive())
            minimapParent.Active = show;
    }

    private void ClearPois()
    {
        allPois.Clear();
        poiThrottle.Clear();
    }

    private static bool IsAlive(IMapPoi? poi) => poi is Component component ? component.Alive() : poi is not null;
}
