using System.Collections.Concurrent;

namespace Engine;

/// <summary>
/// Makes all async code continue on the game's thread. After a task on another thread, it continues at the start of the next frame,
/// in the order in which the tasks completed.
/// </summary>
public static class MainThread
{
    private static readonly ConcurrentQueue<(SendOrPostCallback Call, object? State)> posted = new();
    private static readonly List<Waiting> waits = [];
    private static readonly List<Waiting> lastStage = [];

    /// <summary>Replaced with each reset, so that code that was waiting before the reset never continues.</summary>
    private static GameContext context = new();

    private static int threadId;

    private enum Kind : byte
    {
        Frame,
        GameTime,
        RealTime,
        Condition,
    }

    private readonly record struct Waiting(TaskCompletionSource Source, Kind Kind, double Due, int Frame, Func<bool>? Condition, CancellationToken Cancelled);

    public static bool IsCurrent => Environment.CurrentManagedThreadId == threadId;

    /// <summary>Runs an action on the game's thread in the next frame. Can be called from any thread.</summary>
    public static void Post(Action action) => posted.Enqueue((static a => ((Action)a!)(), action));

    /// <summary>Makes the current thread the game's thread. Called every frame.</summary>
    internal static void Enter()
    {
        threadId = Environment.CurrentManagedThreadId;
        if (SynchronizationContext.Current != context)
            SynchronizationContext.SetSynchronizationContext(context);
    }

    internal static Task Wait(double seconds, bool realTime, CancellationToken cancelled) =>
        Add(waits, new(
            New(), realTime ? Kind.RealTime : Kind.GameTime, (realTime ? Time.RealNow : Time.Now) + Math.Max(0, seconds), Time.Frame, Condition: null,
            cancelled));

    internal static Task WaitFrame(CancellationToken cancelled) => Add(waits, new(New(), Kind.Frame, 0, Time.Frame, Condition: null, cancelled));

    internal static Task WaitUntil(Func<bool> condition, CancellationToken cancelled) =>
        Add(waits, new(New(), Kind.Condition, 0, Time.Frame, condition, cancelled));

    internal static Task WaitLastStage(CancellationToken cancelled) => Add(lastStage, new(New(), Kind.Frame, 0, Time.Frame, Condition: null, cancelled));

    internal static void RunDue()
    {
        Enter();
        // Run only the calls that are already queued. New ones wait for the next frame.
        for (int count = posted.Count; count > 0 && posted.TryDequeue(out var next); count--)
            try
            {
                next.Call(next.State);
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        Complete(waits);
    }

    internal static void RunLastStage() => Complete(lastStage);

    internal static void Reset()
    {
        posted.Clear();
        waits.Clear();
        lastStage.Clear();
        context = new();
        Enter();
    }

    // Don't set RunContinuationsAsynchronously: code must continue inside SetResult, at this point of the frame.
    private static TaskCompletionSource New() => new();

    private static Task Add(List<Waiting> list, Waiting wait)
    {
        if (wait.Cancelled.IsCancellationRequested)
            return Task.FromCanceled(wait.Cancelled);
        list.Add(wait);
        return wait.Source.Task;
    }

    private static void Complete(List<Waiting> list)
    {
        int count = list.Count, kept = 0;
        for (int i = 0; i < count; i++)
        {
            var wait = list[i];
            if (wait.Cancelled.IsCancellationRequested)
                wait.Source.TrySetCanceled(wait.Cancelled);
            else if (!IsOver(wait))
                list[kept++] = wait;
            else
                wait.Source.TrySetResult();
        }
        list.RemoveRange(kept, count - kept);
    }

    private static bool IsOver(Waiting wait)
    {
        switch (wait.Kind)
        {
            case Kind.GameTime:
                return wait.Frame < Time.Frame && Time.IsDue(wait.Due, realTime: false);
            case Kind.RealTime:
                return wait.Frame < Time.Frame && Time.IsDue(wait.Due, realTime: true);
            case Kind.Condition:
                try
                {
                    return wait.Condition!();
                }
                catch (Exception e)
                {
                    wait.Source.TrySetException(e);
                    return true;
                }
            default:
                return true;
        }
    }

    private sealed class GameContext : SynchronizationContext
    {
        public override void Post(SendOrPostCallback call, object? state)
        {
            if (this == context)
                posted.Enqueue((call, state));
        }

        public override void Send(SendOrPostCallback call, object? state)
        {
            if (this != context)
                return;
            if (IsCurrent)
            {
                call(state);
                return;
            }
            using var done = new ManualResetEventSlim();
            posted.Enqueue((s =>
            {
                try
                {
                    call(s);
                }
                finally
                {
                    done.Set();
                }
            }, state));
            done.Wait();
        }

        public override SynchronizationContext CreateCopy() => this;
    }
}
