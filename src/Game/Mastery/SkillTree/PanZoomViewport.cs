using System.Numerics;

namespace Game;

/// <summary>A window over something larger, which the finger pans and a slider zooms.</summary>
public partial class PanZoomViewport : Component
{
    /// <summary>Positions are kept within this, whatever is asked for.</summary>
    private const float Farthest = 1e7f;
    private const double ClickSuppressSeconds = 0.1;

    /// <summary>The visible window; its own rectangle when there is none.</summary>
    public RectTransform Viewport = null!;

    /// <summary>What is moved and scaled; its pivot and anchor are its parent's middle.</summary>
    public RectTransform Content = null!;
    public Slider? ZoomSlider;
    public float MinZoom = 0.4f, MaxZoom = 2.5f, DefaultZoom = 1.5f;

    /// <summary>Goes on gliding after a drag.</summary>
    public bool EnablePanInertia = true;

    /// <summary>What is left of the speed after a 60th of a second.</summary>
    public float InertiaDamping = 0.9f;
    public float DragSensitivity = 1;

    /// <summary>The area that may be shown, in the content's own units, and the margin around it.</summary>
    [NotAuthored] public Rect ContentBounds = new(-2000, -2000, 4000, 4000);
    public Vector2 BoundsPadding = new(100);
    public float SnapDuration = 0.4f;
    public Ease SnapEase = Ease.InOutSine;
    public bool ApplyDefaultZoomOnEnable = true;

    /// <summary>While its list of perks scrolls, the content stays where it is.</summary>
    [NotAuthored] public SkillTreeView? skillTreeView;

    private bool isDragging, hasMoved;
    private Vector2 lastPoint, velocity;
    private double clicksFrom;
    private Tween snap;

    /// <summary>After every change of place or zoom.</summary>
    public event Action? OnViewChanged;

    public float Zoom { get; private set; } = 1;

    /// <summary>A pan has just ended: that was no tap.</summary>
    public bool ShouldSuppressUIClick => Time.RealNow < clicksFrom;

    private float SafeZoom => MathF.Max(Zoom, 0.000001f);

    public Vector2 ContentToViewportPoint(Vector2 contentPoint) => contentPoint * Zoom + Content.AnchoredPosition;

    /// <summary>The part of the content that is seen, in its own units.</summary>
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
        OnViewChanged?.Invoke();
    }

    /// <param name="focalViewport">What is shown there stays there; the middle when none is given.</param>
    public void SetZoomImmediate(float targetZoom, Vector2? focalViewport = null)
    {
        float zoom = Math.Clamp(targetZoom, MinZoom, MaxZoom), kept = 1 - zoom / SafeZoom;
        var place = Content.AnchoredPosition;
        Zoom = zoom;
        Content.LocalScale = new(zoom, zoom, 1);
        Place(place + kept * ((focalViewport ?? Viewport.Area.Center) - place));
        ClampToBounds();
        ZoomSlider?.SetSilently(zoom);
        OnViewChanged?.Invoke();
    }

    /// <summary>Glides until the point is in the middle, or as near as the bounds allow.</summary>
    public void SnapToContentPoint(Vector2 contentPoint)
    {
        snap.Stop();
        var from = Content.AnchoredPosition;
        var to = Within(Viewport.Area.Center - contentPoint * Zoom);
        snap = Tweens.Share(this, SnapDuration, share =>
        {
            Place(Vector2.Lerp(from, to, Math.Clamp(share, 0, 1)));
            ClampToBounds();
            OnViewChanged?.Invoke();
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
            (slider.Min, slider.Max, slider.WholeNumbers) = (MinZoom, MaxZoom, false);
            slider.Changed.Add(ZoomBySlider);
        }
        SetZoomImmediate(ApplyDefaultZoomOnEnable ? DefaultZoom : Zoom);
    }

    protected override void Deactivated() => ZoomSlider?.Changed.Remove(ZoomBySlider);

    private void ZoomBySlider(float zoom) => SetZoomImmediate(zoom);

    protected override void Frame()
    {
        if (skillTreeView?.GetScrollRect()?.Velocity.Length() > 0.01f)
        {
            isDragging = hasMoved = false;
            velocity = Vector2.Zero;
            return;
        }
        if (ST.UIManager.charStatsWindowOpen)
            return;
        FollowFinger();
        if (Pointer.Wheel.Y != 0 && Viewport.ContainsScreenPoint(Pointer.Position))
            SetZoomImmediate(Zoom * MathF.Pow(1.1f, Pointer.Wheel.Y), Viewport.FromScreen(Pointer.Position));
        if (isDragging || !EnablePanInertia || velocity.LengthSquared() < 1e-10f)
            return;
        MoveBy(velocity * Time.RealStep);
        velocity *= MathF.Pow(InertiaDamping, Time.RealStep * 60);
        if (velocity.LengthSquared() < 0.0001f)
            velocity = Vector2.Zero;
        OnViewChanged?.Invoke();
    }

    private void FollowFinger()
    {
        if (ZoomSlider?.IsPressed == true || !Pointer.IsHeld)
        {
            if (isDragging && hasMoved)
                clicksFrom = Time.RealNow + ClickSuppressSeconds;
            isDragging = false;
            return;
        }
        var point = Viewport.FromScreen(Pointer.Position);
        if (Pointer.WasPressed && Viewport.Area.Contains(point))
        {
            (isDragging, hasMoved, velocity, lastPoint) = (true, false, Vector2.Zero, point);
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
        OnViewChanged?.Invoke();
    }

    /// <summary>Where the content meets its bounds, the glide ends on that axis.</summary>
    private void MoveBy(Vector2 step)
    {
        Place(Content.AnchoredPosition + step);
        var (x, y) = ClampToBounds();
        velocity = new(x ? 0 : velocity.X, y ? 0 : velocity.Y);
    }

    private (bool X, bool Y) ClampToBounds()
    {
        var seen = GetVisibleContentRect();
        Vector2 least = ContentBounds.Min - BoundsPadding, most = ContentBounds.Max + BoundsPadding;
        float moveX = Axis(seen.Min.X, seen.Max.X, least.X, most.X), moveY = Axis(seen.Min.Y, seen.Max.Y, least.Y, most.Y);
        if (moveX != 0 || moveY != 0)
            Place(Content.AnchoredPosition + new Vector2(moveX, moveY));
        return (moveX != 0, moveY != 0);

        // What is smaller than the window stands in its middle.
        float Axis(float from, float to, float min, float max) =>
            to - from > max - min ? ((from + to) / 2 - (min + max) / 2) * Zoom
            : from < min ? (from - min) * Zoom
            : to > max ? (to - max) * Zoom
            : 0;
    }

    private void Place(Vector2 position) => Content.AnchoredPosition = Within(position);

    private static Vector2 Within(Vector2 position) =>
        float.IsFinite(position.X) && float.IsFinite(position.Y) ? Vector2.Clamp(position, new(-Farthest), new(Farthest)) : Vector2.Zero;
}
