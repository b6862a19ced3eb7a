using System.Collections;

namespace Engine;

/// <summary>Something that a routine can wait for. Yield null to wait for the next frame, or a <see cref="Routine"/> to wait until it ends.</summary>
public abstract class Wait
{
    public static readonly Wait EndOfFrame = new EndOfFrameWait();

    /// <summary>Waits for a number of game seconds. The returned object can be yielded repeatedly.</summary>
    public static Wait Seconds(double seconds) => new TimeWait(seconds, realTime: false);

    /// <summary>
    /// Waits for regular intervals of game time. If one wait ends late because of the frame rate, the next one is shorter.
    /// The returned object can be yielded repeatedly, but only by one routine.
    /// </summary>
    public static Wait Beat(double seconds) => new TimeWait(seconds, realTime: false, isBeat: true);

    public static Wait RealSeconds(double seconds) => new TimeWait(seconds, realTime: true);

    public static Wait Until(Func<bool> condition) => new ConditionWait(condition, true);

    public static Wait While(Func<bool> condition) => new ConditionWait(condition, false);

    internal sealed class EndOfFrameWait : Wait;

    internal sealed class TimeWait(double length, bool realTime, bool isBeat = false) : Wait
    {
        private double due = double.NegativeInfinity;

        public bool RealTime => realTime;

        public double NextDue(bool isRealTime)
        {
            double now = isRealTime ? Time.RealNow : Time.Now;
            return due = (isBeat && now - due < length ? due : now) + length;
        }
    }

    internal sealed class ConditionWait(Func<bool> condition, bool expected) : Wait
    {
        public bool IsOver() => condition() == expected;
    }
}

/// <summary>A method that runs over several frames and pauses at each <c>yield</c>. Started with <see cref="Component.Run"/>.</summary>
public sealed class Routine
{
    internal readonly Component Owner;
    private readonly Stack<IEnumerator> steps = new();
    private List<Routine>? waitingRoutines;
    internal int BeganInFrame;
    internal double Due;
    internal bool RealTime;
    internal bool WaitsForTime;
    internal Wait.ConditionWait? Condition;

    internal Routine(Component owner, IEnumerator first)
    {
        Owner = owner;
        steps.Push(first);
    }

    public bool IsOver { get; private set; }

    /// <summary>Stops the routine at its current wait. Routines that are waiting for it don't continue.</summary>
    public void Stop()
    {
        if (IsOver)
            return;
        IsOver = true;
        Owner.Routines?.Remove(this);
    }

    /// <summary>Runs the routine up to its next wait.</summary>
    internal void Continue()
    {
        while (!IsOver)
        {
            object? wait;
            try
            {
                if (!steps.Peek().MoveNext())
                {
                    steps.Pop();
                    if (steps.Count > 0)
                        continue;
                    Stop();
                    foreach (var routine in waitingRoutines ?? [])
                        routine.Continue();
                    return;
                }
                wait = steps.Peek().Current;
            }
            catch (Exception e)
            {
                Log.Exception(e, Owner);
                Stop();
                return;
            }
            if (IsOver)
                return;
            switch (wait)
            {
                case IEnumerator inner:
                    steps.Push(inner);
                    continue;
                case Routine other:
                    if (other.IsOver)
                        continue;
                    (other.waitingRoutines ??= []).Add(this);
                    return;
                default:
                    RoutineRunner.Await(this, wait as Wait);
                    return;
            }
        }
    }
}

/// <summary>
/// Continues routines whose wait is over: first those that wait for a condition, then the others, both in the order in which their waits began.
/// </summary>
internal static class RoutineRunner
{
    private static readonly List<Routine> conditions = [];
    private static readonly List<Routine> others = [];
    private static readonly List<Routine> endOfFrame = [];

    public static Routine? Start(Component owner, IEnumerator steps)
    {
        if (!owner.IsActiveAndEnabled || !owner.Object.IsLive)
            return null;
        var routine = new Routine(owner, steps);
        (owner.Routines ??= []).Add(routine);
        routine.Continue();
        return routine;
    }

    public static void StopAll(Component owner)
    {
        while (owner.Routines is { Count: > 0 } routines)
            routines[^1].Stop();
    }

    public static void Await(Routine routine, Wait? wait)
    {
        routine.BeganInFrame = Time.Frame;
        routine.WaitsForTime = false;
        routine.Condition = null;
        switch (wait)
        {
            case Wait.ConditionWait condition:
                routine.Condition = condition;
                conditions.Add(routine);
                break;
            case Wait.EndOfFrameWait:
                endOfFrame.Add(routine);
                break;
            case Wait.TimeWait time:
                routine.WaitsForTime = true;
                routine.RealTime = time.RealTime || routine.Owner.Object.UsesRealTime;
                routine.Due = time.NextDue(routine.RealTime);
                others.Add(routine);
                break;
            default:
                others.Add(routine);
                break;
        }
    }

    public static void Run()
    {
        Resume(conditions, static r => r.BeganInFrame < Time.Frame && IsOver(r));
        Resume(others, static r => r.BeganInFrame < Time.Frame && (!r.WaitsForTime || Time.IsDue(r.Due, r.RealTime)));
    }

    public static void RunEndOfFrame() => Resume(endOfFrame, static _ => true);

    public static void Reset()
    {
        conditions.Clear();
        others.Clear();
        endOfFrame.Clear();
    }

    private static bool IsOver(Routine routine)
    {
        try
        {
            return routine.Condition!.IsOver();
        }
        catch (Exception e)
        {
            Log.Exception(e, routine.Owner);
            routine.Stop();
            return false;
        }
    }

    private static void Resume(List<Routine> waiting, Func<Routine, bool> isDue)
    {
        int count = waiting.Count, kept = 0;
        for (int i = 0; i < count; i++)
        {
            var routine = waiting[i];
            if (routine.IsOver)
                continue;
            if (isDue(routine))
                routine.Continue();
            else if (!routine.IsOver)
                waiting[kept++] = routine;
        }
        waiting.RemoveRange(kept, count - kept);
    }
}
