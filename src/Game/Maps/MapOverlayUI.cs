using System.Numerics;

namespace Game;

/// <summary>A map on the screen: either the minimap, which follows the hero, or the world map, which the player can move.</summary>
public partial class MapOverlayUI : Component
{
    private const float RebuildDelay = 0.4f;
    public MapType mapType;
    public bool isCircularMap;

    /// <summary>Image of the terrain, behind everything else.</summary>
    public Image? landImage;
    public Image overlayImage = null!;
    public Image? fogImage;
    public RectTransform playerDot = null!;
    public SceneObject mapPoiPrefab = null!;
    public RectTransform mapPoiContainer = null!;
    public RectTransform mapPoiContainerAboveFog = null!;

    /// <summary>Parent of all captions. It is drawn in front of the icons, which would otherwise cover the captions in villages.</summary>
    public RectTransform mapCaptions = null!;

    /// <summary>
    /// Width of the whole map at zoom 1, or 0 for the width of the map's rectangle. Set this for rotated maps, whose rectangle is larger so that it also fills
    /// the corners of a wide window.
    /// </summary>
    public float widthOfMap;

    /// <summary>The visible area, which can have a different rotation than the map. Null for the map's own rectangle.</summary>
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

    /// <summary>Points at the settings button until the player has opened the settings.</summary>
    public SceneObject? finger;
    public Image? overlayFader;

    private readonly HashSet<IMapPoi> registeredPois = new(ReferenceEqualityComparer.Instance);
    private readonly List<MapPOI> mapPois = [];
    private readonly List<Rect> captionAreas = [];
    // Unrotated positions of the icons in the current and the previous frame. Only those of the previous frame are complete.
    private List<Vector2> iconPositions = [], lastIconPositions = [];
    private int reservedFrame;
    private bool initialized;

    private static MapManager Maps => ST.MapManager;

    private static PlayerMapPreferences MapPreferences => SaveManager.options.mapPreferences;

    private static MapBaker? Baker => ST.MapManager.OrNull()?.GetActiveMapData().OrNull();

    private static PlayerController? Hero => ST.Hero;

    private MapSettings.Settings Settings => MapSettings.GetMapSettings(mapType);

    private bool IsMinimap => mapType == MapType.Minimap;

    protected override void Created() => zoom = Settings.defaultZoom;

    protected override void FirstFrame() => this.WhenHeroIsHere(HeroSpawnOrder.Screens, Begin);

    private void Begin()
    {
        ShowImages();
        zoom = Math.Clamp(Preferences.GetFloat(Settings.zoomPrefKey, Settings.defaultZoom), Settings.minZoom, Settings.maxZoom);
        uvSize = ViewSizeAt(zoom);
        uvPos = (Vector2.One - uvSize) / 2;
        ApplyUvRect();
        zoomInButton?.Click.Add(() => ChangeZoom(zoomIn: true));
        zoomOutButton?.Click.Add(() => ChangeZoom(zoomIn: false));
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
        ST.GameplayManager.regionController.OnRegionEnterEvent.While(this, OnRegionEnter);
        ST.OnSceneTransition.While(this, ClearPois);
        Maps.OnMapSettingsChanged.While(this, OnMapSettingsChanged);
        Maps.OnClearMapPinged.While(this, ClearPois);
        Maps.OnMapChanged.While(this, ShowImages);
        Maps.OnPoiRegistered.While(this, OnPoiRegistered);
        Maps.OnPoiUnregistered.While(this, OnPoiUnregistered);
        SyncPois();
        ShowNames();
        if (!IsMinimap)
            Pointer.MultiTouch = true;
        if (initialized)
            CenterOnPlayer();
        closeButton?.Click.Clear();
        closeButton?.Click.Add(Close);
        SizeFrame();
    }

    protected override void Deactivated()
    {
        Preferences.SetFloat(Settings.zoomPrefKey, zoom);
        if (IsMinimap)
            return;
        Pointer.MultiTouch = false;
        // Each object only updates the icon that was created last. Create the minimap's icons again, so that they are updated from now on.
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
                icon.ReserveFirst(Baker);
        playerDot.Object.Active = true;
        playerDot.AnchoredPosition = ToMap(Baker.WorldToUV(Hero.Transform.Position));
        // Keep captions away from the hero's marker, which would cover them.
        float half = playerDot.Width / 3;
        var corner = MapPOI.Unrotate(playerDot.AnchoredPosition) - new Vector2(half);
        ReserveCaption(new(corner.X, corner.Y, 2 * half, 2 * half));
        if (isCircularMap)
        {
            ReserveButton(zoomInButton);
            ReserveButton(zoomOutButton);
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

    private void ShowImages()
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
        draggableHandleWithPersist.Transform.LocalScale = new(MapPreferences.minimapSize);
        draggableHandleWithPersist.ClampNow();
    }

    /// <summary>Reserves a place for an icon in the current frame. Returns false if there is another icon within <paramref name="width"/>.</summary>
    public bool ReserveIcon(Vector2 position, float width)
    {
        ClearOldReservations();
        position = MapPOI.Unrotate(position);
        foreach (var other in iconPositions)
            if (Vector2.DistanceSquared(other, position) < width * width)
                return false;
        iconPositions.Add(position);
        return true;
    }

    /// <summary>Returns whether a caption would be cut off at the edge of the map, or be so close to another icon that it seems to belong to it.</summary>
    /// <param name="margin">Distance to keep from the center of each icon.</param>
    public bool IsBadForCaption(Rect area, float margin)
    {
        var frame = edgeSource ?? MapRect;
        var farthest = Vector2.Abs(area.Center) + area.Size / 2;
        if (farthest.X > frame.Width / 2 || farthest.Y > frame.Height / 2)
            return true;
        foreach (var icon in lastIconPositions)
            if (Vector2.Abs(icon - area.Center) is var offset && offset.X < area.Size.X / 2 + margin && offset.Y < area.Size.Y / 2 + margin)
                return true;
        return false;
    }

    internal void RaiseQuests()
    {
        foreach (var icon in mapPois)
            if (icon.IsQuest && icon.Alive())
                icon.Transform.SetAsLastSibling();
    }

    /// <summary>Reserves an area for a caption in the current frame. Returns false if it overlaps another one or the edge of a round map.</summary>
    public bool ReserveCaption(Rect area)
    {
        ClearOldReservations();
        if (isCircularMap && (Vector2.Abs(area.Center) + area.Size / 2).Length() > MapRect.Width / 2)
            return false;
        foreach (var other in captionAreas)
            if (other.Overlaps(area))
                return false;
        captionAreas.Add(area);
        return true;
    }

    /// <summary>Keeps captions away from a button on the map.</summary>
    private void ReserveButton(Button? button)
    {
        if (button is null)
            return;
        var (area, size) = (button.Rect.Area, button.Rect.Size);
        var corner = MapPOI.Unrotate(MapRect.FromScreen(button.Rect.ToScreen(area.Center))) - size / 2;
        captionAreas.Add(new(corner.X, corner.Y, size.X, size.Y));
    }

    private void ClearOldReservations()
    {
        if (reservedFrame == Time.Frame)
            return;
        reservedFrame = Time.Frame;
        (iconPositions, lastIconPositions) = (lastIconPositions, iconPositions);
        iconPositions.Clear();
        captionAreas.Clear();
    }

    /// <summary>Creates all icons again after a short delay. Calls in the meantime are combined.</summary>
    private void SyncPois()
    {
        ShowIcons(false);
        this.OnceSoon(Rebuild, RebuildDelay);
        this.CallAfter(() => ShowIcons(true), RebuildDelay);
    }

    private void Rebuild()
    {
        ClearPois();
        ShowImages();
        // Copy the list, because updating the icons makes some objects register again.
        foreach (var (poi, type) in Maps.GetPois().ToList())
            if (poi is not Component component || component.Alive())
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
        if (MapPreferences.disabledMapPois.GetValueOrDefault(type) || !registeredPois.Add(poi))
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
