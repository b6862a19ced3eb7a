using System.Runtime.CompilerServices;

namespace Engine;

public enum LoadStatus
{
    Running,
    Succeeded,
    Failed,
}

/// <summary>
/// An asynchronous load: its state, and the result once it has completed. The result is null if the load fails.
/// A load never completes during the call that starts it.
/// </summary>
public sealed class Loading<T> where T : class
{
    private readonly TaskCompletionSource<T?> source = new();
    private Action? release;

    public LoadStatus Status { get; private set; }

    public T? Result { get; private set; }

    /// <summary>Whether the result hasn't been released yet.</summary>
    public bool IsValid { get; private set; } = true;

    public Task<T?> Task => source.Task;

    public Event<Loading<T>> Completed = new();

    public TaskAwaiter<T?> GetAwaiter() => source.Task.GetAwaiter();

    /// <summary>Releases the result. If it is an instance of a template, it is destroyed. Further calls do nothing.</summary>
    public void Release()
    {
        if (!IsValid)
            return;
        IsValid = false;
        release?.Invoke();
    }

    internal void OnRelease(Action action) => release = action;

    internal void Complete(T? result)
    {
        Result = result;
        Status = result is null ? LoadStatus.Failed : LoadStatus.Succeeded;
        source.SetResult(result);
        Completed.Raise(this);
    }
}

/// <summary>Asynchronous loads. They complete at the start of a later frame, in the order in which they were requested.</summary>
public static class Loader
{
    private static readonly Queue<(int Frame, Action Complete)> waiting = [];

    /// <summary>
    /// Reads the content that every scene needs. May run on another thread before the first scene is loaded, if no other code reads content at the same time.
    /// </summary>
    public static void Prepare()
    {
        _ = Theme.Current;
        _ = Templates.Keys;
    }

    /// <summary>Loads a template with its animated models, so that the first instance doesn't take longer to create than the others.</summary>
    public static Loading<SceneObject> Template(string key) => Begin(() =>
    {
        var template = Templates.Get(key);
        if (template is not null)
            foreach (var skeleton in template.GetAllInChildren<Skeleton>())
                skeleton.Prepare();
        return template;
    });

    /// <summary>Creates an instance of a template in the scene. Releasing the result destroys the instance.</summary>
    public static Loading<SceneObject> Instance(string key, Transform? parent = null)
    {
        var loading = new Loading<SceneObject>();
        Enqueue(() =>
        {
            var instance = loading.IsValid ? Templates.Get(key)?.Instantiate(parent.Alive() ? parent : null) : null;
            loading.OnRelease(() => instance?.Destroy());
            loading.Complete(instance);
        });
        return loading;
    }

    /// <summary>Starts a load that gets its result from a function. The function is called at the start of a later frame.</summary>
    public static Loading<T> Begin<T>(Func<T?> find) where T : class
    {
        var loading = new Loading<T>();
        Enqueue(() => loading.Complete(find()));
        return loading;
    }

    internal static void Enqueue(Action complete) => waiting.Enqueue((Time.Frame, complete));

    internal static void Run()
    {
        while (waiting.TryPeek(out var next) && next.Frame < Time.Frame)
        {
            waiting.Dequeue();
            SafeCallback.Call(next.Complete, source: null);
        }
    }

    internal static void Reset() => waiting.Clear();
}
