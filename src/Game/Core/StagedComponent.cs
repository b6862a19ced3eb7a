namespace Game;

/// <summary>
/// For components on which <c>Started</c> is an operation that others call: their own start hook has another name.
/// </summary>
public abstract class StagedComponent : Component
{
    protected sealed override void Started() => FirstFrame();

    /// <summary>Once, before the first fixed, frame or late hook.</summary>
    protected virtual void FirstFrame() { }
}
