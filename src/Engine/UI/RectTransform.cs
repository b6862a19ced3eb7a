using System.Numerics;

namespace Engine;

/// <summary>Predefined anchors, each with a matching pivot.</summary>
public enum Anchor : byte
{
    Center,
    TopLeft,
    Top,
    TopRight,
    Left,
    Right,
    BottomLeft,
    Bottom,
    BottomRight,

    /// <summary>As wide as the parent, at its top edge.</summary>
    StretchTop,
    StretchMiddle,
    StretchBottom,

    /// <summary>As high as the parent, at its left edge.</summary>
    StretchLeft,
    StretchCenter,
    StretchRight,

    /// <summary>As large as the parent.</summary>
    Fill,
}

/// <summary>Position and size of a rectangle in its parent. For <c>Units</c>, see <see cref="WideLayout.Units"/>.</summary>
internal readonly record struct RectPlace(Vector2 AnchorMin, Vector2 AnchorMax, Vector2 At, Vector2 Size, float Units)
{
    /// <summary>Combines this vertical position and height with the horizontal position and width of another.</summary>
    public RectPlace Across(RectPlace other) => new(
        AnchorMin with { X = other.AnchorMin.X }, AnchorMax with { X = other.AnchorMax.X },
        At with { X = other.At.X }, Size with { X = other.Size.X }, other.Units);
}

/// <summary>
/// A rectangle of the UI. Its anchors are two points in the parent's rectangle, from 0 to 1 on each axis.
/// On an axis where they are equal, the rectangle has a fixed size. Where they differ, it stretches with the parent.
/// A portrait window is about 1080 × 1920 units in size, and y points up.
/// </summary>
public sealed class RectTransform : Transform
{
    [Authored] private Vector2 anchorMin = new(0.5f);
    [Authored] private Vector2 anchorMax = new(0.5f);
    [Authored] private Vector2 pivot = new(0.5f);
    [Authored] private Vector2 place;
    /// <summary>Size in units. On a stretched axis, it is added to the distance between the anchors.</summary>
    [Authored] private Vector2 size = new(100);
    [Authored] private float widest, opened, units;
    private float neededHeight;
    [Authored] private float depth;
    private Vector2 fullSize;
    private bool sizeIsKnown;
    private float sinkDepth;
    internal LayoutGroup? Group;
    internal SizeFitter? Fitter;
    internal bool LayoutIsDue;

    public Vector2 AnchorMin
    {
        get => anchorMin;
        set => Set(ref anchorMin, value);
    }

    public Vector2 AnchorMax
    {
        get => anchorMax;
        set => Set(ref anchorMax, value);
    }

    /// <summary>The point of the rectangle (0 to 1 on each axis) that its position refers to, and around which it is rotated and scaled.</summary>
    public Vector2 Pivot
    {
        get => pivot;
        set => Set(ref pivot, value);
    }

    /// <summary>Sets the anchors and the pivot. In templates, write it before the size, because it resets the size of stretched axes.</summary>
    public Anchor Anchor
    {
        set
        {
            (anchorMin, anchorMax, pivot) = value switch
            {
                Anchor.TopLeft => Point(0, 1),
                Anchor.Top => Point(0.5f, 1),
                Anchor.TopRight => Point(1, 1),
                Anchor.Left => Point(0, 0.5f),
                Anchor.Right => Point(1, 0.5f),
                Anchor.BottomLeft => Point(0, 0),
                Anchor.Bottom => Point(0.5f, 0),
                Anchor.BottomRight => Point(1, 0),
                Anchor.StretchTop => (new(0, 1), new(1, 1), new(0.5f, 1)),
                Anchor.StretchMiddle => (new(0, 0.5f), new(1, 0.5f), new(0.5f, 0.5f)),
                Anchor.StretchBottom => (new(0, 0), new(1, 0), new(0.5f, 0)),
                Anchor.StretchLeft => (new(0, 0), new(0, 1), new(0, 0.5f)),
                Anchor.StretchCenter => (new(0.5f, 0), new(0.5f, 1), new(0.5f, 0.5f)),
                Anchor.StretchRight => (new(1, 0), new(1, 1), new(1, 0.5f)),
                Anchor.Fill => (new(0, 0), new(1, 1), new(0.5f, 0.5f)),
                _ => Point(0.5f, 0.5f),
            };
            // Stretched axes start without extra size, so that anchor="Fill" is enough to fill the parent.
            size = new(anchorMin.X != anchorMax.X ? 0 : size.X, anchorMin.Y != anchorMax.Y ? 0 : size.Y);
            Resized();

            static (Vector2, Vector2, Vector2) Point(float x, float y) => (new(x, y), new(x, y), new(x, y));
        }
        get => anchorMin == anchorMax ? Anchor.Center : Anchor.Fill;
    }

    /// <summary>Position of the pivot relative to the anchors.</summary>
    public Vector2 AnchoredPosition
    {
        get => place;
        set
        {
            if (place == value)
                return;
            place = value;
            Touch();
        }
    }

    /// <summary>Short name for <see cref="AnchoredPosition"/> in templates.</summary>
    public Vector2 At
    {
        get => place;
        set => AnchoredPosition = value;
    }

    /// <summary>Actual size in units. Setting it keeps the anchors.</summary>
    [NotAuthored]
    public Vector2 Size
    {
        get
        {
            if (sizeIsKnown)
                return fullSize;
            fullSize = size + Stretch;
            if (widest > 0)
                fullSize.X = MathF.Min(fullSize.X, opened > 0 && Canvas.IsWide ? opened : widest);
            sizeIsKnown = Object.IsLive;
            return fullSize;
        }
        set => ExtraSize = value - Stretch;
    }

    /// <summary>Distance between the anchors, in units of this rectangle.</summary>
    private Vector2 Stretch => anchorMin != anchorMax && Parent is RectTransform parent ? parent.Size / FitScale * (anchorMax - anchorMin) : default;

    /// <summary>Height in units that the rectangle needs. If its parent is lower, the rectangle is scaled down as a whole. 0 to never scale it.</summary>
    [NotAuthored]
    public float NeededHeight
    {
        get => neededHeight;
        set
        {
            if (neededHeight == value)
                return;
            neededHeight = value;
            Resized();
        }
    }

    private float FitScale
    {
        get
        {
            if (units <= 0 && neededHeight <= 0)
                return 1;
            if (Parent is not RectTransform { Size: { X: > 0, Y: > 0 } space })
                return 1;
            return units > 0 ? space.X * (anchorMax.X - anchorMin.X) / units : MathF.Min(1, space.Y / neededHeight);
        }
    }

    private protected override Vector3 ShownScale => FitScale is not 1 and var fitting ? LocalScale * new Vector3(fitting, fitting, 1) : LocalScale;

    internal RectPlace Place
    {
        get => new(anchorMin, anchorMax, place, size, units);
        set
        {
            if (value == Place)
                return;
            (anchorMin, anchorMax, place, size, units) = value;
            Resized();
        }
    }

    /// <summary>Maximum width in units, even if the parent is wider. 0 for no limit.</summary>
    public float Widest
    {
        get => widest;
        set
        {
            if (widest == value)
                return;
            widest = value;
            Resized();
        }
    }

    /// <summary>Replaces <see cref="Widest"/> in wide game windows, where pages can be wider. 0 to use the same limit.</summary>
    public float Opened
    {
        get => opened;
        set
        {
            if (opened == value)
                return;
            opened = value;
            Resized();
        }
    }

    public float Width
    {
        get => Size.X;
        set => Size = new(value, Size.Y);
    }

    public float Height
    {
        get => Size.Y;
        set => Size = new(Size.X, value);
    }

    /// <summary>Size in units. On a stretched axis, it is added to the distance between the anchors.</summary>
    public Vector2 ExtraSize
    {
        get => size;
        set => Set(ref size, value);
    }

    /// <summary>Position of the lower left corner relative to the lower left anchor.</summary>
    [NotAuthored]
    public Vector2 OffsetMin
    {
        get => place - size * pivot;
        set
        {
            var max = OffsetMax;
            size = max - value;
            place = value + size * pivot;
            Resized();
        }
    }

    /// <summary>Position of the upper right corner relative to the upper right anchor.</summary>
    [NotAuthored]
    public Vector2 OffsetMax
    {
        get => place + size * (Vector2.One - pivot);
        set
        {
            var min = OffsetMin;
            size = value - min;
            place = min + size * pivot;
            Resized();
        }
    }

    /// <summary>Distances of the left, top, right and bottom edges from the anchors. Positive values point inward.</summary>
    public Vector4 Insets
    {
        get => new(OffsetMin.X, -OffsetMax.Y, -OffsetMax.X, OffsetMin.Y);
        set
        {
            Vector2 min = new(value.X, value.W), max = new(-value.Z, -value.Y);
            size = max - min;
            place = min + size * pivot;
            Resized();
        }
    }

    /// <summary>The rectangle in local coordinates, with the pivot at the origin.</summary>
    public Rect Area
    {
        get
        {
            var s = Size;
            return new(-pivot.X * s.X, -pivot.Y * s.Y, s.X, s.Y);
        }
    }

    public override Vector3 LocalPosition
    {
        get => new(Origin + place, depth);
        set
        {
            depth = value.Z;
            place = new Vector2(value.X, value.Y) - Origin;
            Touch();
        }
    }

    /// <summary>Position of the anchors relative to the parent's pivot.</summary>
    private Vector2 Origin
    {
        get
        {
            if (Parent is not RectTransform parent)
                return default;
            return parent.Size * (anchorMin + (anchorMax - anchorMin) * pivot - parent.pivot) - new Vector2(0, parent.sinkDepth);
        }
    }

    /// <summary>How many units the children are moved down while the button is pressed.</summary>
    internal float Sunk
    {
        get => sinkDepth;
        set
        {
            if (sinkDepth == value)
                return;
            sinkDepth = value;
            Touch();
        }
    }

    /// <summary>The canvas that contains the rectangle, or null if there is none.</summary>
    public Canvas? Canvas => Object.GetInParents<Canvas>();

    /// <summary>Fills <paramref name="corners"/> with the corners in world coordinates: bottom left, top left, top right and bottom right.</summary>
    public void WorldCorners(Span<Vector3> corners)
    {
        var area = Area;
        corners[0] = Point(new(area.X, area.Y, 0));
        corners[1] = Point(new(area.X, area.Y + area.Height, 0));
        corners[2] = Point(new(area.X + area.Width, area.Y + area.Height, 0));
        corners[3] = Point(new(area.X + area.Width, area.Y, 0));
    }

    /// <summary>Bounding box on the screen in pixels.</summary>
    public Rect ScreenArea
    {
        get
        {
            Span<Vector3> corners = stackalloc Vector3[4];
            Span<Vector2> points = stackalloc Vector2[4];
            WorldCorners(corners);
            var canvas = Canvas;
            for (int i = 0; i < 4; i++)
                points[i] = canvas is null ? new(corners[i].X, corners[i].Y) : canvas.ToScreen(corners[i]);
            return Rect.Around(points);
        }
    }

    /// <summary>Converts a screen position to local coordinates, with the pivot at the origin.</summary>
    public Vector2 FromScreen(Vector2 screenPoint)
    {
        var world = Canvas is { } canvas ? canvas.FromScreen(screenPoint, this) : new Vector3(screenPoint, 0);
        var local = InversePoint(world);
        return new(local.X, local.Y);
    }

    /// <summary>Converts local coordinates to a screen position.</summary>
    public Vector2 ToScreen(Vector2 local)
    {
        var world = Point(new(local, 0));
        return Canvas is { } canvas ? canvas.ToScreen(world) : new(world.X, world.Y);
    }

    public bool ContainsScreenPoint(Vector2 screenPoint) => !IsShrunkToNothing && Area.Contains(FromScreen(screenPoint));

    /// <summary>
    /// Whether the rectangle is scaled to 0. It must then ignore clicks explicitly, because every screen position is converted to its pivot and would count as
    /// inside.
    /// </summary>
    internal bool IsShrunkToNothing => Scale is { X: 0 } or { Y: 0 };

    /// <summary>Whether a click on its center would reach the rectangle, because nothing covers it.</summary>
    public bool IsReachable => UiEvents.HitTest(ToScreen(Area.Center))?.Transform.IsChildOf(this) == true;

    /// <summary>Returns whether the rectangle belongs to a page that is drawn in front of the other one's page.</summary>
    public bool IsOverPageOf(RectTransform other)
    {
        var (mine, others) = (Page(this), Page(other));
        return mine.Sheet == others.Sheet ? mine.Page.SiblingIndex > others.Page.SiblingIndex : Order(mine.Sheet) > Order(others.Sheet);

        static int Order(Transform sheet) => Canvas.Sorted().FindIndex(canvas => canvas.Transform == sheet);

        static (Transform Sheet, Transform Page) Page(Transform part)
        {
            (Transform, Transform) found = (part, part);
            for (var t = part; t.Parent is { } parent; t = parent)
                if (parent.Object.Get<Canvas>() is not null)
                    found = (parent, t);
            return found;
        }
    }

    /// <summary>Requests a new layout for everything that depends on this rectangle's size or children.</summary>
    public void LayoutChanged() => UiLayout.Invalidate(this);

    /// <summary>Updates the layout of this rectangle and its descendants now instead of at the end of the frame.</summary>
    public void LayoutNow() => UiLayout.Rebuild(this);

    /// <summary>The length before and after a layout group stretched the rectangle to fill its space.</summary>
    internal (float Own, float Grown) Grown { get; set; }

    /// <summary>
    /// Sets the position and length on an axis.
    /// The position is the distance between the left (axis 0) or upper (axis 1) edges of this rectangle and its parent.
    /// </summary>
    /// <param name="scale">The scale to assume. Pass 1 if the position must not depend on the current scale.</param>
    internal void PlaceByLayout(int axis, float start, float length, float scale)
    {
        if (axis == 0)
            SetLayout(anchorMin with { X = 0 }, anchorMax with { X = 0 }, place with { X = start + length * scale * pivot.X }, size with { X = length });
        else
            SetLayout(anchorMin with { Y = 1 }, anchorMax with { Y = 1 }, place with { Y = -start - length * scale * (1 - pivot.Y) }, size with { Y = length });
    }

    /// <summary>Sets the width (axis 0) or height (axis 1) without changing the anchors.</summary>
    internal void ResizeByLayout(int axis, float length)
    {
        var newSize = new Vector2(length) - Stretch;
        SetLayout(anchorMin, anchorMax, place, axis == 0 ? size with { X = newSize.X } : size with { Y = newSize.Y });
    }

    private void SetLayout(Vector2 newMin, Vector2 newMax, Vector2 newPosition, Vector2 newSize)
    {
        bool resized = newMin != anchorMin || newMax != anchorMax || newSize != size;
        if (!resized && newPosition == place)
            return;
        anchorMin = newMin;
        anchorMax = newMax;
        place = newPosition;
        size = newSize;
        if (resized)
            InvalidateSize();
        Touch();
    }

    /// <summary>Called when a rectangle has become active. Set by the code that draws the UI.</summary>
    internal static Action<RectTransform>? Appeared;

    protected override void Activated()
    {
        UiLayout.Invalidate(this);
        Appeared?.Invoke(this);
    }

    protected override void Deactivated() => UiLayout.Invalidate(this);

    protected override void Reparented() => InvalidateSize();

    protected internal override void ChildrenChanged() => UiLayout.Invalidate(this);

    private void Set(ref Vector2 field, Vector2 value)
    {
        if (field == value)
            return;
        field = value;
        Resized();
    }

    private void Resized()
    {
        InvalidateSize();
        Touch();
        UiLayout.Invalidate(this);
    }

    private void InvalidateSize()
    {
        sizeIsKnown = false;
        // Children are positioned relative to this size, and stretched children derive their own size from it.
        foreach (var child in ChildList)
            if (child is RectTransform { sizeIsKnown: true } rect)
            {
                rect.InvalidateSize();
                if ((rect.Group is not null || rect.Fitter is not null) && rect.anchorMin != rect.anchorMax)
                    UiLayout.Add(rect);
            }
    }
}
