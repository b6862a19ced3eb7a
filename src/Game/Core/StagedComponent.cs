namespace Game;

/// <summary>
/// A component with a public method called <c>Started</c>, which others call. Derived classes override <see cref="FirstFrame"/> instead of the lifecycle method
/// of the same name.
/// </summary>
public abstract class StagedComponent : Component
{
    protected sealed override void Started() => FirstFrame();

    /// <summary>Called once, before the first update of any kind.</summary>
    protected virtual void FirstFrame() { }
}
