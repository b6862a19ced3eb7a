using System.Collections.Concurrent;
using System.Diagnostics.CodeAnalysis;

namespace Server;

/// <summary>
/// The queue on which all game rules run and all data is accessed, so that neither needs locks. It normally runs on a separate thread. In
/// tests it doesn't: <c>Ask</c> then runs the work immediately, on the caller's thread.
/// </summary>
internal sealed class RuleQueue(TimeProvider time, ServerLog log)
{
    private static readonly TimeSpan maxWait = TimeSpan.FromSeconds(1);

    private readonly BlockingCollection<Action> pending = [];
    private readonly PriorityQueue<Action, (long Due, long Order)> scheduled = new();
    private long order;
    private Thread? worker;

    public void StartThread()
    {
        worker = new Thread(ProcessQueue) { Name = "Server rules", IsBackground = true };
        worker.Start();
    }

    /// <summary>Adds work to the queue. Returns false if the server has stopped.</summary>
    public bool Post(Action work)
    {
        try
        {
            pending.Add(work);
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

    /// <summary>Schedules work after a delay in real time. Call this only on the queue.</summary>
    public void Later(TimeSpan delay, Action work) =>
        scheduled.Enqueue(work, (time.GetTimestamp() + (long)(delay.TotalSeconds * time.TimestampFrequency), order++));

    /// <summary>Runs all pending and due work on the caller's thread.</summary>
    public void RunDue()
    {
        while (pending.TryTake(out var work) || TryTakeScheduled(out work))
            RunSafely(work);
    }

    /// <summary>Runs the pending work and stops the queue. Returns false if that takes too long.</summary>
    public bool Stop(TimeSpan timeout)
    {
        pending.CompleteAdding();
        if (worker is not null)
            return worker.Join(timeout);
        RunDue();
        return true;
    }

    private void ProcessQueue()
    {
        while (!pending.IsCompleted)
        {
            if (pending.TryTake(out var work, NextWait()) || TryTakeScheduled(out work))
                RunSafely(work);
        }
    }

    private TimeSpan NextWait()
    {
        if (!scheduled.TryPeek(out _, out var next))
            return maxWait;
        var remaining = time.GetElapsedTime(time.GetTimestamp(), next.Due);
        return remaining < TimeSpan.Zero ? TimeSpan.Zero : remaining < maxWait ? remaining : maxWait;
    }

    private bool TryTakeScheduled([NotNullWhen(true)] out Action? work)
    {
        work = null;
        return scheduled.TryPeek(out _, out var next) && next.Due <= time.GetTimestamp() && scheduled.TryDequeue(out work, out _);
    }

    private void RunSafely(Action work)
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
