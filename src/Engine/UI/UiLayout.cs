namespace Engine;

/// <summary>Measures changed rectangles, layout groups and labels.</summary>
internal static class UiLayout
{
    private const int MostPasses = 8;
    private static readonly List<RectTransform> due = [];
    private static readonly List<RectTransform> now = [];

    public static readonly List<ScrollView> ScrollViews = [];

    public static void Run()
    {
        Canvas.FitAll();
        // A new size may ask for a new layout further down; a few passes settle any sensible nesting.
        for (int pass = 0; due.Count > 0 && pass < MostPasses; pass++)
        {
            now.Clear();
            now.AddRange(due);
            due.Clear();
            foreach (var rect in now)
                if (rect.LayoutIsDue)
                    Rebuild(rect);
        }
        foreach (var view in ScrollViews)
            view.AfterLayout();
    }

    /// <summary>Something about this rectangle has changed that groups around it may have to follow.</summary>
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
        due.Add(rect);
    }

    /// <summary>Lays out a rectangle with everything below it that hangs together by groups.</summary>
    public static void Rebuild(RectTransform rect)
    {
        rect.LayoutIsDue = false;
        if (rect.IsDestroyed || !rect.Object.ActiveInHierarchy)
            return;
        Arrange(rect, 0);
        Arrange(rect, 1);
    }

    /// <summary>The length that a rectangle's content asks for; its own where nothing asks.</summary>
    public static float Preferred(RectTransform rect, int axis)
    {
        if (rect.Object.Get<LayoutElement>() is { } element && (axis == 0 ? element.Preferred.X : element.Preferred.Y) is >= 0 and var asked)
            return asked;
        if (rect.Group is { } group)
            return Bounded(rect, axis, group.Preferred(axis));
        if (rect.Object.Get<Label>() is { } label)
            return Bounded(rect, axis, axis == 0 ? label.PreferredWidth : label.PreferredHeight);
        return axis == 0 ? rect.Size.X : rect.Size.Y;
    }

    public static void Reset()
    {
        due.Clear();
        ScrollViews.Clear();
        ModelStage.Shown.Clear();
        FollowsWindow.Reset();
        Canvas.Reset();
    }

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

    private static float Bounded(RectTransform rect, int axis, float length)
    {
        if (rect.Fitter is not { } fitter)
            return length;
        float min = axis == 0 ? fitter.MinSize.X : fitter.MinSize.Y, max = axis == 0 ? fitter.MaxSize.X : fitter.MaxSize.Y;
        length = MathF.Max(length, min);
        return max > 0 ? MathF.Min(length, max) : length;
    }
}
