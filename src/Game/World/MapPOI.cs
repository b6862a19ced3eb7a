using System.Numerics;

namespace Game;

/// <summary>The icon of a point on one of the maps.</summary>
public partial class MapPOI : Component
{
    private const float baseRotationZ = 45;
    private const float poiStatusUpdateInterval = 0.5f;

    private const float CaptionGap = 4;

    /// <summary>Explored enough for a whole icon to be seen.</summary>
    private const float ClearSky = 0.35f, ClearSides = 0.5f;

    /// <summary>How often its object is asked for news.</summary>
    public enum IgnoreUpdateType
    {
        None = 0,
        Completely = 1,
        IgnoreAfterFirstUpdate = 2,
    }

    public Image icon = null!;

    /// <summary>What lies under the icon and goes with it.</summary>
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

    private static PlayerMapPreferences Wishes => SaveManager.options.mapPreferences;

    public IMapPoi? GetIMapPoi() => worldTarget;

    public void SetUp(IMapPoi poi, MapOverlayUI mapOverlayUI, MapPoiType type)
    {
        (worldTarget, bindMap, poiTypeCache, cachedMapPoiTransform, _rt) = (poi, mapOverlayUI, type, poi.transform, (RectTransform)Transform);
        var look = ST.MapManager.GetMapPoiPresentation(type)!;
        (_stickToEdge, _aboveFog) = (look.stickToEdge, look.aboveFog);
        (icon.Sprite, icon.Color) = (look.iconSprite, look.iconColor);
        (cachedIconScale, cachedTextScale) = (look.iconScale, text.Transform.LocalScale.X);
        text.Text = "";
        text.Transform.SetParent(mapOverlayUI.mapCaptions, false);
        text.Transform.LocalRotation = Rotations.FromEuler(new(0, 0, baseRotationZ));
        ignoreUpdateStatusAndCache = UpdatesOf(type);
        if (ignoreUpdateStatusAndCache != IgnoreUpdateType.Completely)
            (cachedNormalIcon, cachedDepletedIcon) = (look.iconSprite, look.depletedIconSprite);
        // Until it knows its place.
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
        Object.Active = !Wishes.disabledMapPois.GetValueOrDefault(type);
        medal.LocalScale = new(Wishes.iconSize * cachedIconScale);
        text.Transform.LocalScale = new(Wishes.fontSize * cachedTextScale);
    }

    protected override void LateFrame()
    {
        if (ST.MapManager.GetActiveMapData().OrNull() is not { } baker || !bindMap.Alive())
            return;
        if (worldTarget is null || !cachedMapPoiTransform.Alive())
        {
            Object.Destroy();
            return;
        }
        if (FindPlace(baker, out bool isInside) is not { } place || !IsQuest && !bindMap.TakeSpot(place, Apart) && !_stickToEdge)
        {
            Show(medal.Object, false);
            Show(text.Object, false);
            return;
        }
        UpdatePoiStatus(false);
        _rt.AnchoredPosition = place;
        _rt.LocalRotation = Rotations.FromEuler(new(0, 0, baseRotationZ));
        Show(medal.Object, true);
        FitZoom();
        Show(text.Object, isInside && IsCaptionShown && PlaceCaption(place));
    }

    protected override void Deactivated() => text.OrNull()?.Object.Active = false;

    protected override void Destroyed() => text.OrNull()?.Object.Destroy();

    /// <summary>On the map, or none where it is not seen.</summary>
    private Vector2? FindPlace(MapBaker baker, out bool isInside)
    {
        var uv = baker.WorldToUV(cachedMapPoiTransform!.Position);
        var place = bindMap!.ToMap(uv);
        isInside = Edge.Holds(bindMap, ref place, _stickToEdge);
        return !isInside && !_stickToEdge || IsInClouds(uv) ? null : place;
    }

    /// <summary>Takes its place before all others do: neither shops nor names hide who has a task.</summary>
    internal void ComeFirst(MapBaker baker)
    {
        if (!IsActiveAndEnabled || !cachedMapPoiTransform.Alive() || FindPlace(baker, out _) is not { } place)
            return;
        bindMap!.TakeSpot(place, 0);
        // It is round: names may come a little nearer.
        float side = Width * 0.85f;
        var corner = Upright(place) - new Vector2(side / 2);
        bindMap.TakeRoom(new(corner.X, corner.Y, side, side));
    }

    /// <summary>Also at its sides: half an icon tells nobody anything.</summary>
    private bool IsInClouds(Vector2 uv)
    {
        if (_aboveFog || ST.MapManager.GetExploredRT() is not { } explored)
            return false;
        // An icon that the player wants larger is seen wherever a small one is.
        float half = MathF.Min(Width, _rt.Width * cachedIconScale) * 0.4f * bindMap!.ViewUvSize.X / bindMap.MapRect.Width;
        foreach (var side in (ReadOnlySpan<Vector2>)[default, new(half, 0), new(-half, 0), new(0, half), new(0, -half)])
            if (explored.At(uv.X + side.X, uv.Y + side.Y).R < (side == default ? ClearSky : ClearSides))
                return true;
        return false;
    }

    private bool IsCaptionShown =>
        Wishes.showTexts && text.Text.Length > 0 && (!Wishes.showTimersOnly || MapManager.timerBasedPoiTypes.Contains(poiTypeCache!.Value));

    /// <summary>Upright as it is read, below its icon or around it: where no other name has taken the room, and best where it hides no icon.</summary>
    private bool PlaceCaption(Vector2 place)
    {
        var size = text.Arranged().Size * text.Transform.LocalScale.X;
        var middle = Upright(place);
        float up = _rt.Height / 2 + CaptionGap, aside = Width / 2 + CaptionGap + size.X / 2;
        ReadOnlySpan<Vector2> tops =
        [
            new(0, -up), new(0, up + size.Y), new(aside, size.Y / 2), new(-aside, size.Y / 2),
            new(size.X / 4, -up), new(-size.X / 4, -up), new(size.X / 4, up + size.Y), new(-size.X / 4, up + size.Y),
            new(size.X / 2, -up), new(-size.X / 2, -up), new(size.X / 2, up + size.Y), new(-size.X / 2, up + size.Y),
        ];
        // None is hidden at first, then no icon's middle; in the thick of a village a name lies wherever it can be read.
        for (int i = 0; i < 3 * tops.Length; i++)
        {
            var top = middle + tops[i % tops.Length];
            var area = new Rect(top.X - size.X / 2, top.Y - size.Y, size.X, size.Y);
            if (i < 2 * tops.Length && bindMap!.IsBadPlace(area, i < tops.Length ? Width * 0.35f : 0) || !bindMap!.TakeRoom(area))
                continue;
            text.Rect.AnchoredPosition = Edge.Turned(top, baseRotationZ * Maths.DegreesToRadians);
            return true;
        }
        return false;
    }

    private float Width => _rt.Width * medal.LocalScale.X;

    /// <summary>Nearer icons are one. Whoever looks as closely as he can sees all but those that lie upon each other.</summary>
    private float Apart => Width * (bindMap!.IsClosest ? 0.15f : 0.6f);

    internal static Vector2 Upright(Vector2 place) => Edge.Turned(place, -baseRotationZ * Maths.DegreesToRadians);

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
        // What has a name lies over what has none, and a task over both.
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

    /// <summary>Asks for news at once.</summary>
    public void ForcedUpdatePoiStatus()
    {
        poiStatusUpdate = poiStatusUpdateInterval;
        UpdatePoiStatus(true);
    }

    /// <summary>The border within which icons are seen.</summary>
    private static class Edge
    {
        /// <summary>Whether a place of the map is in sight. If not, it can be moved to the border.</summary>
        public static bool Holds(MapOverlayUI map, ref Vector2 place, bool sticks)
        {
            var settings = MapSettings.GetMapSettings(map.mapType);
            var source = map.edgeSource ?? map.MapRect;
            // The border stands upright while the map is turned.
            float turn = (map.MapRect.EulerAngles.Z - source.EulerAngles.Z) * Maths.DegreesToRadians;
            var seen = Turned(place, turn);
            float inset = settings.edgePadding - settings.extraViewPadding;
            if (map.isCircularMap)
            {
                float radius = MathF.Min(source.Width, source.Height) / 2;
                if (seen.LengthSquared() <= (radius - inset) * (radius - inset))
                    return true;
                if (sticks)
                    place = place.Length() > 1e-5f ? place / place.Length() * (radius - settings.edgePadding) : Vector2.Zero;
                return false;
            }
            float across = source.Width / 2 - inset, up = source.Height / 2 - inset;
            if (MathF.Abs(seen.X) <= across && MathF.Abs(seen.Y) <= up)
                return true;
            if (!sticks)
                return false;
            var way = seen.Length() > 1e-5f ? seen / seen.Length() : Vector2.Zero;
            seen = MathF.Abs(seen.X / across) > MathF.Abs(seen.Y / up)
                ? new(seen.X < 0 ? -across : across, up * way.Y)
                : new(across * way.X, seen.Y < 0 ? -up : up);
            place = Turned(seen, -turn);
            return false;
        }

        public static Vector2 Turned(Vector2 v, float angle)
        {
            if (angle == 0)
                return v;
            var (sin, cos) = MathF.SinCos(angle);
            return new(v.X * cos - v.Y * sin, v.X * sin + v.Y * cos);
        }
    }
}
