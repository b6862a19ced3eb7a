namespace Engine;

/// <summary>
/// The handlers of an event. Methods of a component end by themselves: those added with <c>+=</c> when the component is destroyed, and those added with
/// <see cref="While"/> also rest while it isn't active. So only use <c>-=</c> for handlers that end earlier. Adding a handler again does nothing.
/// </summary>
/// <remarks>
/// All handlers are called in the order in which they were added. If one fails, the others are still called. If a handler adds or removes others, this takes
/// effect the next time the event is raised. Lambda expressions that use local variables don't count as methods of a component when they are added with
/// <c>+=</c>. An event must be a field that isn't readonly. Otherwise the language doesn't allow <c>+=</c>. Use events only on the game's thread.
/// </remarks>
[NotAuthored]
public abstract class EventHandlers<T> where T : Delegate
{
    // New handlers are appended to this array. All other changes create a new one, so that they don't affect a loop that is still running.
    private Entry[] entries = [];
    private int count;

    /// <summary>Whether raising the event would call any handler.</summary>
    public bool IsHeard
    {
        get
        {
            foreach (var entry in Entries)
                if (entry.Hears)
                    return true;
            return false;
        }
    }

    private ReadOnlySpan<Entry> Entries => entries.AsSpan(0, count);

    /// <summary>Calls the handler whenever the event is raised while the component is active.</summary>
    /// <exception cref="ArgumentException">The handler is a lambda expression that the compiler may create anew each time.</exception>
    public void While(Component owner, T handler)
    {
        // The compiler creates such a handler anew each time. It would therefore be added again whenever the component becomes active.
        if (handler.Target?.GetType().Name.StartsWith("<>c__DisplayClass", StringComparison.Ordinal) == true)
            throw new ArgumentException("Pass a method of the component instead of this lambda expression.", nameof(handler));
        Add(new(handler, owner, true));
    }

    public void operator +=(T? handler)
    {
        if (handler is not null)
            Add(new(handler, handler.Target as Component, false));
    }

    /// <summary>Removes the handler. Does nothing if it isn't in the list.</summary>
    public void operator -=(T? handler) => Keep(entry => entry.Handler != handler);

    public void Clear() => Keep(static _ => false);

    /// <param name="call">Calls a handler with the arguments.</param>
    private protected void CallAll<TArguments>(TArguments arguments, Action<T, TArguments> call)
    {
        foreach (var entry in Entries)
            if (entry.Hears)
                try
                {
                    call(entry.Handler, arguments);
                }
                catch (Exception e)
                {
                    Log.Exception(e, entry.Owner);
                }
    }

    private void Add(Entry added)
    {
        bool anyHasEnded = false;
        foreach (var entry in Entries)
        {
            if (entry.Handler == added.Handler && entry.Owner == added.Owner)
                return;
            anyHasEnded |= entry.HasEnded;
        }
        // Otherwise the event would keep destroyed components in memory.
        if (anyHasEnded)
            Keep(static entry => !entry.HasEnded);
        if (count == entries.Length)
            Array.Resize(ref entries, Math.Max(4, count * 2));
        entries[count++] = added;
    }

    private void Keep(Func<Entry, bool> isKept)
    {
        entries = [.. entries.Take(count).Where(isKept)];
        count = entries.Length;
    }

    /// <param name="Owner">The component to which the handler belongs, or null.</param>
    private readonly record struct Entry(T Handler, Component? Owner, bool OnlyWhileActive)
    {
        public bool Hears => Owner is null || (OnlyWhileActive ? Owner.IsActivated : !HasEnded);

        public bool HasEnded => Owner is { IsDestroyed: true } or { WasDestroyedCalled: true };
    }
}

/// <inheritdoc cref="EventHandlers{T}"/>
public sealed class Event : EventHandlers<Action>
{
    public void Raise() => CallAll(0, static (handler, _) => handler());
}

/// <inheritdoc cref="EventHandlers{T}"/>
public sealed class Event<T> : EventHandlers<Action<T>>
{
    public void Raise(T value) => CallAll(value, static (handler, value) => handler(value));
}

/// <inheritdoc cref="EventHandlers{T}"/>
public sealed class Event<T1, T2> : EventHandlers<Action<T1, T2>>
{
    public void Raise(T1 first, T2 second) => CallAll((first, second), static (handler, all) => handler(all.first, all.second));
}

/// <inheritdoc cref="EventHandlers{T}"/>
public sealed class Event<T1, T2, T3> : EventHandlers<Action<T1, T2, T3>>
{
    public void Raise(T1 first, T2 second, T3 third) => CallAll((first, second, third), static (handler, all) => handler(all.first, all.second, all.third));
}

/// <inheritdoc cref="EventHandlers{T}"/>
public sealed class Event<T1, T2, T3, T4> : EventHandlers<Action<T1, T2, T3, T4>>
{
    public void Raise(T1 first, T2 second, T3 third, T4 fourth) => CallAll((first, second, third, fourth), static (handler, all) => handler(all.first, all.second, all.third, all.fourth));
}
