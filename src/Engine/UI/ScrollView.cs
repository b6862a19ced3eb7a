using System.Numerics;

namespace Engine;

/// <summary>
/// A window onto larger content. Stands on the viewport; the content is the rectangle named "Content" below it.
/// Moves on real time, so that it works while the game stands still.
/// </summary>
public sealed class ScrollView : Component, IDragHandler, IPressHandler, IWheelHandler
{
    /// <summary>Part of the speed that is left after a second of gliding.</summary>
    private const float Glide = 0.08f;
    private const float WheelStep = 140;
    private Vector2 lastPosition = new(float.NaN);
    private Vector2 dragStart, contentStart, laidOutSizes;
    private bool dragging;

    /// <summary>What the finger moves: a row in a list leaves movements across it to the list.</summary>
    private ScrollView? moved;

    public RectTransform Content { get; set; } = null!;

    public bool Horizontal { get; set; }

    public bool Vertical { get; set; } = true;

    /// <summary>Glides on after the finger has left.</summary>
    public bool Inertia { get; set; } = true;

    /// <summary>Content may be pulled over its ends and springs back.</summary>
    public bool Elastic { get; set; } = true;

    /// <summary>Runs when the position has changed, with the new one.</summary>
    public Signal<Vector2> Changed { get; set; } = new();

    /// <summary>In units a second.</summary>
    [NotAuthored]
    public Vector2 Velocity { get; set; }

    public RectTransform Viewport => (RectTransform)Transform;

    /// <summary>0 = left and bottom, 1 = right and top. Values outside are held to the ends.</summary>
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
        }
    }

    public void Stop() => Velocity = default;

    /// <summary>Moves so that a rectangle of the content stands in the view, in the middle if possible.</summary>
    public void ShowItem(RectTransform item)
    {
        var local = Viewport.InversePoint(item.Point(new(item.Area.Center, 0)));
        var wish = Viewport.Area.Center - new Vector2(local.X, local.Y);
        var min = ContentMin + new Vector2(Horizontal ? wish.X : 0, Vertical ? wish.Y : 0);
        MoveContent(Held(min) - ContentMin);
        Stop();
    }

    /// <summary>Lower left corner of the content in the viewport's space.</summary>
    private Vector2 ContentMin
    {
        get
        {
            var corner = Content.Area.Min * new Vector2(Content.LocalScale.X, Content.LocalScale.Y);
            var place = Content.LocalPosition;
            return new Vector2(place.X, place.Y) + corner;
        }
    }

    private ScrollView? Around => Transform.Parent?.Object.GetInParents<ScrollView>();

    private Vector2 ContentSize => Content.Size * new Vector2(Content.LocalScale.X, Content.LocalScale.Y);

    /// <summary>Where the content's lower left corner may be on an axis: at the far end and at the near one.</summary>
    private (float Low, float High) Range(int axis)
    {
        var area = Viewport.Area;
        float view = axis == 0 ? area.Width : area.Height, content = axis == 0 ? ContentSize.X : ContentSize.Y, start = axis == 0 ? area.X : area.Y;
        if (content > view)
            return (start + view - content, start);
        // Short content rests at the left and at the top.
        float rest = axis == 0 ? start : start + view - content;
        return (rest, rest);
    }

    private Vector2 Held(Vector2 min)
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
        var way = Vector2.Abs(e.Position - e.PressPosition);
        bool isAcross = Horizontal != Vertical && Horizontal != way.X > way.Y;
        moved = isAcross ? Around ?? this : this;
        moved.Take(e);
    }

    void IDragHandler.Dragged(PointerEvent e) => moved?.Follow(e);

    void IDragHandler.DragEnded(PointerEvent e) => LetGo();

    private void Take(PointerEvent e)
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
        var wish = contentStart + Viewport.FromScreen(e.Position) - dragStart;
        wish = new(Horizontal ? wish.X : ContentMin.X, Vertical ? wish.Y : ContentMin.Y);
        var over = wish - Held(wish);
        // The further it is pulled over the end, the less it follows.
        wish -= Elastic ? new Vector2(Stretched(over.X, Viewport.Width), Stretched(over.Y, Viewport.Height)) : over;
        var before = ContentMin;
        MoveContent(wish - before);
        if (Time.RealStep > 0)
            Velocity = Vector2.Lerp(Velocity, (wish - before) / Time.RealStep, 0.5f);

        static float Stretched(float over, float view) => over - MathF.Sign(over) * (1 - 1 / (MathF.Abs(over) * 0.55f / MathF.Max(view, 1) + 1)) * view;
    }

    private void LetGo()
    {
        if (moved is not { } view)
            return;
        moved = null;
        view.dragging = false;
        if (!view.Inertia)
            view.Stop();
    }

    /// <summary>The wheel turns the page, also over a row in it.</summary>
    bool ITouchHandler.Wants(TouchKind kind) => kind != TouchKind.Wheel || Vertical || Around is null;

    void IWheelHandler.Wheeled(PointerEvent e)
    {
        if (!Enabled)
            return;
        var turn = Vertical ? new Vector2(0, -e.Wheel.Y) : new Vector2(e.Wheel.Y, 0);
        Stop();
        MoveContent(Held(ContentMin + turn * WheelStep) - ContentMin);
    }

    protected override void Authored()
    {
        if (Content.Alive() && !Content.IsChildOf(Transform))
            Log.Error($"{Object.Name}: the content \"{Content.Object.Name}\" has to lie below the ScrollView, or touches on it scroll nothing.");
    }

    protected override void Activated() => UiLayout.ScrollViews.Add(this);

    protected override void Deactivated()
    {
        LetGo();
        dragging = false;
        UiLayout.ScrollViews.Remove(this);
    }

    /// <summary>Content that has grown or shrunk is held to the ends at once, before it is seen.</summary>
    internal void AfterLayout()
    {
        if (!Content.Alive())
            return;
        var sizes = ContentSize - Viewport.Size;
        if (sizes == laidOutSizes)
            return;
        laidOutSizes = sizes;
        if (!dragging)
            MoveContent(Held(ContentMin) - ContentMin);
    }

    protected override void LateFrame()
    {
        if (!Content.Alive())
            return;
        if (!dragging)
            Settle(Time.RealStep);
        // A finger that rests before it lets go flings nothing.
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
            Velocity *= MathF.Pow(Glide, step);
            if (Velocity.LengthSquared() < 25)
                Stop();
        }
        var held = Held(min);
        if (held != min)
        {
            Velocity = new(held.X != min.X ? 0 : Velocity.X, held.Y != min.Y ? 0 : Velocity.Y);
            min = Elastic ? Vector2.Lerp(min, held, 1 - MathF.Exp(-14 * step)) : held;
            if (Vector2.DistanceSquared(min, held) < 0.1f)
                min = held;
        }
        MoveContent(min - ContentMin);
    }
}
