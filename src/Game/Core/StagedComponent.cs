namespace Game;

/// <summary>
/// Base class of components with a public method called <c>Started</c>, which other classes call. They override <see cref="FirstFrame"/> instead of the
/// lifecycle method with the same name.
/// </summary>
public abstract class StagedComponent : Component
{
    protected sealed override void Started() => FirstFrame();

    /// <summary>Called once, before the first update of any kind.</summary>
    protected virtual void FirstFrame() { }
}
