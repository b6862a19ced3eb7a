using System.Diagnostics.CodeAnalysis;

namespace Engine;

/// <summary>
/// What can be destroyed: objects of the scene and their components.
/// A destroyed one compares equal to null; <c>is null</c>, <c>?.</c> and <c>??</c> do not see that, <see cref="Life.Alive"/> does.
/// </summary>
public abstract class EngineObject
{
    /// <summary>Gone for good. An object that is only marked for destruction is still alive.</summary>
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
    /// <summary>True for a reference that is set and not destroyed, whatever its static type.</summary>
    public static bool Alive([NotNullWhen(true)] this object? reference) =>
        reference is EngineObject engineObject ? !engineObject.IsDestroyed : reference is not null;

    /// <summary>The reference, or null once it is destroyed: lets <c>?.</c> and <c>??</c> see what is gone.</summary>
    public static T? OrNull<T>(this T? reference) where T : class => reference.Alive() ? reference : null;
}
