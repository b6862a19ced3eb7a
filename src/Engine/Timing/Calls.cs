namespace Engine;

/// <summary>
/// Delayed calls. A call runs in the first frame at or after its time and dies with its owner's object (not with its activity).
/// Delay 0 means the next pass of the list, never inside the scheduling call.
/// <code>
/// Calls.After(this, 0.5f, Refresh);
/// Calls.Cancel("Refresh");                       // whoever scheduled it
/// Calls.After(this, 0, Refresh, id: "Refresh");  // however often asked for, it runs once
/// </code>
/// </summary>
public static class Calls
{
    /// <summary>Runs an action once after some seconds. Without owner or action nothing happens.</summary>
    /// <param name="realTime">Real instead of game time: goes on while the game stands still.</param>
    public static Call After(EngineObject? owner, double seconds, Action? action, bool realTime = false, CallId id = default) =>
        owner.Alive() && action is not null ? Schedule(owner, seconds, action, null, null, realTime, id) : default;

    /// <summary>Runs an action again and again: first after <paramref name="first"/> seconds, then every <paramref name="interval"/>.</summary>
    public static Call Every(EngineObject? owner, double first, double interval, Action? action, bool realTime = false, CallId id = default) =>
        owner.Alive() && action is not null ? Schedule(owner, first, action, interval, null, realTime, id) : default;

    /// <summary>Runs <paramref name="step"/> in every frame until the time is over, then <paramref name="end"/>.</summary>
    public static Call During(EngineObject? owner, double seconds, Action<TweenStep> step, Action? end = null, bool realTime = false, CallId id = default) =>
        owner.Alive() ? Schedule(owner, seconds, end, null, step, realTime, id) : default;

    /// <summary>Ends all calls and tweens with this id, whatever their owners. They do not run.</summary>
    public static void Cancel(CallId id) => Timeline.Cancel(id);

    /// <summary>Runs all waiting calls with this id now, in the order in which they were scheduled.</summary>
    public static void RunNow(CallId id) => Timeline.Finish(id);

    private static Call Schedule(EngineObject? owner, double seconds, Action? action, double? interval, Action<TweenStep>? step, bool realTime, CallId id)
    {
        var call = DelayedCall.Take();
        call.SetOwner(owner is Component { Object: { } carrier } ? carrier : owner);
        call.RealTime = realTime;
        call.Id = id;
        call.Set(seconds, action, interval, step);
        Timeline.Add(call);
        return new(call, call.Version);
    }
}

/// <summary>A handle on one delayed call. An empty or outdated one does nothing.</summary>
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

    /// <summary>One that is over: holds a place in the list until it is cleared.</summary>
    public static DelayedCall Spent()
    {
        var call = Take();
        call.IsOver = true;
        return call;
    }

    private double Clock => RealTime ? Time.RealNow : Time.Now;

    public void Set(double seconds, Action? newAction, double? newInterval, Action<TweenStep>? newStep) =>
        (began, length, action, interval, step) = (Clock, Math.Max(0, seconds), newAction, newInterval, newStep);

    public override void Advance()
    {
        if (step is not null)
        {
            double elapsed = Math.Min(Clock - began, length);
            Guard.Call(step, new(length > 0 ? (float)(elapsed / length) : 1, (float)elapsed, (float)length), Owner);
            if (IsOver)
                return;
        }
        if (!Time.IsDue(began + length, RealTime))
            return;
        if (interval is { } next)
            (began, length) = (Clock, next);
        else
            IsOver = true;
        Guard.Call(action, Owner);
    }

    public override void Finish()
    {
        IsOver = true;
        Guard.Call(action, Owner);
    }

    public override void Release()
    {
        base.Release();
        (action, step, interval) = (null, null, null);
        pool.Push(this);
    }
}

/// <summary>Runs what others have handed in; a failure is logged and ends only that piece.</summary>
internal static class Guard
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
