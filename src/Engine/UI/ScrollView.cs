using System.Numerics;

namespace Engine;

/// <summary>
/// Lets the player scroll through content that is larger than the view, and hides what is outside the view.
/// Belongs on the viewport; the content is the child named "Content".
/// Uses real time, so that it works while the game is stopped.
/// </summary>
public sealed class ScrollView : Component, IDragHandler, IPressHandler, IWheelHandler
{
    /// <summary>Share of the scrolling speed that remains one second after the release.</summary>
    private const float SpeedKeptPerSecond = 0.08f;
    private const float WheelStep = 140;
    private Vector2 lastPosition = new(float.NaN);
    private Vector2 dragStart, contentStart, laidOutSizes;
    private bool dragging;

    /// <summary>
    /// The view that the current drag moves, or null if there is none. If a row inside a list is dragged in the list's direction, this is the list.
    /// </summary>
    private ScrollView? draggedView;

    public RectTransform Content { get; set; } = null!;

    public bool Horizontal { get; set; }

    public bool Vertical { get; set; } = true;

    /// <summary>Whether the content continues to scroll after it has been released.</summary>
    public bool Inertia { get; set; } = true;

    /// <summary>Raised when the position has changed. Argument: the new position.</summary>
    public Signal<Vector2> Changed { get; set; } = new();

    /// <summary>Scrolling speed in units per second.</summary>
    [NotAuthored]
    public Vector2 Velocity { get; set; }

    public RectTransform Viewport => (RectTransform)Transform;

    /// <summary>Scroll position from 0 (left or bottom) to 1 (right or top). Values outside this range are clamped. Setting it stops the scrolling.</summary>
    [NotAuthored]
    public Vector2 Position
    {
        get => new(HorizontalPosition, VerticalPosition);
        set
        {
            HorizontalPosition = value.X;
            VerticalPosition = value.Y;
        }
    }

    [NotAuthored]
    public float HorizontalPosition
    {
        get
        {
            var (low, high) = Range(0);
            return high <= low ? 0 : Math.Clamp((high - ContentMin.X) / (high - low), 0, 1);
        }
        set
        {
            var (low, high) = Range(0);
            MoveContent(new(high - Math.Clamp(value, 0, 1) * (high - low) - ContentMin.X, 0));
            Stop();
        }
    }

    [NotAuthored]
    public float VerticalPosition
    {
        get
        {
            var (low, high) = Range(1);
            return high <= low ? 1 : Math.Clamp((high - ContentMin.Y) / (high - low), 0, 1);
        }
        set
        {
            var (low, high) = Range(1);
            MoveContent(new(0, high - Math.Clamp(value, 0, 1) * (high - low) - ContentMin.Y));
            Stop();
        }
    }

    public void Stop() => Velocity = default;

    /// <summary>Scrolls to a rectangle in the content and centers it if possible.</summary>
    public void ShowItem(RectTransform item)
    {
        var local = Viewport.InversePoint(item.Point(new(item.Area.Center, 0)));
        var target = Viewport.Area.Center - new Vector2(local.X, local.Y);
        var min = ContentMin + new Vector2(Horizontal ? target.X : 0, Vertical ? target.Y : 0);
        MoveContent(Clamped(min) - ContentMin);
        Stop();
    }

    /// <summary>Lower left corner of the content in the viewport's local coordinates.</summary>
    private Vector2 ContentMin
    {
        get
        {
            var corner = Content.Area.Min * new Vector2(Content.LocalScale.X, Content.LocalScale.Y);
            var position = Content.LocalPosition;
            return new Vector2(position.X, position.Y) + corner;
        }
    }

    private ScrollView? OuterView => Transform.Parent?.Object.GetInParents<ScrollView>();

    private Vector2 ContentSize => Content.Size * new Vector2(Content.LocalScale.X, Content.LocalScale.Y);

    /// <summary>Returns the lowest and highest allowed position of the content's lower left corner on an axis.</summary>
    private (float Low, float High) Range(int axis)
    {
        var area = Viewport.Area;
        float view = axis == 0 ? area.Width : area.Height, content = axis == 0 ? ContentSize.X : ContentSize.Y, start = axis == 0 ? area.X : area.Y;
        if (content > view)
            return (start + view - content, start);
        // Content that fits into the view stays at the top left.
        float rest = axis == 0 ? start : start + view - content;
        return (rest, rest);
    }

    private Vector2 Clamped(Vector2 min)
    {
        var (lowX, highX) = Range(0);
        var (lowY, highY) = Range(1);
        return new(Horizontal ? Math.Clamp(min.X, lowX, highX) : min.X, Vertical ? Math.Clamp(min.Y, lowY, highY) : min.Y);
    }

    private void MoveContent(Vector2 by)
    {
        if (by != default)
            Content.AnchoredPosition += by;
    }

    void IPressHandler.Pressed(PointerEvent e) => Stop();

    void IDragHandler.DragBegan(PointerEvent e)
    {
        if (!Enabled)
            return;
        var distance = Vector2.Abs(e.Position - e.PressPosition);
        bool isAcross = Horizontal != Vertical && Horizontal != distance.X > distance.Y;
        draggedView = isAcross ? OuterView ?? this : this;
        draggedView.BeginDrag(e);
    }

    void IDragHandler.Dragged(PointerEvent e) => draggedView?.Follow(e);

    void IDragHandler.DragEnded(PointerEvent e) => Release();

    private void BeginDrag(PointerEvent e)
    {
        dragging = true;
        dragStart = Viewport.FromScreen(e.Position);
        contentStart = ContentMin;
        Stop();
    }

    private void Follow(PointerEvent e)
    {
        if (!dragging || !Enabled)
            return;
        var target = contentStart + Viewport.FromScreen(e.Position) - dragStart;
        target = new(Horizontal ? target.X : ContentMin.X, Vertical ? target.Y : ContentMin.Y);
        var over = target - Clamped(target);
        // The further the content is pulled beyond its end, the less it follows the pointer.
        target -= new Vector2(Stretched(over.X, Viewport.Width), Stretched(over.Y, Viewport.Height));
        var before = ContentMin;
        MoveContent(target - before);
        if (Time.RealStep > 0)
            Velocity = Vector2.Lerp(Velocity, (target - before) / Time.RealStep, 0.5f);

        static float Stretched(float overshoot, float viewLength) =>
            overshoot - MathF.Sign(overshoot) * (1 - 1 / (MathF.Abs(overshoot) * 0.55f / MathF.Max(viewLength, 1) + 1)) * viewLength;
    }

    private void Release()
    {
        if (draggedView is not { } view)
            return;
        draggedView = null;
        view.dragging = false;
        if (!view.Inertia)
            view.Stop();
    }

    /// <summary>A row that only scrolls sideways leaves the mouse wheel to the list that contains it.</summary>
    bool ITouchHandler.Wants(TouchKind kind) => kind != TouchKind.Wheel || Vertical || OuterView is null;

    void IWheelHandler.Wheeled(PointerEvent e)
    {
        if (!Enabled)
            return;
        var direction = Vertical ? new Vector2(0, -e.Wheel.Y) : new Vector2(e.Wheel.Y, 0);
        Stop();
        MoveContent(Clamped(ContentMin + direction * WheelStep) - ContentMin);
    }

    protected override void Authored()
    {
        if (Get<Mask>() is null)
            Object.Add<Mask>();
        // The player can also drag the space between the items.
        if (Get<Graphic>() is null)
            Object.Add<TouchArea>();
        if (Content.Alive() && !Content.IsChildOf(Transform))
            Log.Error($"{Object.Name}: The content \"{Content.Object.Name}\" must be inside the ScrollView. Otherwise dragging it won't scroll.");
    }

    protected internal override List<ScrollView> ActiveList => UiLayout.ScrollViews;

    protected override void Deactivated()
    {
        Release();
        dragging = false;
    }

    /// <summary>If the content or the view has changed size, clamps the scroll position before the frame is drawn.</summary>
    internal void AfterLayout()
    {
        if (!Content.Alive())
            return;
        var sizes = ContentSize - Viewport.Size;
        if (sizes == laidOutSizes)
            return;
        laidOutSizes = sizes;
        if (!dragging)
            MoveContent(Clamped(ContentMin) - ContentMin);
    }

    protected override void LateFrame()
    {
        if (!Content.Alive())
            return;
        if (!dragging)
            Settle(Time.RealStep);
        // If the pointer stops before it is released, the content must not continue to scroll.
        else if (Pointer.Movement == default)
            Velocity /= 2;
        var position = Position;
        if (position == lastPosition)
            return;
        bool first = float.IsNaN(lastPosition.X);
        lastPosition = position;
        if (!first)
            Changed.Raise(this, position);
    }

    private void Settle(float step)
    {
        var min = ContentMin;
        if (Velocity != default)
        {
            min += Velocity * step;
            Velocity *= MathF.Pow(SpeedKeptPerSecond, step);
            if (Velocity.LengthSquared() < 25)
                Stop();
        }
        var clamped = Clamped(min);
        if (clamped != min)
        {
            Velocity = new(clamped.X != min.X ? 0 : Velocity.X, clamped.Y != min.Y ? 0 : Velocity.Y);
            min = Vector2.Lerp(min, clamped, 1 - MathF.Exp(-14 * step));
            if (Vector2.DistanceSquared(min, clamped) < 0.1f)
                min = clamped;
        }
        MoveContent(min - ContentMin);
    }
}
