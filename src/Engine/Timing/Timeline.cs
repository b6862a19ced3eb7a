namespace Engine;

/// <summary>Something that waits for its time or changes with it.</summary>
internal abstract class TimelineItem
{
    /// <summary>Counts up with every reuse, so that old handles find nothing.</summary>
    public int Version;
    public bool IsOver;
    public bool IsPaused;
    public bool RealTime;
    public CallId Id;

    /// <summary>Ends with this, silently.</summary>
    public EngineObject? Owner;
    public bool HasOwner;

    public bool IsOrphan => HasOwner && Owner!.IsDestroyed;

    public void SetOwner(EngineObject? owner) => (Owner, HasOwner) = (owner, owner is not null);

    /// <summary>One pass of the list.</summary>
    public abstract void Advance();

    /// <summary>Ends as it stands.</summary>
    public virtual void Cancel() => IsOver = true;

    /// <summary>Jumps to the end, with the callbacks that belong there.</summary>
    public abstract void Finish();

    /// <summary>Forgets everything and goes back to its pool.</summary>
    public virtual void Release()
    {
        Version++;
        (IsOver, IsPaused, RealTime, Id, Owner, HasOwner) = (false, false, false, default, null, false);
    }
}

/// <summary>Tweens and delayed calls, one list in the order of creation.</summary>
internal static class Timeline
{
    private static readonly List<TimelineItem> items = new(2048);
    private static readonly List<TimelineItem> found = [];

    public static int Count => items.Count;

    public static void Add(TimelineItem item) => items.Add(item);

    /// <summary>Takes an item out that a sequence plays from now on.</summary>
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

    /// <summary>Ends everything with an id, whoever owns it.</summary>
    public static void Cancel(CallId id)
    {
        if (id.IsNone)
            return;
        for (int i = 0; i < items.Count; i++)
            if (items[i].Id == id && !items[i].IsOver)
                items[i].Cancel();
    }

    /// <summary>Brings everything with an id to its end now, in the order of creation.</summary>
    public static void Finish(CallId id)
    {
        if (id.IsNone)
            return;
        // What the callbacks schedule under the same id is not meant.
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

    public static void Reserve(int most) => items.EnsureCapacity(most);

    public static void Reset()
    {
        foreach (var item in items)
            item.Version++;
        items.Clear();
        found.Clear();
    }
}
