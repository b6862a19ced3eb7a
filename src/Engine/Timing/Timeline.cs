namespace Engine;

/// <summary>Base class of delayed calls, tweens and sequences.</summary>
internal abstract class TimelineItem
{
    /// <summary>Increases each time the object is reused, so that old handles no longer match.</summary>
    public int Version;
    public bool IsOver;
    public bool IsPaused;
    public bool RealTime;
    public CallId Id;

    /// <summary>The item ends without callbacks when this object is destroyed. Null if there is no owner.</summary>
    public EngineObject? Owner;
    public bool HasOwner;

    public bool IsOrphan => HasOwner && Owner!.IsDestroyed;

    public void SetOwner(EngineObject? owner)
    {
        Owner = owner;
        HasOwner = owner is not null;
    }

    /// <summary>Returns whether items that belong to an object always use real time.</summary>
    protected static bool UsesRealTime(object? owner) => owner switch
    {
        SceneObject o => o.UsesRealTime,
        Component { Object: { } o } => o.UsesRealTime,
        _ => false,
    };

    /// <summary>Updates the item for the current frame.</summary>
    public abstract void Advance();

    /// <summary>Ends the item in its current state.</summary>
    public virtual void Cancel() => IsOver = true;

    /// <summary>Jumps to the end and runs the remaining callbacks.</summary>
    public abstract void Finish();

    /// <summary>Resets the item and returns it to its pool.</summary>
    public virtual void Release()
    {
        Version++;
        IsOver = false;
        IsPaused = false;
        RealTime = false;
        Id = default;
        Owner = null;
        HasOwner = false;
    }
}

/// <summary>All tweens and delayed calls, in order of creation.</summary>
internal static class Timeline
{
    private static readonly List<TimelineItem> items = new(2048);
    private static readonly List<TimelineItem> found = [];

    public static int Count => items.Count;

    public static void Add(TimelineItem item) => items.Add(item);

    /// <summary>Removes an item from the timeline. Used when a sequence plays it instead.</summary>
    public static void Remove(TimelineItem item)
    {
        int index = items.LastIndexOf(item);
        if (index >= 0)
            items[index] = DelayedCall.Spent();
    }

    public static void Run()
    {
        int count = items.Count;
        for (int i = 0; i < count; i++)
        {
            var item = items[i];
            if (item.IsOver || item.IsPaused)
                continue;
            if (item.IsOrphan)
                item.IsOver = true;
            else if (item.RealTime || Time.Step > 0)
                item.Advance();
        }
        int kept = 0;
        for (int i = 0; i < items.Count; i++)
            if (items[i].IsOver)
                items[i].Release();
            else
                items[kept++] = items[i];
        items.RemoveRange(kept, items.Count - kept);
    }

    /// <summary>Cancels everything with this id, regardless of its owner.</summary>
    public static void Cancel(CallId id)
    {
        if (id.IsNone)
            return;
        for (int i = 0; i < items.Count; i++)
            if (items[i].Id == id && !items[i].IsOver)
                items[i].Cancel();
    }

    /// <summary>Immediately finishes everything with this id, in order of creation.</summary>
    public static void Finish(CallId id)
    {
        if (id.IsNone)
            return;
        // Collect the items first, because callbacks may add new ones with the same id, which must not be finished.
        int first = found.Count;
        for (int i = 0; i < items.Count; i++)
            if (items[i].Id == id && !items[i].IsOver && !items[i].IsOrphan)
                found.Add(items[i]);
        int end = found.Count;
        for (int i = first; i < end; i++)
            if (!found[i].IsOver)
                found[i].Finish();
        found.RemoveRange(first, end - first);
    }

    public static IReadOnlyList<TimelineItem> Items => items;

    public static void Reserve(int capacity) => items.EnsureCapacity(capacity);

    public static void Reset()
    {
        foreach (var item in items)
            item.Version++;
        items.Clear();
        found.Clear();
    }
}
