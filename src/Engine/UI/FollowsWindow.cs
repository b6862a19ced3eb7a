namespace Engine;

/// <summary>
/// Base class of components that adapt to the shape of the game window.
/// <see cref="Follow"/> is called before <see cref="Component.Created"/>, whenever the component becomes active,
/// and when the size of the game window has changed.
/// </summary>
public abstract class FollowsWindow : Component
{
    private static readonly List<FollowsWindow> active = [];

    protected internal abstract void Follow();

    protected internal override List<FollowsWindow> ActiveList => active;

    protected override void Activated() => Follow();

    internal static void AllFollow()
    {
        foreach (var part in active)
            part.Follow();
    }
}
