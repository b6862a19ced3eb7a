using System.Numerics;

namespace Game;

// The visible part of the map: zooming and panning.
public partial class MapOverlayUI : IDragHandler, IWheelHandler
{
    private const float wheelZoomSpeed = 0.2f;

    /// <summary>Fraction (0 to 1) of the view that can extend beyond the edge of the map. The center of the view always stays on the map.</summary>
    private const float overscroll = 0.5f;

    private float zoom;

    // Lower left corner and size of the visible part, relative to the map (0 to 1).
    private Vector2 uvPos, uvSize;
    private Vector2 dragStartUVPos, dragStartPointerLocal;
    private bool dragging;

    /// <summary>Not used by the game.</summary>
    public Vector2 ViewUvPos => uvPos;

    public Vector2 ViewUvSize => uvSize;

    public float Zoom => zoom;

    internal bool IsClosest => zoom >= Settings.maxZoom;

    public RectTransform MapRect => overlayImage.Rect;

    private Vector2 MapSize => Vector2.Max(new(MapRect.Width, MapRect.Height), Vector2.One);

    private Vector2 ViewSizeAt(float zoom) => new((widthOfMap > 0 ? MapRect.Width / widthOfMap : 1) / zoom);

    /// <summary>Returns where a position on the map (0 to 1) is drawn, relative to the center of the map's rectangle.</summary>
    public Vector2 ToMap(Vector2 uv) => MapSize * ((uv - uvPos) / Vector2.Max(uvSize, new(1e-6f)) - new Vector2(0.5f));

    public void CenterOnPlayer()
    {
        if (Baker is not { } baker || Hero is not { } hero)
            return;
        uvSize = ViewSizeAt(zoom);
        uvPos = baker.WorldToUV(hero.Transform.Position) - uvSize / 2;
        ApplyUvRect();
    }

    public void ChangeZoom(bool zoomIn)
    {
        float target = Math.Clamp(zoom * (zoomIn ? 1.2f : 0.8f), Settings.minZoom, Settings.maxZoom);
        if (IsMinimap)
        {
            zoom = target;
            CenterOnPlayer();
        }
        else
            ZoomAround(screenPoint: null, target);
        Preferences.SetFloat(Settings.zoomPrefKey, zoom);
    }

    private void ApplyUvRect()
    {
        uvPos = Vector2.Clamp(uvPos, -uvSize * overscroll, Vector2.One - uvSize + uvSize * overscroll);
        var part = new Vector4(uvPos, uvSize.X, uvSize.Y);
        overlayImage.Part = part;
        landImage?.Part = part;
        fogImage?.Part = FogOfWarManager.PartOver(uvPos, uvSize);
    }

    /// <param name="screenPoint">The point that stays in place while zooming. If it is null or not on the map, the center of the view stays in place.</param>
    private void ZoomAround(Vector2? screenPoint, float target)
    {
        target = Math.Clamp(target, Settings.minZoom, Settings.maxZoom);
        var pivot = new Vector2(0.5f);
        if (screenPoint is { } point && MapRect.ContainsScreenPoint(point))
            pivot = MapRect.FromScreen(point) / MapSize + new Vector2(0.5f);
        else
            dragging = false;
        zoom = target;
        var size = ViewSizeAt(zoom);
        uvPos += pivot * (uvSize - size);
        uvSize = size;
        ApplyUvRect();
        RestartDrag();
    }

    /// <summary>Continues a drag from the current view. Otherwise the map would jump if the player zooms while dragging.</summary>
    private void RestartDrag()
    {
        dragStartPointerLocal = MapRect.FromScreen(Pointer.Position);
        dragStartUVPos = uvPos;
    }

    private void HandlePinch()
    {
        if (Pointer.Touches is not [var first, var second] || !MapRect.ContainsScreenPoint(first.Position) || !MapRect.ContainsScreenPoint(second.Position))
            return;
        float oldDistance = Vector2.Distance(first.Position - first.Movement, second.Position - second.Movement);
        if (oldDistance <= 1e-4f)
            return;
        float factor = Math.Clamp(Vector2.Distance(first.Position, second.Position) / oldDistance, 0.5f, 2);
        ZoomAround((first.Position + second.Position) / 2, zoom * factor);
        Preferences.SetFloat(Settings.zoomPrefKey, zoom);
        if (IsMinimap)
            return;
        var middle = (first.Position + second.Position) / 2;
        uvPos -= uvSize * (MapRect.FromScreen(middle) - MapRect.FromScreen(middle - (first.Movement + second.Movement) / 2)) / MapSize;
        ApplyUvRect();
        RestartDrag();
    }

    void IWheelHandler.Wheeled(PointerEvent e)
    {
        if (Baker is null || MathF.Abs(e.Wheel.Y) < 0.001f)
            return;
        ZoomAround(IsMinimap ? null : e.Position, zoom * (1 + e.Wheel.Y * wheelZoomSpeed));
        Preferences.SetFloat(Settings.zoomPrefKey, zoom);
    }

    void IDragHandler.DragBegan(PointerEvent e)
    {
        if (IsMinimap)
            return;
        dragStartPointerLocal = MapRect.FromScreen(e.Position);
        dragStartUVPos = uvPos;
        dragging = true;
    }

    void IDragHandler.Dragged(PointerEvent e)
    {
        if (!dragging || Pointer.TouchCount > 1)
            return;
        uvPos = dragStartUVPos - (MapRect.FromScreen(e.Position) - dragStartPointerLocal) / MapSize * uvSize;
        ApplyUvRect();
    }

    void IDragHandler.DragEnded(PointerEvent e) => dragging = false;
}
