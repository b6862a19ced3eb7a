namespace Engine;

/// <summary>
/// An ordered list of handlers for a UI event. The operation named in the template runs first.
/// Changes to the list take effect the next time the signal is raised. If a handler fails, the others still run.
/// </summary>
[Authored]
public sealed class Signal<T>
{
    private Action<T>[] handlers = [];
    private Action<object?>? authored;
    private bool authoredIsFound;

    /// <summary>Name of the operation set by the template. It is looked up on the control's object, then on its parents.</summary>
    public string Operation
    {
        get;
        set
        {
            field = value;
            authored = null;
            authoredIsFound = false;
        }
    } = "";

    /// <summary>Creates a signal from an operation's name, as written in templates.</summary>
    public static Signal<T> Parse(string operation) => new() { Operation = operation };

    public int Count => handlers.Length + (Operation.Length > 0 ? 1 : 0);

    public void Add(Action<T> handler) => handlers = [.. handlers, handler];

    /// <summary>Removes the handler once. Does nothing if it isn't in the list.</summary>
    public void Remove(Action<T> handler)
    {
        int index = Array.LastIndexOf(handlers, handler);
        if (index >= 0)
            handlers = [.. handlers.AsSpan(0, index), .. handlers.AsSpan(index + 1)];
    }

    /// <summary>Removes all handlers added by code, but not the operation set by the template.</summary>
    public void Clear() => handlers = [];

    public void Raise(Component source, T value)
    {
        var now = handlers;
        if (Operation.Length > 0)
        {
            if (!authoredIsFound)
            {
                authored = Operations.Find(source.Object, Operation);
                authoredIsFound = true;
            }
            authored?.Invoke(value is Nothing ? null : value);
        }
        foreach (var handler in now)
            SafeCallback.Call(handler, value, source);
    }
}

/// <summary>Argument type of signals without an argument.</summary>
public readonly struct Nothing;

/// <summary>A <see cref="Signal{T}"/> without an argument.</summary>
[Authored]
public sealed class Signal
{
    [Authored] private Signal<Nothing> inner = new();
    private readonly List<(Action Plain, Action<Nothing> Wrapped)> wrapped = [];

    /// <inheritdoc cref="Signal{T}.Operation"/>
    public string Operation
    {
        get => inner.Operation;
        set => inner.Operation = value;
    }

    /// <inheritdoc cref="Signal{T}.Parse"/>
    public static Signal Parse(string operation) => new() { Operation = operation };

    public int Count => inner.Count;

    public void Add(Action handler)
    {
        Action<Nothing> wrapper = _ => handler();
        wrapped.Add((handler, wrapper));
        inner.Add(wrapper);
    }

    /// <inheritdoc cref="Signal{T}.Remove"/>
    public void Remove(Action handler)
    {
        int index = wrapped.FindLastIndex(w => w.Plain == handler);
        if (index < 0)
            return;
        inner.Remove(wrapped[index].Wrapped);
        wrapped.RemoveAt(index);
    }

    /// <inheritdoc cref="Signal{T}.Clear"/>
    public void Clear()
    {
        wrapped.Clear();
        inner.Clear();
    }

    public void Raise(Component source) => inner.Raise(source, default);
}
