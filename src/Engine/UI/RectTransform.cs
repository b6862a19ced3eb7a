using System.Numerics;

namespace Engine;

/// <summary>Ready-made anchors, each with the pivot that goes with it.</summary>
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

    /// <summary>As wide as the parent, hanging from its upper edge.</summary>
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

/// <summary>Where a rectangle stands in its parent: anchors, distance from them, size, and the units of its width (0 = those of the parent).</summary>
internal readonly record struct RectPlace(Vector2 AnchorMin, Vector2 AnchorMax, Vector2 At, Vector2 Size, float Units)
{
    /// <summary>As high as this one, with the other's place from left to right.</summary>
    public RectPlace Across(RectPlace other) => new(
        AnchorMin with { X = other.AnchorMin.X }, AnchorMax with { X = other.AnchorMax.X }, At with { X = other.At.X }, Size with { X = other.Size.X }, other.Units);
}

/// <summary>
/// A rectangle of the interface. Its anchors are two points of the parent's rectangle (0..1); where they fall together
/// the size is its own, where they differ it grows with the parent. Units: the screen is about 1080 × 1920 of them, y up.
/// </summary>
public sealed class RectTransform : Transform
{
    [Authored] private Vector2 anchorMin = new(0.5f);
    [Authored] private Vector2 anchorMax = new(0.5f);
    [Authored] private Vector2 pivot = new(0.5f);
    [Authored] private Vector2 place;
    /// <summary>Own size; on a stretched axis what is added to the distance of the anchors.</summary>
    [Authored] private Vector2 size = new(100);
    [Authored] private float widest, opened, units;
    private float neededHeight;
    [Authored] private float depth;
    private Vector2 fullSize;
    private bool sizeIsKnown;
    private float sunk;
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

    /// <summary>The point of the rectangle (0..1) that is placed, turned and scaled about.</summary>
    public Vector2 Pivot
    {
        get => pivot;
        set => Set(ref pivot, value);
    }

    /// <summary>Anchors and pivot by name; in a template written before the place.</summary>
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
            // A stretched axis starts without addition, so that anchor="Fill" alone fills.
            size = new(anchorMin.X != anchorMax.X ? 0 : size.X, anchorMin.Y != anchorMax.Y ? 0 : size.Y);
            Resized();

            static (Vector2, Vector2, Vector2) Point(float x, float y) => (new(x, y), new(x, y), new(x, y));
        }
        get => anchorMin == anchorMax ? Anchor.Center : Anchor.Fill;
    }

    /// <summary>Place of the pivot, from the anchors' point.</summary>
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

    /// <summary>Short for the anchored position, as templates write it.</summary>
    public Vector2 At
    {
        get => place;
        set => AnchoredPosition = value;
    }

    /// <summary>The true size. Setting it keeps the anchors.</summary>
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

    /// <summary>The distance of the anchors, in units of this rectangle.</summary>
    private Vector2 Stretch => anchorMin != anchorMax && Parent is RectTransform parent ? parent.Size / Fitting * (anchorMax - anchorMin) : default;

    /// <summary>Below a parent that is lower, the whole is shown that much smaller; 0 = never.</summary>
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

    private float Fitting => (units > 0 || neededHeight > 0) && Parent is RectTransform { Size: { X: > 0, Y: > 0 } room }
        ? units > 0 ? room.X * (anchorMax.X - anchorMin.X) / units : MathF.Min(1, room.Y / neededHeight)
        : 1;

    private protected override Vector3 ShownScale => Fitting is not 1 and var fitting ? LocalScale * new Vector3(fitting, fitting, 1) : LocalScale;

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

    /// <summary>However wide the parent is, this one stays within so many units; 0 = no end.</summary>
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

    /// <summary>The same in a wide window, where a page opens like a cupboard; 0 = no other.</summary>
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

    /// <summary>The own size; on a stretched axis what is added to the distance of the anchors.</summary>
    public Vector2 ExtraSize
    {
        get => size;
        set => Set(ref size, value);
    }

    /// <summary>The lower left corner, from the lower left anchor.</summary>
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

    /// <summary>The upper right corner, from the upper right anchor.</summary>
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

    /// <summary>Distances of the edges from the anchors, inwards positive: left, top, right, bottom.</summary>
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

    /// <summary>The rectangle in its own space: the pivot is the origin.</summary>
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

    /// <summary>The anchors' point, seen from the parent's pivot.</summary>
    private Vector2 Origin
    {
        get
        {
            if (Parent is not RectTransform parent)
                return default;
            return parent.Size * (anchorMin + (anchorMax - anchorMin) * pivot - parent.pivot) - new Vector2(0, parent.sunk);
        }
    }

    /// <summary>By how much the face has given way on which the children stand.</summary>
    internal float Sunk
    {
        get => sunk;
        set
        {
            if (sunk == value)
                return;
            sunk = value;
            Touch();
        }
    }

    /// <summary>The canvas at the top, if the rectangle is on one.</summary>
    public Canvas? Canvas => Object.GetInParents<Canvas>();

    /// <summary>Bottom left, top left, top right, bottom right, in the world.</summary>
    public void WorldCorners(Span<Vector3> corners)
    {
        var area = Area;
        corners[0] = Point(new(area.X, area.Y, 0));
        corners[1] = Point(new(area.X, area.Y + area.Height, 0));
        corners[2] = Point(new(area.X + area.Width, area.Y + area.Height, 0));
        corners[3] = Point(new(area.X + area.Width, area.Y, 0));
    }

    /// <summary>The upright rectangle around this one on the screen, in pixels.</summary>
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

    /// <summary>A screen point in this rectangle's space, with the pivot as origin.</summary>
    public Vector2 FromScreen(Vector2 screenPoint)
    {
        var world = Canvas is { } canvas ? canvas.FromScreen(screenPoint, this) : new Vector3(screenPoint, 0);
        var local = InversePoint(world);
        return new(local.X, local.Y);
    }

    /// <summary>A point of this rectangle's space on the screen.</summary>
    public Vector2 ToScreen(Vector2 local)
    {
        var world = Point(new(local, 0));
        return Canvas is { } canvas ? canvas.ToScreen(world) : new(world.X, world.Y);
    }

    public bool ContainsScreenPoint(Vector2 screenPoint) => !IsShrunkToNothing && Area.Contains(FromScreen(screenPoint));

    /// <summary>It covers no point of the screen, though in its own space every one would be its pivot.</summary>
    internal bool IsShrunkToNothing => Scale is { X: 0 } or { Y: 0 };

    /// <summary>A finger on its middle would reach it: nothing lies over it.</summary>
    public bool IsReachable => UiEvents.HitTest(ToScreen(Area.Center))?.Transform.IsChildOf(this) == true;

    /// <summary>Belongs to a page that is drawn after another one's: where both are, one sees and touches this.</summary>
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

    /// <summary>Asks for a new layout of everything that depends on this rectangle's size or children.</summary>
    public void LayoutChanged() => UiLayout.Invalidate(this);

    /// <summary>Lays this rectangle and all below it out now, instead of at the end of the frame.</summary>
    public void LayoutNow() => UiLayout.Rebuild(this);

    /// <summary>Its own length, and the one to which a group that fills its room has stretched it.</summary>
    internal (float Own, float Grown) Grown { get; set; }

    /// <summary>Puts the left (0) or upper (1) edge at a distance from the parent's, with a length on that axis.</summary>
    /// <param name="scale">What counts as its scale: 1 = its place does not depend on how large it is shown at the moment.</param>
    internal void PlaceByLayout(int axis, float start, float length, float scale)
    {
        if (axis == 0)
            Take(anchorMin with { X = 0 }, anchorMax with { X = 0 }, place with { X = start + length * scale * pivot.X }, size with { X = length });
        else
            Take(anchorMin with { Y = 1 }, anchorMax with { Y = 1 }, place with { Y = -start - length * scale * (1 - pivot.Y) }, size with { Y = length });
    }

    /// <summary>Sets the true length on an axis.</summary>
    internal void ResizeByLayout(int axis, float length)
    {
        var wish = new Vector2(length) - Stretch;
        Take(anchorMin, anchorMax, place, axis == 0 ? size with { X = wish.X } : size with { Y = wish.Y });
    }

    private void Take(Vector2 newMin, Vector2 newMax, Vector2 newPlace, Vector2 newSize)
    {
        bool resized = newMin != anchorMin || newMax != anchorMax || newSize != size;
        if (!resized && newPlace == place)
            return;
        (anchorMin, anchorMax, place, size) = (newMin, newMax, newPlace, newSize);
        if (resized)
            ForgetSize();
        Touch();
    }

    /// <summary>The drawing side hears of what is shown anew.</summary>
    internal static Action<RectTransform>? Appeared;

    protected override void Activated()
    {
        UiLayout.Invalidate(this);
        Appeared?.Invoke(this);
    }

    protected override void Deactivated() => UiLayout.Invalidate(this);

    protected override void Rehung() => ForgetSize();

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
        ForgetSize();
        Touch();
        UiLayout.Invalidate(this);
    }

    private void ForgetSize()
    {
        sizeIsKnown = false;
        // Children are placed from this one's size, and stretched ones take theirs from it.
        foreach (var child in ChildList)
            if (child is RectTransform { sizeIsKnown: true } rect)
            {
                rect.ForgetSize();
                if (rect.Group is not null && rect.anchorMin != rect.anchorMax)
                    UiLayout.Add(rect);
            }
    }
}
