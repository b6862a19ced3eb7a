namespace Engine;

/// <summary>
/// Delayed calls. A call runs in the first frame at or after its time, even if its owner is inactive, but not if the owner's object has been destroyed.
/// With a delay of 0, it runs later in the same frame or in the next one, never immediately.
/// <code>
/// Calls.After(this, 0.5f, Refresh);
/// Calls.Cancel("Refresh");                       // Cancels all calls with this id, regardless of their owner.
/// Calls.After(this, 0, Refresh, id: "Refresh");  // Together with the line above, this runs only once.
/// </code>
/// </summary>
public static class Calls
{
    /// <summary>Runs an action once after a number of seconds. Does nothing if there is no owner or action.</summary>
    /// <param name="realTime">Whether to use real time, which continues while the game is stopped.</param>
    public static Call After(EngineObject? owner, double seconds, Action? action, bool realTime = false, CallId id = default) =>
        owner.Alive() && action is not null ? Schedule(owner, seconds, action, interval: null, step: null, realTime, id) : default;

    /// <summary>Runs an action repeatedly: first after <paramref name="first"/> seconds, then every <paramref name="interval"/> seconds.</summary>
    public static Call Every(EngineObject? owner, double first, double interval, Action? action, bool realTime = false, CallId id = default) =>
        owner.Alive() && action is not null ? Schedule(owner, first, action, interval, step: null, realTime, id) : default;

    /// <summary>Runs <paramref name="step"/> every frame for a number of seconds, then <paramref name="end"/>.</summary>
    public static Call During(EngineObject? owner, double seconds, Action<TweenStep> step, Action? end = null, bool realTime = false, CallId id = default) =>
        owner.Alive() ? Schedule(owner, seconds, end, interval: null, step, realTime, id) : default;

    /// <summary>Cancels all delayed calls and stops all tweens with this id, regardless of their owner.</summary>
    public static void Cancel(CallId id) => Timeline.Cancel(id);

    /// <summary>Immediately runs all waiting calls and finishes all tweens with this id, in order of creation.</summary>
    public static void RunNow(CallId id) => Timeline.Finish(id);

    private static Call Schedule(EngineObject? owner, double seconds, Action? action, double? interval, Action<TweenStep>? step, bool realTime, CallId id)
    {
        var call = DelayedCall.Take();
        call.SetOwner(owner is Component { Object: { } carrier } ? carrier : owner);
        call.Id = id;
        call.Set(seconds, action, interval, step, realTime);
        Timeline.Add(call);
        return new(call, call.Version);
    }
}

/// <summary>A handle to a delayed call. Does nothing if it is empty or the call is over.</summary>
public readonly struct Call
{
    private readonly DelayedCall? call;
    private readonly int version;

    internal Call(DelayedCall call, int version) => (this.call, this.version) = (call, version);

    public bool IsWaiting => call is not null && call.Version == version && !call.IsOver && !call.IsOrphan;

    public void Cancel()
    {
        if (IsWaiting)
            call!.Cancel();
    }
}

internal sealed class DelayedCall : TimelineItem
{
    private static readonly Stack<DelayedCall> pool = new();
    private Action? action;
    private Action<TweenStep>? step;
    private double? interval;
    private double began;
    private double length;

    public static DelayedCall Take() => pool.TryPop(out var free) ? free : new();

    /// <summary>Returns a call that is already over. It fills a slot in the list until the next cleanup.</summary>
    public static DelayedCall Spent()
    {
        var call = Take();
        call.IsOver = true;
        return call;
    }

    private double Clock => RealTime ? Time.RealNow : Time.Now;

    public void Set(double seconds, Action? newAction, double? newInterval, Action<TweenStep>? newStep, bool realTime)
    {
        RealTime = realTime || UsesRealTime(Owner);
        began = Clock;
        length = Math.Max(0, seconds);
        action = newAction;
        interval = newInterval;
        step = newStep;
    }

    public override void Advance()
    {
        if (step is not null)
        {
            double elapsed = Math.Min(Clock - began, length);
            SafeCallback.Call(step, new(length > 0 ? (float)(elapsed / length) : 1, (float)elapsed, (float)length), Owner);
            if (IsOver)
                return;
        }
        if (!Time.IsDue(began + length, RealTime))
            return;
        if (interval is { } next)
        {
            began = Clock;
            length = next;
        }
        else
            IsOver = true;
        SafeCallback.Call(action, Owner);
    }

    public override void Finish()
    {
        IsOver = true;
        SafeCallback.Call(action, Owner);
    }

    public override void Release()
    {
        base.Release();
        action = null;
        step = null;
        interval = null;
        pool.Push(this);
    }
}

/// <summary>Invokes callbacks. If one throws an exception, it is logged and the caller continues.</summary>
internal static class SafeCallback
{
    public static void Call(Action? action, object? source)
    {
        try
        {
            action?.Invoke();
        }
        catch (Exception e)
        {
            Log.Exception(e, source);
        }
    }

    public static void Call<T>(Action<T>? action, T value, object? source)
    {
        try
        {
            action?.Invoke(value);
        }
        catch (Exception e)
        {
            Log.Exception(e, source);
        }
    }
}
