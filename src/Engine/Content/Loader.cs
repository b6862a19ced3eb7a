using System.Runtime.CompilerServices;

namespace Engine;

public enum LoadStatus
{
    Running,
    Succeeded,
    Failed,
}

/// <summary>
/// A load by key, its handle and its result. It never completes inside the call that asked for it; a failed one gives null.
/// Awaiting a finished one goes on at once.
/// </summary>
public sealed class Loading<T> where T : class
{
    private readonly TaskCompletionSource<T?> source = new();
    private Action? release;

    public bool IsDone => Status != LoadStatus.Running;

    public LoadStatus Status { get; private set; }

    public T? Result { get; private set; }

    /// <summary>Not released yet.</summary>
    public bool IsValid { get; private set; } = true;

    public Task<T?> Task => source.Task;

    public event Action<Loading<T>>? Completed;

    public TaskAwaiter<T?> GetAwaiter() => source.Task.GetAwaiter();

    /// <summary>Gives the result back: an instance is destroyed, content may leave memory. A second call does nothing.</summary>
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
        Completed?.Invoke(this);
    }
}

/// <summary>Asynchronous loads, completed in the order of request at the beginning of a later frame.</summary>
public static class Loader
{
    private static readonly Queue<(int Frame, Action Complete)> waiting = [];

    /// <summary>Reads what every scene needs. May run on another core before there is a scene, as long as nobody else reads content.</summary>
    public static void Prepare()
    {
        _ = Theme.Current;
        _ = Templates.Keys;
    }

    /// <summary>The template of a key, with the models of its creatures: the first of a pack costs no more than the others.</summary>
    public static Loading<SceneObject> Template(string key) => Begin(() =>
    {
        var template = Templates.Get(key);
        if (template is not null)
            foreach (var skeleton in template.GetAllInChildren<Skeleton>())
                skeleton.Prepare();
        return template;
    });

    /// <summary>A copy of a template in the scene. Releasing the handle destroys the copy.</summary>
    public static Loading<SceneObject> Instance(string key, Transform? parent = null)
    {
        var loading = new Loading<SceneObject>();
        Enqueue(() =>
        {
            var made = loading.IsValid ? Templates.Get(key)?.Instantiate(parent.Alive() ? parent : null) : null;
            loading.OnRelease(() => made?.Destroy());
            loading.Complete(made);
        });
        return loading;
    }

    /// <summary>Anything that content can find at once, delivered like every other load.</summary>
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
            try
            {
                next.Complete();
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }
    }

    internal static void Reset() => waiting.Clear();
}
