using System.Collections;

namespace Game;

/// <summary>
/// The points of both maps. Registrations are gathered and published together, one second after the last of a burst, so that maps build
/// their icons once.
/// </summary>
public partial class MapManager : Component
{
    private const float BatchDelay = 1;
    private const string RegisterCall = "RegisterPoi";

    /// <summary>Kinds whose captions stay when the player wants to see times only.</summary>
    public static readonly HashSet<MapPoiType> timerBasedPoiTypes =
    [
        MapPoiType.TreasureBasic, MapPoiType.TreasureEpic, MapPoiType.TreasureLegendary, MapPoiType.TreasureMythic,
        MapPoiType.Boss, MapPoiType.Building, MapPoiType.LootGoblinSpawnPoint,
    ];

    [NotAuthored] public SceneObject? minimapParent;
    [NotAuthored] public SceneObject? worldmapParent;
    public FogOfWarSystem? fogOfWarSystem;

    /// <summary>The baker of the world that is loaded.</summary>
    [NotAuthored] public MapBaker? activeMapBaker;

    [NotAuthored] public OrderedDictionary<IMapPoi, MapPoiType> allPois = new(ReferenceEqualityComparer.Instance);

    /// <summary>Not yet published.</summary>
    [NotAuthored] public OrderedDictionary<IMapPoi, MapPoiType> poiThrottle = new(ReferenceEqualityComparer.Instance);

    public event Action? OnMapChanged;
    public event Action? OnMapIsChanging;
    public event Action<IMapPoi, MapPoiType>? OnPoiRegistered;
    public event Action<IMapPoi>? OnPoiUnregistered;

    /// <summary>All icons go.</summary>
    public event Action? OnClearMapPinged;

    public event Action? OnMapSettingsChanged;

    public MapsConfigData mapsConfigData => Data.Single<MapsConfigData>();

    public bool miniMapOn => SaveManager.options.mapPreferences.showMinimap;

    private static bool TakesPoints => ST.GameplayManager.OrNull()?.gameMode == GameMode.OpenWorld || ST.IsSceneTransitioning;

    protected override void Created() => RootManager.mapManager = this;

    protected override void Started() => Run(Begin());

    protected override void Destroyed()
    {
        ST.OnSceneTransition -= OnSceneTransition;
        if (ST.UIManager.Alive())
            ST.UIManager.OnPlayUiStateChange -= MakeRoomForMenu;
    }

    private IEnumerator Begin()
    {
        ST.OnSceneTransition += OnSceneTransition;
        while (!ST.UIManager.Alive())
            yield return null;
        minimapParent = MakeMap("Minimap", ST.UIManager.MainCanvasRect);
        worldmapParent = MakeMap("WorldMap", ST.UIManager.OverlayCanvasRect);
        ST.UIManager.OnPlayUiStateChange += MakeRoomForMenu;
        MakeRoomForMenu(ST.UIManager.currentUiMode);
        while (ST.GameplayManager.OrNull() is not { gameInitialized: true, gameState: GameState.InGame })
            yield return null;
        yield return Wait.Seconds(BatchDelay);
        ApplyMinimapRule();
        ST.GameplayManager.OnGameModeChange += _ => UpdateMapState();
        ST.GameplayManager.OnWorldLevelChange += UpdateMapState;
    }

    public void RegisterPoi(IMapPoi registeredPoi, MapPoiType registeredType)
    {
        if (!TakesPoints || !IsAlive(registeredPoi))
            return;
        poiThrottle[registeredPoi] = registeredType;
        this.OnceSoon(RegisterCall, Publish, BatchDelay);
    }

    public void UnregisterPoi(IMapPoi poi)
    {
        if (poi is null)
            return;
        poiThrottle.Remove(poi);
        if (allPois.Remove(poi))
            OnPoiUnregistered?.Invoke(poi);
    }

    public OrderedDictionary<IMapPoi, MapPoiType> GetPois() => allPois;

    /// <summary>The map of a freshly loaded world.</summary>
    public void UpdateMapBaker(MapBaker mapBaker)
    {
        activeMapBaker = mapBaker;
        OnMapChanged?.Invoke();
    }

    public MapBaker? GetActiveMapData() => activeMapBaker;

    /// <summary>What has been seen of the present world.</summary>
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
        OnMapSettingsChanged?.Invoke();
    }

    /// <summary>Hidden until it is asked for.</summary>
    private static SceneObject? MakeMap(string key, RectTransform canvas) => canvas.Alive() ? Templates.Get(key)?.Instantiate(canvas) : null;

    private void Publish()
    {
        if (!TakesPoints)
            return;
        KeyValuePair<IMapPoi, MapPoiType>[] batch = [.. poiThrottle];
        poiThrottle.Clear();
        foreach (var (poi, type) in batch)
        {
            if (!IsAlive(poi))
                continue;
            allPois[poi] = type;
            OnPoiRegistered?.Invoke(poi, type);
        }
    }

    private void OnSceneTransition()
    {
        Calls.Cancel(RegisterCall);
        Forget();
        OnMapIsChanging?.Invoke();
    }

    private void UpdateMapState()
    {
        if (ST.GameplayManager.gameMode == GameMode.OpenWorld)
        {
            if (miniMapOn)
                ShowMinimap(true);
            return;
        }
        Forget();
        OnClearMapPinged?.Invoke();
        ShowMinimap(false);
    }

    private void ApplyMinimapRule()
    {
        if (!miniMapOn)
            ShowMinimap(false);
        else if (ST.GameplayManager.OrNull()?.gameMode == GameMode.OpenWorld)
            ShowMinimap(true);
    }

    /// <summary>Where the small map lies, the menu has its buttons.</summary>
    private void MakeRoomForMenu(UiMode mode)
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

    private void Forget()
    {
        allPois.Clear();
        poiThrottle.Clear();
    }

    private static bool IsAlive(IMapPoi? poi) => poi is Component component ? component.Alive() : poi is not null;
}
