using System.Numerics;

namespace Game;

/// <summary>Shows part of a larger area. The player can drag it, and zoom with a slider or the mouse wheel.</summary>
public class PanZoomViewport : Component
{
    /// <summary>Maximum distance of the content from the origin along each axis.</summary>
    private const float MaxCoordinate = 1e7f;
    private const double ClickSuppressSeconds = 0.1;

    /// <summary>The visible area. Defaults to this object.</summary>
    public RectTransform Viewport = null!;

    /// <summary>The object that is moved and scaled. Its pivot and anchor must be centered.</summary>
    public RectTransform Content = null!;
    public Slider? ZoomSlider;
    public float MinZoom = 0.4f, MaxZoom = 2.5f, DefaultZoom = 1.5f;

    /// <summary>Whether the content keeps moving after a drag.</summary>
    public bool EnablePanInertia = true;

    /// <summary>Fraction (0 to 1) of the speed that remains after 1/60 of a second.</summary>
    public float InertiaDamping = 0.9f;
    public float DragSensitivity = 1;

    /// <summary>The area that can be shown, in the content's units. <see cref="BoundsPadding"/> is added on each side.</summary>
    [NotAuthored] public Rect ContentBounds = new(-2000, -2000, 4000, 4000);
    public Vector2 BoundsPadding = new(100);
    public float SnapDuration = 0.4f;
    public Ease SnapEase = Ease.InOutSine;
    public bool ApplyDefaultZoomOnEnable = true;

    /// <summary>The window that contains the tree. While its list of perks is scrolling, the content can't be moved.</summary>
    [NotAuthored] public SkillTreeView? skillTreeView;

    private bool isDragging, hasMoved, wasHeld;
    private Vector2 lastPoint, velocity;
    private double clicksIgnoredUntil;
    private Tween snap;
    private Rect lastArea;

    /// <summary>Raised when the visible part may have changed.</summary>
    public Event OnViewChanged = new();

    public float Zoom { get; private set; } = 1;

    /// <summary>Whether a drag has just ended, so that releasing the pointer isn't a click.</summary>
    public bool ShouldSuppressUIClick => Time.RealNow < clicksIgnoredUntil;

    private float SafeZoom => MathF.Max(Zoom, 0.000001f);

    /// <summary>Whether the pointer is over the visible area, and no other window covers it there.</summary>
    private bool IsPointedAt => Viewport.ContainsScreenPoint(Pointer.Position)
        && Pointer.PartAt(Pointer.Position)?.Transform.IsChildOf(skillTreeView?.Transform ?? Transform) != false;

    public Vector2 ContentToViewportPoint(Vector2 contentPoint) => contentPoint * Zoom + Content.AnchoredPosition;

    /// <summary>Returns the visible part of the content, in the content's units.</summary>
    public Rect GetVisibleContentRect()
    {
        var area = Viewport.Area;
        var from = (area.Min - Content.AnchoredPosition) / SafeZoom;
        return new(from.X, from.Y, area.Width / SafeZoom, area.Height / SafeZoom);
    }

    public void SetContentBounds(Rect contentBounds)
    {
        ContentBounds = contentBounds;
        ClampToBounds();
        OnViewChanged.Raise();
    }

    /// <param name="focalViewport">The point in the viewport that doesn't move. Null: the center.</param>
    public void SetZoomImmediate(float targetZoom, Vector2? focalViewport = null)
    {
        float zoom = Math.Clamp(targetZoom, MinZoom, MaxZoom), kept = 1 - zoom / SafeZoom;
        var position = Content.AnchoredPosition;
        Zoom = zoom;
        Content.LocalScale = new(zoom, zoom, 1);
        SetPosition(position + kept * ((focalViewport ?? Viewport.Area.Center) - position));
        ClampToBounds();
        ZoomSlider?.SetSilently(zoom);
        OnViewChanged.Raise();
    }

    /// <summary>Smoothly centers a point, as far as the bounds allow.</summary>
    public void SnapToContentPoint(Vector2 contentPoint)
    {
        snap.Stop();
        var from = Content.AnchoredPosition;
        var to = ClampPosition(Viewport.Area.Center - contentPoint * Zoom);
        snap = Tweens.Progress(this, SnapDuration, progress =>
        {
            SetPosition(Vector2.Lerp(from, to, Math.Clamp(progress, 0, 1)));
            ClampToBounds();
            OnViewChanged.Raise();
        }).Ease(SnapEase);
    }

    protected override void Created()
    {
        Viewport ??= (RectTransform)Transform;
        Content.LocalScale = new(Zoom, Zoom, 1);
    }

    protected override void Activated()
    {
        if (ZoomSlider is { } slider)
        {
            slider.Min = MinZoom;
            slider.Max = MaxZoom;
            slider.WholeNumbers = false;
            slider.Changed.Add(ZoomBySlider);
        }
        SetZoomImmediate(ApplyDefaultZoomOnEnable ? DefaultZoom : Zoom);
    }

    protected override void Deactivated() => ZoomSlider?.Changed.Remove(ZoomBySlider);

    private void ZoomBySlider(float zoom) => SetZoomImmediate(zoom);

    protected override void Frame()
    {
        // More or less of the content is visible if a panel next to it was closed or opened, or if the player has resized the game window.
        if (Viewport.Area != lastArea)
        {
            lastArea = Viewport.Area;
            ClampToBounds();
            OnViewChanged.Raise();
        }
        if (skillTreeView?.GetScrollRect()?.Velocity.Length() > 0.01f)
        {
            isDragging = hasMoved = false;
            velocity = Vector2.Zero;
            return;
        }
        if (ST.UIManager.charStatsWindowOpen)
            return;
        HandleDrag();
        if (Pointer.Wheel.Y != 0 && IsPointedAt)
            SetZoomImmediate(Zoom * MathF.Pow(1.1f, Pointer.Wheel.Y), Viewport.FromScreen(Pointer.Position));
        if (isDragging || !EnablePanInertia || velocity.LengthSquared() < 1e-10f)
            return;
        MoveBy(velocity * Time.RealStep);
        velocity *= MathF.Pow(InertiaDamping, Time.RealStep * 60);
        if (velocity.LengthSquared() < 0.0001f)
            velocity = Vector2.Zero;
        OnViewChanged.Raise();
    }

    private void HandleDrag()
    {
        if (ZoomSlider?.IsPressed == true || !Pointer.IsHeld)
        {
            if (isDragging && hasMoved)
                clicksIgnoredUntil = Time.RealNow + ClickSuppressSeconds;
            isDragging = false;
            wasHeld = Pointer.IsHeld;
            return;
        }
        var point = Viewport.FromScreen(Pointer.Position);
        // After a click, a press in the same place isn't reported, because it could belong to a double click.
        bool isPressed = Pointer.WasPressed || !wasHeld;
        wasHeld = true;
        if (isPressed && IsPointedAt)
        {
            isDragging = true;
            hasMoved = false;
            velocity = Vector2.Zero;
            lastPoint = point;
            snap.Stop();
        }
        if (!isDragging)
            return;
        var step = (point - lastPoint) * DragSensitivity;
        lastPoint = point;
        hasMoved |= step.LengthSquared() > 0.5f;
        velocity = step / MathF.Max(Time.RealStep, 0.0001f);
        if (step == Vector2.Zero)
            return;
        MoveBy(step);
        OnViewChanged.Raise();
    }

    /// <summary>Moves the content. If it reaches its bounds, it stops moving along that axis.</summary>
    private void MoveBy(Vector2 step)
    {
        SetPosition(Content.AnchoredPosition + step);
        var (x, y) = ClampToBounds();
        velocity = new(x ? 0 : velocity.X, y ? 0 : velocity.Y);
    }

    private (bool X, bool Y) ClampToBounds()
    {
        var visible = GetVisibleContentRect();
        Vector2 boundsMin = ContentBounds.Min - BoundsPadding, boundsMax = ContentBounds.Max + BoundsPadding;
        float moveX = Axis(visible.Min.X, visible.Max.X, boundsMin.X, boundsMax.X), moveY = Axis(visible.Min.Y, visible.Max.Y, boundsMin.Y, boundsMax.Y);
        if (moveX != 0 || moveY != 0)
            SetPosition(Content.AnchoredPosition + new Vector2(moveX, moveY));
        return (moveX != 0, moveY != 0);

        // Content that is smaller than the viewport is centered.
        float Axis(float from, float to, float min, float max) =>
            to - from > max - min ? ((from + to) / 2 - (min + max) / 2) * Zoom
            : from < min ? (from - min) * Zoom
            : to > max ? (to - max) * Zoom
            : 0;
    }

    private void SetPosition(Vector2 position) => Content.AnchoredPosition = ClampPosition(position);

    private static Vector2 ClampPosition(Vector2 position) =>
        float.IsFinite(position.X) && float.IsFinite(position.Y) ? Vector2.Clamp(position, new(-MaxCoordinate), new(MaxCoordinate)) : Vector2.Zero;
}
