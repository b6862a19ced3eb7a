namespace Engine;

/// <summary>
/// What an async operation of the game can await. All go on at the beginning of a later frame, but the last stage.
/// After each the owner may be gone: look with <see cref="Life.Alive"/>.
/// <code>
/// await Later.Seconds(0.5);
/// if (!this.Alive())
///     return;
/// </code>
/// Several at once: <see cref="Task.WhenAll(Task[])"/>.
/// </summary>
public static class Later
{
    /// <summary>Game time, or real time if asked.</summary>
    public static Task Seconds(double seconds, bool realTime = false, CancellationToken cancelled = default) => MainThread.Wait(seconds, realTime, cancelled);

    public static Task Milliseconds(double milliseconds, bool realTime = false, CancellationToken cancelled = default) =>
        MainThread.Wait(milliseconds / 1000, realTime, cancelled);

    public static Task Frame(CancellationToken cancelled = default) => MainThread.WaitFrame(cancelled);

    /// <summary>After the late hooks of this frame (or of the next, if they are over).</summary>
    public static Task LastStage(CancellationToken cancelled = default) => MainThread.WaitLastStage(cancelled);

    /// <summary>Tested once a frame, first in the next one.</summary>
    public static Task Until(Func<bool> condition, CancellationToken cancelled = default) => MainThread.WaitUntil(condition, cancelled);
}

public static class TaskExtensions
{
    /// <summary>Lets a task run on its own. Its failure goes to the log and no further.</summary>
    public static void Forget(this Task task) =>
        task.ContinueWith(static failed => Log.Exception(failed.Exception!.GetBaseException()), CancellationToken.None,
            TaskContinuationOptions.OnlyOnFaulted | TaskContinuationOptions.ExecuteSynchronously, TaskScheduler.Default);
}
