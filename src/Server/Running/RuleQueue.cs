using System.Collections.Concurrent;
using System.Diagnostics.CodeAnalysis;

namespace Server;

/// <summary>
/// The one queue behind which all rules and all data live, so that they need no locks. A thread of its own works it off; in a test the
/// test's thread does, and what is asked is answered on the spot.
/// </summary>
internal sealed class RuleQueue(TimeProvider time, ServerLog log)
{
    private static readonly TimeSpan longestNap = TimeSpan.FromSeconds(1);

    private readonly BlockingCollection<Action> waiting = [];
    private readonly PriorityQueue<Action, (long Due, long Order)> planned = new();
    private long order;
    private Thread? worker;

    public void StartThread()
    {
        worker = new Thread(WorkOff) { Name = "Server rules", IsBackground = true };
        worker.Start();
    }

    /// <summary>Work handed in after the stop is dropped, with the answer false.</summary>
    public bool Post(Action work)
    {
        try
        {
            waiting.Add(work);
            return true;
        }
        catch (InvalidOperationException)
        {
            return false;
        }
    }

    public Task Ask(Action work) => Ask(() =>
    {
        work();
        return true;
    });

    public Task<T> Ask<T>(Func<T> work)
    {
        var answer = new TaskCompletionSource<T>(TaskCreationOptions.RunContinuationsAsynchronously);
        bool taken = Post(() =>
        {
            try
            {
                answer.SetResult(work());
            }
            catch (Exception e)
            {
                answer.SetException(e);
            }
        });
        if (!taken)
            answer.SetException(new OperationCanceledException("The server has stopped."));
        else if (worker is null)
            RunDue();
        return answer.Task;
    }

    /// <summary>Plans work on the unshifted clock. Only rules plan.</summary>
    public void Later(TimeSpan delay, Action work) =>
        planned.Enqueue(work, (time.GetTimestamp() + (long)(delay.TotalSeconds * time.TimestampFrequency), order++));

    /// <summary>Does all that is waiting or due, on the caller's thread.</summary>
    public void RunDue()
    {
        while (waiting.TryTake(out var work) || TryTakePlanned(out work))
            Do(work);
    }

    /// <summary>Finishes what is waiting, and ends. False when that takes too long.</summary>
    public bool Stop(TimeSpan patience)
    {
        waiting.CompleteAdding();
        if (worker is not null)
            return worker.Join(patience);
        RunDue();
        return true;
    }

    private void WorkOff()
    {
        while (!waiting.IsCompleted)
        {
            if (waiting.TryTake(out var work, NextNap()) || TryTakePlanned(out work))
                Do(work);
        }
    }

    private TimeSpan NextNap()
    {
        if (!planned.TryPeek(out _, out var next))
            return longestNap;
        var left = time.GetElapsedTime(time.GetTimestamp(), next.Due);
        return left < TimeSpan.Zero ? TimeSpan.Zero : left < longestNap ? left : longestNap;
    }

    private bool TryTakePlanned([NotNullWhen(true)] out Action? work)
    {
        work = null;
        return planned.TryPeek(out _, out var next) && next.Due <= time.GetTimestamp() && planned.TryDequeue(out work, out _);
    }

    private void Do(Action work)
    {
        try
        {
            work();
        }
        catch (Exception e)
        {
            log.Write($"A rule failed: {e}");
        }
    }
}
