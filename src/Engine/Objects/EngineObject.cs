using System.Diagnostics.CodeAnalysis;

namespace Engine;

/// <summary>
/// Base class of everything that can be destroyed: scene objects and their components.
/// A reference to a destroyed object isn't null. Check it with <see cref="Life.Alive"/> or <see cref="Life.OrNull"/>.
/// </summary>
public abstract class EngineObject
{
    /// <summary>Whether the object has been destroyed. An object that is only marked for destruction isn't destroyed yet.</summary>
    public bool IsDestroyed { get; internal set; }

    public abstract string Name { get; set; }

    public override string ToString() => $"{Name} ({GetType().Name})";
}

public static class Life
{
    /// <summary>Returns whether a reference is neither null nor a destroyed object.</summary>
    public static bool Alive([NotNullWhen(true)] this object? reference) =>
        reference is EngineObject engineObject ? !engineObject.IsDestroyed : reference is not null;

    /// <summary>
    /// Returns the reference, or null if its object has been destroyed. Use it before <c>?.</c> and <c>??</c>.
    /// </summary>
    public static T? OrNull<T>(this T? reference) where T : class => reference.Alive() ? reference : null;
}
