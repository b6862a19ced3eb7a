namespace Engine;

/// <summary>
/// Tasks that async game code can await. They complete at the start of a later frame, except <see cref="LastStage"/>.
/// The owner may have been destroyed by then, so check it with <see cref="Life.Alive"/> after each wait.
/// <code>
/// await Later.Seconds(0.5);
/// if (!this.Alive())
///     return;
/// </code>
/// To wait for several tasks at once, use <see cref="Task.WhenAll(Task[])"/>.
/// </summary>
public static class Later
{
    /// <summary>Waits for a number of seconds, in game time by default.</summary>
    public static Task Seconds(double seconds, bool realTime = false, CancellationToken cancelled = default) => MainThread.Wait(seconds, realTime, cancelled);

    public static Task Milliseconds(double milliseconds, bool realTime = false, CancellationToken cancelled = default) =>
        MainThread.Wait(milliseconds / 1000, realTime, cancelled);

    public static Task Frame(CancellationToken cancelled = default) => MainThread.WaitFrame(cancelled);

    /// <summary>Waits until the <c>LateFrame</c> hooks of the current frame have run. If they already have, waits for those of the next frame.</summary>
    public static Task LastStage(CancellationToken cancelled = default) => MainThread.WaitLastStage(cancelled);

    /// <summary>Waits until a condition is true. It is checked once per frame.</summary>
    public static Task Until(Func<bool> condition, CancellationToken cancelled = default) => MainThread.WaitUntil(condition, cancelled);
}

public static class TaskExtensions
{
    /// <summary>Lets a task run without waiting for it. Exceptions are logged.</summary>
    public static void Forget(this Task task) =>
        task.ContinueWith(static failed => Log.Exception(failed.Exception!.GetBaseException()), CancellationToken.None,
            TaskContinuationOptions.OnlyOnFaulted | TaskContinuationOptions.ExecuteSynchronously, TaskScheduler.Default);
}
