using System.Numerics;

namespace Engine;

/// <summary>Settings for an element in a layout group.</summary>
public sealed class LayoutElement : Component
{
    [Authored] private bool ignore;
    [Authored] private Vector2 preferred = new(-1);

    /// <summary>Whether the group ignores the element and leaves it where it is.</summary>
    public bool Ignore
    {
        get => ignore;
        set
        {
            ignore = value;
            UiLayout.Invalidate(Transform as RectTransform);
        }
    }

    /// <summary>Preferred width and height in units. With -1, the content determines the size.</summary>
    public Vector2 Preferred
    {
        get => preferred;
        set
        {
            preferred = value;
            UiLayout.Invalidate(Transform as RectTransform);
        }
    }

    /// <summary>The element's share of the remaining space, relative to the other elements, if the group fills its space. 0 for none.</summary>
    public float Share { get; set; } = 1;
}

/// <summary>Resizes its rectangle to fit the content.</summary>
public sealed class SizeFitter : Component
{
    public bool FitWidth { get; set; }

    public bool FitHeight { get; set; } = true;

    /// <summary>Minimum width and height in units.</summary>
    public Vector2 MinSize { get; set; }

    protected override void Activated()
    {
        if (Transform is not RectTransform rect)
            return;
        rect.Fitter = this;
        UiLayout.Invalidate(rect);
    }

    protected override void Deactivated()
    {
        if (Transform is RectTransform rect)
            rect.Fitter = null;
    }
}

/// <summary>Base class of components that arrange the active children of their rectangle.</summary>
public abstract class LayoutGroup : Component
{
    [Authored] private Vector4 padding;
    [Authored] private TextAlign align = TextAlign.TopLeft;
    private protected readonly List<RectTransform> Items = [];

    /// <summary>Space at the left, top, right and bottom edges, in whole units.</summary>
    public Vector4 Padding
    {
        get => padding;
        set
        {
            padding = new(MathF.Round(value.X), MathF.Round(value.Y), MathF.Round(value.Z), MathF.Round(value.W));
            Changed();
        }
    }

    /// <summary>Where the children are placed if there is more space than they need.</summary>
    public TextAlign Align
    {
        get => align;
        set
        {
            align = value;
            Changed();
        }
    }

    protected internal Vector2 PaddingSize => new(padding.X + padding.Z, padding.Y + padding.W);

    /// <summary>The alignment on each axis: 0 for left or top, 1 for right or bottom.</summary>
    private protected Vector2 AlignShare => new(
        align switch
        {
            TextAlign.TopLeft or TextAlign.Left or TextAlign.BottomLeft => 0,
            TextAlign.TopRight or TextAlign.Right or TextAlign.BottomRight => 1,
            _ => 0.5f,
        },
        align switch
        {
            TextAlign.TopLeft or TextAlign.Top or TextAlign.TopRight => 0,
            TextAlign.BottomLeft or TextAlign.Bottom or TextAlign.BottomRight => 1,
            _ => 0.5f,
        });

    /// <summary>Returns the length that the children need on an axis (0 is horizontal, 1 vertical), including padding.</summary>
    internal abstract float Preferred(int axis);

    /// <summary>Arranges the children on an axis. The width must come first, because it affects the height of wrapped text.</summary>
    internal abstract void Arrange(int axis);

    protected override void Activated()
    {
        if (Transform is RectTransform rect)
            rect.Group = this;
        Changed();
    }

    protected override void Deactivated()
    {
        if (Transform is RectTransform rect)
            rect.Group = null;
    }

    protected void Changed()
    {
        if (Object is { IsLive: true })
            UiLayout.Invalidate(Transform as RectTransform);
    }

    private protected void Collect()
    {
        Items.Clear();
        foreach (var child in Transform.ChildList)
            if (child is RectTransform rect && rect.Object.Active && !rect.Object.IsBeingDestroyed && rect.Object.Get<LayoutElement>() is not { Ignore: true })
                Items.Add(rect);
    }
}

/// <summary>Arranges the children in a row or a column.</summary>
public abstract class LineGroup : LayoutGroup
{
    [Authored] private float spacing;
    [Authored] private bool fit, fill;

    public float Spacing
    {
        get => spacing;
        set
        {
            spacing = value;
            Changed();
        }
    }

    /// <summary>Whether the children are resized to fit their content.</summary>
    public bool FitChildren
    {
        get => fit;
        set
        {
            fit = value;
            Changed();
        }
    }

    /// <summary>
    /// Whether the children grow to fill the group. In the group's direction, they share the remaining space; in the other, each takes the full size.
    /// </summary>
    public bool FillChildren
    {
        get => fill;
        set
        {
            fill = value;
            Changed();
        }
    }

    private protected abstract int Along { get; }

    internal override float Preferred(int axis)
    {
        Collect();
        float sum = 0, maxLength = 0;
        // The list can't change in this loop, because nested groups have separate lists.
        foreach (var child in Items)
        {
            float length = Length(child, axis);
            sum += length + spacing;
            maxLength = MathF.Max(maxLength, length);
        }
        float padding = axis == 0 ? PaddingSize.X : PaddingSize.Y;
        return padding + (axis != Along ? maxLength : Items.Count == 0 ? 0 : sum - spacing);
    }

    internal override void Arrange(int axis)
    {
        Collect();
        var size = ((RectTransform)Transform).Size;
        float space = axis == 0 ? size.X - PaddingSize.X : size.Y - PaddingSize.Y;
        float start = axis == 0 ? Padding.X : Padding.Y, alignShare = axis == 0 ? AlignShare.X : AlignShare.Y;
        if (axis != Along)
        {
            foreach (var child in Items)
            {
                float scale = axis == 0 ? child.LocalScale.X : child.LocalScale.Y;
                float length = fill ? space / (scale == 0 ? 1 : scale) : Length(child, axis) / (scale == 0 ? 1 : scale);
                child.PlaceByLayout(axis, start + (space - length * scale) * alignShare, length, scale);
            }
            return;
        }
        float usedLength = -spacing, shares = 0;
        foreach (var child in Items)
        {
            usedLength += Length(child, axis) + spacing;
            shares += ShareOf(child);
        }
        float spareLength = space - usedLength, perShare = fill && spareLength > 0 && shares > 0 ? spareLength / shares : 0;
        float at = start + (perShare > 0 ? 0 : spareLength * alignShare);
        if (Items.Count == 0)
            return;
        foreach (var child in Items)
        {
            float scale = axis == 0 ? child.LocalScale.X : child.LocalScale.Y;
            float ownLength = OwnLength(child, axis), length = Length(child, axis) + perShare * ShareOf(child);
            child.PlaceByLayout(axis, at, scale == 0 ? length : length / scale, scale);
            child.Grown = perShare > 0 ? (ownLength, axis == 0 ? child.Size.X : child.Size.Y) : default;
            at += length + spacing;
        }
    }

    private static float ShareOf(RectTransform child) => child.Object.Get<LayoutElement>()?.Share ?? 1;

    /// <summary>Returns the child's length without the part added by this group to fill its space, because there may be less space now.</summary>
    private float OwnLength(RectTransform child, int axis)
    {
        float currentLength = axis == 0 ? child.Size.X : child.Size.Y;
        return fill && axis == Along && child.Grown is var (own, grown) && grown > 0 && grown == currentLength ? own : currentLength;
    }

    private protected float Length(RectTransform child, int axis)
    {
        float length = fit || child.Object.Get<SizeFitter>() is not null
            || child.Object.Get<LayoutElement>() is { } element && (axis == 0 ? element.Preferred.X : element.Preferred.Y) >= 0
            ? UiLayout.Preferred(child, axis)
            : OwnLength(child, axis);
        return length * (axis == 0 ? child.LocalScale.X : child.LocalScale.Y);
    }
}

public sealed class HorizontalGroup : LineGroup
{
    private protected override int Along => 0;
}

public sealed class VerticalGroup : LineGroup
{
    [Authored] private int columns = 1;

    private protected override int Along => 1;

    /// <summary>Number of columns. With more than one, the children are placed in rows, each as high as its highest child.</summary>
    public int Columns
    {
        get => columns;
        set
        {
            columns = value;
            Changed();
        }
    }

    internal override float Preferred(int axis)
    {
        if (columns < 2)
            return base.Preferred(axis);
        Collect();
        if (axis == 1)
            return PaddingSize.Y + RowsHeight;
        float widest = 0;
        foreach (var child in Items)
            widest = MathF.Max(widest, Length(child, 0));
        return PaddingSize.X + columns * (widest + Spacing) - Spacing;
    }

    internal override void Arrange(int axis)
    {
        if (columns < 2)
        {
            base.Arrange(axis);
            return;
        }
        Collect();
        var space = ((RectTransform)Transform).Size - PaddingSize;
        float column = (space.X + Spacing) / columns, top = axis == 1 ? Padding.Y + (space.Y - RowsHeight) * AlignShare.Y : 0;
        for (int i = 0; i < Items.Count; i++)
        {
            var child = Items[i];
            float scale = axis == 0 ? child.LocalScale.X : child.LocalScale.Y, length = Length(child, axis);
            if (axis == 0)
            {
                if (FillChildren)
                    length = column - Spacing;
                float left = Padding.X + i % columns * column + (column - Spacing - length) * AlignShare.X;
                child.PlaceByLayout(0, left, scale == 0 ? length : length / scale, scale);
                continue;
            }
            if (i > 0 && i % columns == 0)
                top += RowHeight(i - columns) + Spacing;
            child.PlaceByLayout(1, top, scale == 0 ? length : length / scale, scale);
        }
    }

    private float RowsHeight
    {
        get
        {
            float sum = 0;
            for (int i = 0; i < Items.Count; i += columns)
                sum += RowHeight(i) + Spacing;
            return MathF.Max(0, sum - Spacing);
        }
    }

    private float RowHeight(int first)
    {
        float height = 0;
        for (int i = first; i < Math.Min(first + columns, Items.Count); i++)
            height = MathF.Max(height, Length(Items[i], 1));
        return height;
    }
}

/// <summary>Arranges the children in a grid of equal cells, starting at the upper left.</summary>
public sealed class GridGroup : LayoutGroup
{
    [Authored] private Vector2 cell = new(100), spacing;
    [Authored] private int columns;
    [Authored] private bool alignLastRow;

    public Vector2 CellSize
    {
        get => cell;
        set
        {
            cell = value;
            Changed();
        }
    }

    public Vector2 Spacing
    {
        get => spacing;
        set
        {
            spacing = value;
            Changed();
        }
    }

    /// <summary>Number of columns, or 0 for as many as fit into the width.</summary>
    public int Columns
    {
        get => columns;
        set
        {
            columns = value;
            Changed();
        }
    }

    /// <summary>Whether an incomplete last row is aligned like the whole grid. If not, it starts at the left.</summary>
    public bool AlignLastRow
    {
        get => alignLastRow;
        set
        {
            alignLastRow = value;
            Changed();
        }
    }

    private int ColumnsNow
    {
        get
        {
            if (columns > 0)
                return columns;
            float space = ((RectTransform)Transform).Size.X - PaddingSize.X;
            return Math.Max(1, (int)((space + spacing.X + 0.01f) / MathF.Max(1, cell.X + spacing.X)));
        }
    }

    internal override float Preferred(int axis)
    {
        Collect();
        if (Items.Count == 0)
            return axis == 0 ? PaddingSize.X : PaddingSize.Y;
        int columnCount = axis == 0 && columns == 0 ? Items.Count : ColumnsNow;
        if (axis == 0)
            return PaddingSize.X + columnCount * (cell.X + spacing.X) - spacing.X;
        int rows = (Items.Count + columnCount - 1) / columnCount;
        return PaddingSize.Y + rows * (cell.Y + spacing.Y) - spacing.Y;
    }

    internal override void Arrange(int axis)
    {
        Collect();
        if (Items.Count == 0)
            return;
        int columnCount = ColumnsNow, used = Math.Min(columnCount, Items.Count), rows = (Items.Count + columnCount - 1) / columnCount;
        var size = ((RectTransform)Transform).Size - PaddingSize;
        if (axis == 0)
        {
            float start = Padding.X + (size.X - (used * (cell.X + spacing.X) - spacing.X)) * AlignShare.X;
            int lastRow = (rows - 1) * columnCount;
            float missing = alignLastRow && rows > 1 ? (rows * columnCount - Items.Count) * (cell.X + spacing.X) * AlignShare.X : 0;
            for (int i = 0; i < Items.Count; i++)
                Items[i].PlaceByLayout(0, start + i % columnCount * (cell.X + spacing.X) + (i >= lastRow ? missing : 0), cell.X, 1);
        }
        else
        {
            float start = Padding.Y + (size.Y - (rows * (cell.Y + spacing.Y) - spacing.Y)) * AlignShare.Y;
            for (int i = 0; i < Items.Count; i++)
                Items[i].PlaceByLayout(1, start + i / columnCount * (cell.Y + spacing.Y), cell.Y, 1);
        }
    }
}
