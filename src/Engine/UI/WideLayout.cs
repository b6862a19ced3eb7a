using System.Numerics;

namespace Engine;

/// <summary>Changes the layout of its object in wide game windows. Properties that aren't set keep the normal layout.</summary>
public sealed class WideLayout : FollowsWindow
{
    [Authored] private bool isWide;
    [Authored] private RectPlace normalPlace;
    [Authored] private int normalColumns;

    /// <summary>Left anchor, as a fraction (0 to 1) of the parent's width. <see cref="To"/> is the right anchor.</summary>
    public float From { get; set; }

    public float To { get; set; }

    /// <summary>Distances from the anchors to the left, top, right and bottom edges, or null for none.</summary>
    public Vector4? Insets { get; set; }

    /// <summary>
    /// Height in units, measured from the parent's top edge. 0 keeps the normal height or, if <see cref="Insets"/> are set, fills the parent.
    /// </summary>
    public float Height { get; set; }

    /// <summary>
    /// Width in units for which the object was designed. The object is scaled as a whole to fill the space between its anchors. 0 to not scale it.
    /// </summary>
    public float Units { get; set; }

    /// <summary>Size in units, or 0 for no change. Ignored if <see cref="To"/> or <see cref="Insets"/> is set.</summary>
    public Vector2 Size { get; set; }

    /// <summary>Number of columns of the layout group on the same object, or 0 for no change.</summary>
    public int Columns { get; set; }

    /// <summary>Whether the object is only shown in wide game windows.</summary>
    public bool Only { get; set; }

    /// <summary>
    /// Raised one frame after the layout has changed, when the object's descendants have been updated as well. For code that sets positions itself.
    /// </summary>
    public Signal Changed { get; set; } = new();

    /// <summary>Changes <see cref="Size"/>, for code that knows the size of the content.</summary>
    public void Resize(Vector2 size)
    {
        Size = size;
        if (isWide)
            ((RectTransform)Transform).ExtraSize = size;
    }

    protected internal override void Follow()
    {
        var rect = (RectTransform)Transform;
        if (Only)
            rect.LocalScale = Canvas.IsWide ? Vector3.One : Vector3.Zero;
        if (isWide == Canvas.IsWide)
            return;
        isWide = !isWide;
        if (isWide)
        {
            (normalPlace, normalColumns) = (rect.Place, ColumnsNow);
            if (HasPlace)
                rect.Place = IsNewHeight ? WidePlace(rect.Pivot) : normalPlace.Across(WidePlace(rect.Pivot));
            else if (Size != default)
                rect.ExtraSize = Size;
        }
        else if (HasPlace)
            rect.Place = IsNewHeight ? normalPlace : rect.Place.Across(normalPlace);
        else if (Size != default)
            rect.ExtraSize = normalPlace.Size;
        if (Columns > 0)
            ColumnsNow = isWide ? Columns : normalColumns;
        if (WasCreated)
            Calls.After(this, 0, () => Changed.Raise(this), realTime: true);
    }

    private bool HasPlace => To > 0 || Insets is not null;

    private bool IsNewHeight => Insets is not null || Height > 0;

    private RectPlace WidePlace(Vector2 pivot)
    {
        var insets = Insets ?? default;
        bool hasHeight = Height > 0;
        Vector2 low = new(insets.X, hasHeight ? -insets.Y - Height : insets.W), high = new(-insets.Z, -insets.Y), size = high - low;
        return new(new(From, hasHeight ? 1 : 0), new(To, 1), low + size * pivot, size, Units);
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
