namespace Engine;

/// <summary>Updates the layout of rectangles that have changed.</summary>
internal static class UiLayout
{
    private const int MaxPasses = 8;
    private static readonly List<RectTransform> pending = [];
    private static readonly List<RectTransform> current = [];

    public static readonly List<ScrollView> ScrollViews = [];

    public static void Run()
    {
        Canvas.FitAll();
        // Resizing a rectangle can require a new layout for its descendants. A few passes are enough for any reasonable nesting.
        for (int pass = 0; pending.Count > 0 && pass < MaxPasses; pass++)
        {
            current.Clear();
            current.AddRange(pending);
            pending.Clear();
            foreach (var rect in current)
                if (rect.LayoutIsDue)
                    Rebuild(rect);
        }
        foreach (var view in ScrollViews)
            view.AfterLayout();
    }

    /// <summary>Requests a new layout for the groups that contain this rectangle. Call this when the rectangle has changed.</summary>
    public static void Invalidate(RectTransform? rect)
    {
        if (rect?.Object is not { IsLive: true })
            return;
        RectTransform? top = null;
        for (var r = rect; r is not null; r = r.Parent as RectTransform)
            if (r.Group is not null || r.Fitter is not null)
                top = r;
            else if (!ReferenceEquals(r, rect))
                break;
        if (top is not null)
            Add(top);
    }

    public static void Add(RectTransform rect)
    {
        if (rect.LayoutIsDue)
            return;
        rect.LayoutIsDue = true;
        pending.Add(rect);
    }

    /// <summary>Updates the layout of a rectangle and of the descendants that are connected to it by layout groups.</summary>
    public static void Rebuild(RectTransform rect)
    {
        rect.LayoutIsDue = false;
        if (rect.IsDestroyed || !rect.Object.ActiveInHierarchy)
            return;
        Arrange(rect, 0);
        Arrange(rect, 1);
    }

    /// <summary>Returns the length that a rectangle's content needs on an axis, or the current length if the content doesn't determine it.</summary>
    public static float Preferred(RectTransform rect, int axis)
    {
        if (rect.Object.Get<LayoutElement>() is { } element && (axis == 0 ? element.Preferred.X : element.Preferred.Y) is >= 0 and var preferred)
            return preferred;
        if (rect.Group is { } group)
            return Bounded(rect, axis, group.Preferred(axis));
        if (rect.Object.Get<Label>() is { } label)
            return Bounded(rect, axis, axis == 0 ? label.PreferredWidth : label.PreferredHeight);
        return axis == 0 ? rect.Size.X : rect.Size.Y;
    }

    public static void Reset() => pending.Clear();

    private static void Arrange(RectTransform rect, int axis)
    {
        if (rect.Fitter is { } fitter && (axis == 0 ? fitter.FitWidth : fitter.FitHeight))
            rect.ResizeByLayout(axis, Preferred(rect, axis));
        rect.Group?.Arrange(axis);
        foreach (var child in rect.ChildList)
            if (child is RectTransform { Object.Active: true } inner && (inner.Group is not null || inner.Fitter is not null))
            {
                Arrange(inner, axis);
                if (axis == 1)
                    inner.LayoutIsDue = false;
            }
    }

    private static float Bounded(RectTransform rect, int axis, float length) =>
        rect.Fitter is { } fitter ? MathF.Max(length, axis == 0 ? fitter.MinSize.X : fitter.MinSize.Y) : length;
}
