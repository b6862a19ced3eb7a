using System.Numerics;

namespace Engine;

/// <summary>What differs in a wide window, where pages are opened. All that is not named stays as written.</summary>
public sealed class WhenOpen : FollowsWindow
{
    [Authored] private bool isOpen;
    [Authored] private RectPlace folded;
    [Authored] private int foldedColumns;

    /// <summary>
    /// From which part of the parent's width to which, 0..1; insets without them count from its left edge. How high it stands remains, unless insets or a
    /// height are named.
    /// </summary>
    public float From { get; set; }

    public float To { get; set; }

    /// <summary>Left, top, right, bottom.</summary>
    public Vector4? Insets { get; set; }

    /// <summary>It hangs from the top and is so high; 0 = as high as the parent.</summary>
    public float Height { get; set; }

    /// <summary>It is shown larger or smaller as a whole, so as to be that many of its units wide.</summary>
    public float Units { get; set; }

    /// <summary>Another size at the same place.</summary>
    public Vector2 Size { get; set; }

    /// <summary>Columns of the grid or the column on the same object.</summary>
    public int Columns { get; set; }

    /// <summary>Other windows do not show it at all.</summary>
    public bool Only { get; set; }

    /// <summary>
    /// For code that sets places itself. Runs in the frame after the window's change has unfolded or folded it: by then the parts below have followed, too.
    /// </summary>
    public Signal Changed { get; set; } = new();

    /// <summary>For code that knows better what is shown.</summary>
    public void Resize(Vector2 size)
    {
        Size = size;
        if (isOpen)
            ((RectTransform)Transform).ExtraSize = size;
    }

    protected internal override void Follow()
    {
        var rect = (RectTransform)Transform;
        if (Only)
            rect.LocalScale = Canvas.IsWide ? Vector3.One : Vector3.Zero;
        if (isOpen == Canvas.IsWide)
            return;
        isOpen = !isOpen;
        if (isOpen)
        {
            (folded, foldedColumns) = (rect.Place, ColumnsNow);
            if (HasPlace)
                rect.Place = IsNewHeight ? OpenPlace(rect.Pivot) : folded.Across(OpenPlace(rect.Pivot));
            else if (Size != default)
                rect.ExtraSize = Size;
        }
        else if (HasPlace)
            rect.Place = IsNewHeight ? folded : rect.Place.Across(folded);
        else if (Size != default)
            rect.ExtraSize = folded.Size;
        if (Columns > 0)
            ColumnsNow = isOpen ? Columns : foldedColumns;
        if (WasCreated)
            Calls.After(this, 0, () => Changed.Raise(this), realTime: true);
    }

    private bool HasPlace => To > 0 || Insets is not null;

    private bool IsNewHeight => Insets is not null || Height > 0;

    private RectPlace OpenPlace(Vector2 pivot)
    {
        var insets = Insets ?? default;
        bool hangs = Height > 0;
        Vector2 low = new(insets.X, hangs ? -insets.Y - Height : insets.W), high = new(-insets.Z, -insets.Y), size = high - low;
        return new(new(From, hangs ? 1 : 0), new(To, 1), low + size * pivot, size, Units);
    }

    private int ColumnsNow
    {
        get => Get<LayoutGroup>() switch { GridGroup grid => grid.Columns, VerticalGroup list => list.Columns, _ => 0 };
        set
        {
            switch (Get<LayoutGroup>())
            {
                case GridGroup grid:
                    grid.Columns = value;
                    break;
                case VerticalGroup list:
                    list.Columns = value;
                    break;
            }
        }
    }
}
