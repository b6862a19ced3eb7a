using System.Numerics;

namespace Game;

/// <summary>The icon of an object on one of the maps.</summary>
public class MapPOI : Component
{
    private const float baseRotationZ = 45;
    private const float poiStatusUpdateInterval = 0.5f;

    private const float CaptionGap = 4;

    /// <summary>How much of the map (0 to 1) must be explored at the center and at the sides of an icon for it to be visible.</summary>
    private const float MinExploredCenter = 0.35f, MinExploredSides = 0.5f;

    /// <summary>How long the icon keeps checking the status of its object.</summary>
    public enum IgnoreUpdateType
    {
        None = 0,
        Completely = 1,
        IgnoreAfterFirstUpdate = 2,
    }

    public Image icon = null!;

    /// <summary>The visible part of the icon, with its background.</summary>
    public RectTransform medal = null!;
    public Label text = null!;

    private MapOverlayUI? bindMap;
    private IMapPoi? worldTarget;
    private Transform? cachedMapPoiTransform;
    private MapPoiType? poiTypeCache;
    private RectTransform _rt = null!;
    private float _lastZoom = -1, cachedIconScale = -1, cachedTextScale = -1, poiStatusUpdate;
    private bool _stickToEdge, _aboveFog, firstUpdateDone;
    private Sprite? cachedNormalIcon, cachedDepletedIcon;
    private IgnoreUpdateType ignoreUpdateStatusAndCache;

    internal bool IsQuest => poiTypeCache is MapPoiType.QuestPickUpMain or MapPoiType.QuestReturnMain or MapPoiType.QuestPickUpSide or MapPoiType.QuestReturnSide;

    private static PlayerMapPreferences MapPreferences => SaveManager.options.mapPreferences;

    public IMapPoi? GetIMapPoi() => worldTarget;

    public void SetUp(IMapPoi poi, MapOverlayUI mapOverlayUI, MapPoiType type)
    {
        worldTarget = poi;
        bindMap = mapOverlayUI;
        poiTypeCache = type;
        cachedMapPoiTransform = poi.transform;
        _rt = (RectTransform)Transform;
        var look = ST.MapManager.GetMapPoiPresentation(type)!;
        _stickToEdge = look.stickToEdge;
        _aboveFog = look.aboveFog;
        icon.Sprite = look.iconSprite;
        icon.Color = look.iconColor;
        (cachedIconScale, cachedTextScale) = (look.iconScale, text.Transform.LocalScale.X);
        text.Text = "";
        text.Transform.SetParent(mapOverlayUI.mapCaptions, keepWorldPose: false);
        text.Transform.LocalRotation = Rotations.FromEuler(new(0, 0, baseRotationZ));
        ignoreUpdateStatusAndCache = UpdatesOf(type);
        if (ignoreUpdateStatusAndCache != IgnoreUpdateType.Completely)
        {
            cachedNormalIcon = look.iconSprite;
            cachedDepletedIcon = look.depletedIconSprite;
        }
        // Stay hidden until the position is known.
        Show(medal.Object, false);
        Show(text.Object, false);
    }

    private static IgnoreUpdateType UpdatesOf(MapPoiType type) => type switch
    {
        MapPoiType.MiningNode or MapPoiType.LoggingNode or MapPoiType.FishingNode or MapPoiType.ProspectingNode or MapPoiType.TargetDummy
            or MapPoiType.EternalRift
            or MapPoiType.EternalRiftHeroic or MapPoiType.Labyrinth or MapPoiType.Tower or MapPoiType.ProvingGrounds or MapPoiType.Anvil or MapPoiType.Lever
            => IgnoreUpdateType.Completely,
        MapPoiType.ShrinePower or MapPoiType.ShrineMastery or MapPoiType.Portal or MapPoiType.WorldPickUpObject or MapPoiType.ShoppingVendor
            => IgnoreUpdateType.IgnoreAfterFirstUpdate,
        _ => IgnoreUpdateType.None,
    };

    public void UpdateSettings()
    {
        if (poiTypeCache is not { } type)
            return;
        Object.Active = !MapPreferences.disabledMapPois.GetValueOrDefault(type);
        medal.LocalScale = new(MapPreferences.iconSize * cachedIconScale);
        text.Transform.LocalScale = new(MapPreferences.fontSize * cachedTextScale);
    }

    protected override void LateFrame()
    {
        if (ST.MapManager.GetActiveMapData().OrNull() is not { } baker || !bindMap.Alive())
            return;
        if (!cachedMapPoiTransform.Alive())
        {
            ST.MapManager.UnregisterPoi(worldTarget!);
            Object.Destroy();
            return;
        }
        if (FindPosition(baker, out bool isInside) is not { } position || !IsQuest && !bindMap.ReserveIcon(position, MinDistance) && !_stickToEdge)
        {
            Show(medal.Object, false);
            Show(text.Object, false);
            return;
        }
        UpdatePoiStatus(forced: false);
        _rt.AnchoredPosition = position;
        _rt.LocalRotation = Rotations.FromEuler(new(0, 0, baseRotationZ));
        Show(medal.Object, true);
        FitZoom();
        Show(text.Object, isInside && IsCaptionShown && PlaceCaption(position));
    }

    protected override void Deactivated() => text.OrNull()?.Object.Active = false;

    protected override void Destroyed() => text.OrNull()?.Object.Destroy();

    /// <summary>Returns the position on the map, or null if the icon can't be seen there.</summary>
    private Vector2? FindPosition(MapBaker baker, out bool isInside)
    {
        var uv = baker.WorldToUV(cachedMapPoiTransform!.Position);
        var position = bindMap!.ToMap(uv);
        isInside = Edge.Holds(bindMap, ref position, _stickToEdge);
        return !isInside && !_stickToEdge || !cachedMapPoiTransform.Object.ActiveInHierarchy || IsCovered(uv) ? null : position;
    }

    /// <summary>Reserves space for this icon before all others, so that shops and captions don't cover NPCs with quests.</summary>
    internal void ReserveFirst(MapBaker baker)
    {
        if (!IsActiveAndEnabled || !cachedMapPoiTransform.Alive() || FindPosition(baker, out _) is not { } position)
            return;
        bindMap!.ReserveIcon(position, 0);
        // The icon is round, so captions can be a little closer.
        float side = Width * 0.85f;
        var corner = Unrotate(position) - new Vector2(side / 2);
        bindMap.ReserveCaption(new(corner.X, corner.Y, side, side));
    }

    /// <summary>Returns whether clouds cover the center or a side of the icon. Half an icon would be hard to recognize.</summary>
    private bool IsCovered(Vector2 uv)
    {
        if (_aboveFog || ST.MapManager.GetExploredRT() is not { } explored)
            return false;
        // Check at most the default size, so that enlarging the icons doesn't hide any.
        float half = MathF.Min(Width, _rt.Width * cachedIconScale) * 0.4f * bindMap!.ViewUvSize.X / bindMap.MapRect.Width;
        foreach (var side in (ReadOnlySpan<Vector2>)[default, new(half, 0), new(-half, 0), new(0, half), new(0, -half)])
            if (explored.At(uv.X + side.X, uv.Y + side.Y).R < (side == default ? MinExploredCenter : MinExploredSides))
                return true;
        return false;
    }

    private bool IsCaptionShown =>
        MapPreferences.showTexts && text.Text.Length > 0 && (!MapPreferences.showTimersOnly || MapManager.timerBasedPoiTypes.Contains(poiTypeCache!.Value));

    /// <summary>
    /// Places the caption below or around the icon, where it covers no other caption and preferably no icon. Returns whether there is such a place.
    /// </summary>
    private bool PlaceCaption(Vector2 position)
    {
        var size = text.Arranged().Size * text.Transform.LocalScale.X;
        var middle = Unrotate(position);
        float offsetY = _rt.Height / 2 + CaptionGap, offsetX = Width / 2 + CaptionGap + size.X / 2;
        ReadOnlySpan<Vector2> tops =
        [
            new(0, -offsetY), new(0, offsetY + size.Y), new(offsetX, size.Y / 2), new(-offsetX, size.Y / 2),
            new(size.X / 4, -offsetY), new(-size.X / 4, -offsetY), new(size.X / 4, offsetY + size.Y), new(-size.X / 4, offsetY + size.Y),
            new(size.X / 2, -offsetY), new(-size.X / 2, -offsetY), new(size.X / 2, offsetY + size.Y), new(-size.X / 2, offsetY + size.Y),
        ];
        // First avoid all icons, then only their centers. In a crowded village, accept any place where the caption can be read.
        for (int i = 0; i < 3 * tops.Length; i++)
        {
            var top = middle + tops[i % tops.Length];
            var area = new Rect(top.X - size.X / 2, top.Y - size.Y, size.X, size.Y);
            if (i < 2 * tops.Length && bindMap!.IsBadForCaption(area, i < tops.Length ? Width * 0.35f : 0) || !bindMap!.ReserveCaption(area))
                continue;
            text.Rect.AnchoredPosition = Edge.Rotate(top, baseRotationZ * Maths.DegreesToRadians);
            return true;
        }
        return false;
    }

    private float Width => _rt.Width * medal.LocalScale.X;

    /// <summary>
    /// Distance within which only one icon is shown, apart from quests. At the highest zoom, this only hides icons that are almost in the same place.
    /// </summary>
    private float MinDistance => Width * (bindMap!.IsClosest ? 0.15f : 0.6f);

    /// <summary>Converts a position on the rotated map to the upright coordinates in which captions are placed.</summary>
    internal static Vector2 Unrotate(Vector2 position) => Edge.Rotate(position, -baseRotationZ * Maths.DegreesToRadians);

    private static void Show(SceneObject part, bool isShown)
    {
        if (part.Active != isShown)
            part.Active = isShown;
    }

    private void FitZoom()
    {
        float zoom = bindMap!.Zoom;
        if (MathF.Abs(zoom - _lastZoom) < 1e-6f * zoom)
            return;
        _lastZoom = zoom;
        var settings = MapSettings.GetMapSettings(bindMap.mapType);
        float size = MathF.Pow(zoom, 0.35f) * settings.iconSize;
        _rt.Size = new(size);
        text.FontSize = size * settings.fontSize;
    }

    public void UpdatePoiStatus(bool forced)
    {
        bool isSettled = ignoreUpdateStatusAndCache == IgnoreUpdateType.Completely
            || ignoreUpdateStatusAndCache == IgnoreUpdateType.IgnoreAfterFirstUpdate && firstUpdateDone;
        if (!forced && isSettled || worldTarget is null || (poiStatusUpdate += Time.Step) < poiStatusUpdateInterval)
            return;
        poiStatusUpdate = 0;
        if (worldTarget.GetPoiStatus() is not { } status)
            return;
        // Icons with a caption are in front of those without one, and quests are in front of both.
        if (!firstUpdateDone && status.text is { Length: > 0 })
        {
            Transform.SetAsLastSibling();
            bindMap!.RaiseQuests();
        }
        firstUpdateDone = true;
        if ((status.isDepleted ? cachedDepletedIcon : cachedNormalIcon) is { } picture)
            icon.Sprite = picture;
        string timer = status.timeLeftSeconds > 0 ? ST.FormatSeconds(status.timeLeftSeconds, includeWeek: false, includeSeconds: true) : "";
        string caption = status.text ?? "";
        text.Text = caption.Length > 0 && timer.Length > 0 ? caption + "\n" + timer : caption + timer;
    }

    /// <summary>Updates the icon without waiting for the next interval.</summary>
    public void ForcedUpdatePoiStatus()
    {
        poiStatusUpdate = poiStatusUpdateInterval;
        UpdatePoiStatus(forced: true);
    }

    /// <summary>The edge of the area in which icons are visible.</summary>
    private static class Edge
    {
        /// <summary>Returns whether a position on the map is visible. If it isn't, and <paramref name="sticks"/> is true, moves it to the edge.</summary>
        public static bool Holds(MapOverlayUI map, ref Vector2 position, bool sticks)
        {
            var settings = MapSettings.GetMapSettings(map.mapType);
            var source = map.edgeSource ?? map.MapRect;
            // The map can be rotated relative to its visible area.
            float angle = (map.MapRect.EulerAngles.Z - source.EulerAngles.Z) * Maths.DegreesToRadians;
            var rotated = Rotate(position, angle);
            float inset = settings.edgePadding - settings.extraViewPadding;
            if (map.isCircularMap)
            {
                float radius = MathF.Min(source.Width, source.Height) / 2;
                if (rotated.LengthSquared() <= (radius - inset) * (radius - inset))
                    return true;
                if (sticks)
                    position = position.Length() > 1e-5f ? position / position.Length() * (radius - settings.edgePadding) : Vector2.Zero;
                return false;
            }
            float maxX = source.Width / 2 - inset, maxY = source.Height / 2 - inset;
            if (MathF.Abs(rotated.X) <= maxX && MathF.Abs(rotated.Y) <= maxY)
                return true;
            if (!sticks)
                return false;
            var direction = rotated.Length() > 1e-5f ? rotated / rotated.Length() : Vector2.Zero;
            rotated = MathF.Abs(rotated.X / maxX) > MathF.Abs(rotated.Y / maxY)
                ? new(rotated.X < 0 ? -maxX : maxX, maxY * direction.Y)
                : new(maxX * direction.X, rotated.Y < 0 ? -maxY : maxY);
            position = Rotate(rotated, -angle);
            return false;
        }

        public static Vector2 Rotate(Vector2 v, float angle)
        {
            if (angle == 0)
                return v;
            var (sin, cos) = MathF.SinCos(angle);
            return new(v.X * cos - v.Y * sin, v.X * sin + v.Y * cos);
        }
    }
}
