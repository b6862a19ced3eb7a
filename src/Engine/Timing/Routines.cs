using System.Collections;

namespace Engine;

/// <summary>What a routine can wait for. A yielded null waits for the next frame, a yielded <see cref="Routine"/> for its end.</summary>
public abstract class Wait
{
    public static readonly Wait EndOfFrame = new EndOfFrameWait();

    /// <summary>Seconds of game time. The object can be kept and yielded again.</summary>
    public static Wait Seconds(double seconds) => new TimeWait(seconds, false);

    /// <summary>The steady beat of one routine, in game time: what comes late in one frame comes earlier after the next wait.</summary>
    public static Wait Beat(double seconds) => new TimeWait(seconds, false, isBeat: true);

    public static Wait RealSeconds(double seconds) => new TimeWait(seconds, true);

    public static Wait Until(Func<bool> condition) => new ConditionWait(condition, true);

    public static Wait While(Func<bool> condition) => new ConditionWait(condition, false);

    internal sealed class EndOfFrameWait : Wait;

    internal sealed class TimeWait(double length, bool realTime, bool isBeat = false) : Wait
    {
        private double due = double.NegativeInfinity;

        public bool RealTime => realTime;

        public double NextDue()
        {
            double now = realTime ? Time.RealNow : Time.Now;
            return due = (isBeat && now - due < length ? due : now) + length;
        }
    }

    internal sealed class ConditionWait(Func<bool> condition, bool expected) : Wait
    {
        public bool IsOver() => condition() == expected;
    }
}

/// <summary>A running routine.</summary>
public sealed class Routine
{
    internal readonly Component Owner;
    private readonly Stack<IEnumerator> steps = new();
    private List<Routine>? followers;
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

    /// <summary>Ends the routine where it stands: no callback, no error.</summary>
    public void Stop()
    {
        if (IsOver)
            return;
        IsOver = true;
        Owner.Routines?.Remove(this);
    }

    /// <summary>Runs to the next wait.</summary>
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
                    foreach (var follower in followers ?? [])
                        follower.Continue();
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
                    (other.followers ??= []).Add(this);
                    return;
                default:
                    RoutineRunner.Await(this, wait as Wait);
                    return;
            }
        }
    }
}

/// <summary>Ends the waits of all routines in their order: conditions first, then the others, each in the order in which they began.</summary>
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
                routine.RealTime = time.RealTime;
                routine.Due = time.NextDue();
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
