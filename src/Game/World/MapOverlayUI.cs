using System.Numerics;

namespace Game;

/// <summary>A map on the screen: the small one that goes with the hero, or the large one that the player moves. Its icons follow the registry.</summary>
public partial class MapOverlayUI : Component
{
    private const float RebuildDelay = 0.4f;
    public MapType mapType;
    public bool isCircularMap;

    /// <summary>The land as it is drawn, under everything.</summary>
    public Image? landImage;
    public Image overlayImage = null!;
    public Image? fogImage;
    public RectTransform playerDot = null!;
    public SceneObject mapPoiPrefab = null!;
    public RectTransform mapPoiContainer = null!;
    public RectTransform mapPoiContainerAboveFog = null!;

    /// <summary>Over all icons, which stand close together in villages.</summary>
    public RectTransform mapCaptions = null!;

    /// <summary>Units on which zoom 1 shows the whole map; 0 = the sheet's own. A turned sheet is larger, or the corners of a wide window stay empty.</summary>
    public float widthOfMap;

    /// <summary>What is seen of the map; it need not be turned like it.</summary>
    public RectTransform? edgeSource;
    public Button? closeButton;
    public Button? zoomInButton;
    public Button? zoomOutButton;
    public Button? settingsButton;
    public Button? centerOnPlayerButton;
    public Button? openMapButton;
    public Label? regionName;
    public Label? worldName;
    public Window? popupBehaviour;
    public DraggableHandleWithPersist? draggableHandleWithPersist;

    /// <summary>Points at the settings until they have been used.</summary>
    public SceneObject? finger;
    public Image? overlayFader;

    private readonly HashSet<IMapPoi> registeredPois = new(ReferenceEqualityComparer.Instance);
    private readonly List<MapPOI> mapPois = [];
    private readonly List<Rect> captions = [];
    // Of the icons, upright; those of the last frame are complete.
    private List<Vector2> spots = [], spotsBefore = [];
    private int takenIn;
    private bool initialized;

    private static MapManager Maps => ST.MapManager;

    private static PlayerMapPreferences Wishes => SaveManager.options.mapPreferences;

    private static MapBaker? Baker => ST.MapManager?.GetActiveMapData().OrNull();

    private static PlayerController? Hero => ST.Hero;

    private MapSettings.Settings Settings => MapSettings.GetMapSettings(mapType);

    private bool IsMinimap => mapType == MapType.Minimap;

    protected override void Created() => zoom = Settings.defaultZoom;

    protected override void Started() => this.WhenHeroIsHere(HeroStep.Screens, Begin);

    private void Begin()
    {
        ShowSheets();
        zoom = Math.Clamp(Preferences.GetFloat(Settings.zoomPrefKey, Settings.defaultZoom), Settings.minZoom, Settings.maxZoom);
        uvSize = SeenAt(zoom);
        uvPos = (Vector2.One - uvSize) / 2;
        ApplyUvRect();
        zoomInButton?.Click.Add(() => ChangeZoom(true));
        zoomOutButton?.Click.Add(() => ChangeZoom(false));
        centerOnPlayerButton?.Click.Add(CenterOnPlayer);
        settingsButton?.Click.Add(OpenSettings);
        openMapButton?.Click.Add(() => Maps.ShowWorldMap(true));
        CenterOnPlayer();
        ShowNames();
        initialized = true;
    }

    protected override void Activated()
    {
        if (overlayFader.Alive())
        {
            overlayFader.Object.Active = true;
            Tweens.Finish(overlayFader);
            overlayFader.TweenAlpha(0, 0.35).From(1).Ease(Ease.Linear).Delay(0.15);
        }
        ST.GameplayManager.regionController.OnRegionEnterEvent += OnRegionEnter;
        ST.OnSceneTransition += ClearPois;
        Maps.OnMapSettingsChanged += OnMapSettingsChanged;
        Maps.OnClearMapPinged += ClearPois;
        Maps.OnMapChanged += ShowSheets;
        Maps.OnPoiRegistered += OnPoiRegistered;
        Maps.OnPoiUnregistered += OnPoiUnregistered;
        SyncPois();
        ShowNames();
        if (!IsMinimap)
        {
            Pointer.MultiTouch = true;
            ST.UIManager.coveredByWindow.While(this);
        }
        if (initialized)
            CenterOnPlayer();
        closeButton?.Click.Clear();
        closeButton?.Click.Add(Close);
        SizeFrame();
    }

    protected override void Deactivated()
    {
        if (ST.GameplayManager.OrNull()?.regionController.OrNull() is { } regions)
            regions.OnRegionEnterEvent -= OnRegionEnter;
        ST.OnSceneTransition -= ClearPois;
        if (ST.MapManager is { } maps)
        {
            maps.OnMapSettingsChanged -= OnMapSettingsChanged;
            maps.OnClearMapPinged -= ClearPois;
            maps.OnMapChanged -= ShowSheets;
            maps.OnPoiRegistered -= OnPoiRegistered;
            maps.OnPoiUnregistered -= OnPoiUnregistered;
        }
        Preferences.SetFloat(Settings.zoomPrefKey, zoom);
        if (IsMinimap)
            return;
        Pointer.MultiTouch = false;
        // Each thing tells only the last map that has asked it of its changes: from now on that is the small one again.
        foreach (var other in Scene.FindAll<MapOverlayUI>())
            if (other.IsMinimap && other.IsActiveAndEnabled)
                other.SyncPois();
    }

    protected override void Frame()
    {
        if (!initialized || Hero is null || Baker is null)
            return;
        HandlePinch();
        if (IsMinimap)
            CenterOnPlayer();
        foreach (var icon in mapPois)
            if (icon.IsQuest)
                icon.ComeFirst(Baker);
        playerDot.Object.Active = true;
        playerDot.AnchoredPosition = ToMap(Baker.WorldToUV(Hero.Transform.Position));
        // Names would lie under him.
        float half = playerDot.Width / 3;
        var corner = MapPOI.Upright(playerDot.AnchoredPosition) - new Vector2(half);
        TakeRoom(new(corner.X, corner.Y, 2 * half, 2 * half));
        if (isCircularMap)
        {
            KeepClearOf(zoomInButton);
            KeepClearOf(zoomOutButton);
        }
        playerDot.LocalRotation = Rotations.FromEuler(new(0, 0, -Hero.Transform.EulerAngles.Y));
    }

    public void Close() => popupBehaviour.OrNull()?.Close();

    public void OpenSettings()
    {
        finger.OrNull()?.Active = false;
        ST.UIManager.OpenMapSettingsPanel();
    }

    private void OnRegionEnter(string name) => ShowNames();

    private void ShowNames()
    {
        if (ST.GameplayManager.OrNull()?.regionController.OrNull() is not { } regions)
            return;
        regionName?.Text = regions.GetPlayerRegionName();
        worldName?.Text = regions.GetLocalizedWorldName(ST.GameplayManager.GetWorldLevel());
    }

    private void ShowSheets()
    {
        landImage?.Sprite = Baker?.chart?.ToSprite();
        overlayImage.Sprite = Baker?.GetBakedTexture()?.ToSprite();
        overlayImage.Color = overlayImage.Sprite is null ? Color.Transparent : Color.White;
    }

    private void OnMapSettingsChanged()
    {
        SyncPois();
        foreach (var icon in mapPois)
            icon.UpdateSettings();
        SizeFrame();
    }

    private void SizeFrame()
    {
        if (!IsMinimap || !draggableHandleWithPersist.Alive())
            return;
        draggableHandleWithPersist.Transform.LocalScale = new(Wishes.minimapSize);
        draggableHandleWithPersist.ClampNow();
    }

    // Icons.

    /// <summary>Whether an icon can be seen there: who asks first stands for all that lie below it.</summary>
    public bool TakeSpot(Vector2 place, float width)
    {
        ForgetLastFrame();
        place = MapPOI.Upright(place);
        foreach (var taken in spots)
            if (Vector2.DistanceSquared(taken, place) < width * width)
                return false;
        spots.Add(place);
        return true;
    }

    /// <summary>Whether a caption there would be read as that of another icon, or be cut by the frame.</summary>
    /// <param name="half">Of an icon's width.</param>
    public bool IsBadPlace(Rect area, float half)
    {
        var frame = edgeSource ?? MapRect;
        var farthest = Vector2.Abs(area.Center) + area.Size / 2;
        if (farthest.X > frame.Width / 2 || farthest.Y > frame.Height / 2)
            return true;
        foreach (var icon in spotsBefore)
            if (Vector2.Abs(icon - area.Center) is var way && way.X < area.Size.X / 2 + half && way.Y < area.Size.Y / 2 + half)
                return true;
        return false;
    }

    internal void RaiseQuests()
    {
        foreach (var icon in mapPois)
            if (icon.IsQuest && icon.Alive())
                icon.Transform.SetAsLastSibling();
    }

    /// <summary>Whether a caption can be read there: who asks first has the place for this frame. A round map would cut it at its rim.</summary>
    public bool TakeRoom(Rect area)
    {
        ForgetLastFrame();
        if (isCircularMap && (Vector2.Abs(area.Center) + area.Size / 2).Length() > MapRect.Width / 2)
            return false;
        foreach (var taken in captions)
            if (taken.Overlaps(area))
                return false;
        captions.Add(area);
        return true;
    }

    /// <summary>The buttons of a small map lie on it.</summary>
    private void KeepClearOf(Button? button)
    {
        if (button is null)
            return;
        var (area, size) = (button.Rect.Area, button.Rect.Size);
        var corner = MapPOI.Upright(MapRect.FromScreen(button.Rect.ToScreen(area.Center))) - size / 2;
        captions.Add(new(corner.X, corner.Y, size.X, size.Y));
    }

    private void ForgetLastFrame()
    {
        if (takenIn == Time.Frame)
            return;
        takenIn = Time.Frame;
        (spots, spotsBefore) = (spotsBefore, spots);
        spots.Clear();
        captions.Clear();
    }

    /// <summary>Builds all icons anew; several wishes in a row are one.</summary>
    private void SyncPois()
    {
        ShowIcons(false);
        this.OnceSoon("SyncPois" + mapType, Rebuild, RebuildDelay);
        this.CallAfter(() => ShowIcons(true), RebuildDelay);
    }

    private void Rebuild()
    {
        ClearPois();
        ShowSheets();
        // Some are registered anew by what the icons ask them.
        foreach (var (poi, type) in Maps.GetPois().ToList())
            if (poi is not Component gone || gone.Alive())
                OnPoiRegistered(poi, type);
        foreach (var icon in mapPois.ToList())
            icon.UpdateSettings();
        ShowIcons(true);
    }

    private void ShowIcons(bool isShown) => mapPoiContainer.Object.Active = mapPoiContainerAboveFog.Object.Active = isShown;

    private void ClearPois()
    {
        mapPoiContainer.Object.DestroyChildren();
        mapPoiContainerAboveFog.Object.DestroyChildren();
        registeredPois.Clear();
        mapPois.Clear();
    }

    private void OnPoiRegistered(IMapPoi poi, MapPoiType type)
    {
        if (Wishes.disabledMapPois.GetValueOrDefault(type) || !registeredPois.Add(poi))
            return;
        bool isAbove = Maps.GetMapPoiPresentation(type)!.aboveFog;
        var icon = mapPoiPrefab.Instantiate(isAbove ? mapPoiContainerAboveFog : mapPoiContainer).Get<MapPOI>()!;
        poi.bindedMapPOI = icon;
        mapPois.Add(icon);
        icon.SetUp(poi, this, type);
        if (!icon.IsQuest)
            icon.Transform.SetAsFirstSibling();
        icon.UpdateSettings();
        icon.ForcedUpdatePoiStatus();
    }

    private void OnPoiUnregistered(IMapPoi poi)
    {
        if (!registeredPois.Remove(poi) || mapPois.Find(icon => ReferenceEquals(icon.GetIMapPoi(), poi)) is not { } icon)
            return;
        mapPois.Remove(icon);
        if (icon.Alive())
            icon.Object.Destroy();
    }
}
