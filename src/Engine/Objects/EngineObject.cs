using System.Diagnostics.CodeAnalysis;

namespace Engine;

/// <summary>
/// Base class of everything that can be destroyed: scene objects and their components.
/// A destroyed object equals null when compared with <c>==</c>, but not with <c>is null</c>, <c>?.</c> or <c>??</c>.
/// Use <see cref="Life.Alive"/> or <see cref="Life.OrNull"/> with those.
/// </summary>
public abstract class EngineObject
{
    /// <summary>Whether the object has been destroyed. An object that is only marked for destruction isn't destroyed yet.</summary>
    public bool IsDestroyed { get; internal set; }

    public abstract string Name { get; set; }

    public static bool operator ==(EngineObject? a, EngineObject? b)
    {
        if (ReferenceEquals(a, b))
            return true;
        if (a is null)
            return b!.IsDestroyed;
        return b is null && a.IsDestroyed;
    }

    public static bool operator !=(EngineObject? a, EngineObject? b) => !(a == b);

    public override bool Equals(object? obj) => ReferenceEquals(this, obj);

    public override int GetHashCode() => System.Runtime.CompilerServices.RuntimeHelpers.GetHashCode(this);

    public override string ToString() => $"{Name} ({GetType().Name})";
}

public static class Life
{
    /// <summary>Returns whether a reference is neither null nor a destroyed object. Unlike <c>==</c>, this also works for interfaces.</summary>
    public static bool Alive([NotNullWhen(true)] this object? reference) =>
        reference is EngineObject engineObject ? !engineObject.IsDestroyed : reference is not null;

    /// <summary>
    /// Returns the reference, or null if its object has been destroyed. Needed before <c>?.</c> and <c>??</c>, which don't recognize destroyed objects.
    /// </summary>
    public static T? OrNull<T>(this T? reference) where T : class => reference.Alive() ? reference : null;
}
