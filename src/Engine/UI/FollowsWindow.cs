namespace Engine;

/// <summary>A part that the shape of the window changes. It is asked before it is created, when it appears and when the window has changed, never in between.</summary>
public abstract class FollowsWindow : Component
{
    private static readonly List<FollowsWindow> shown = [];

    protected internal abstract void Follow();

    protected override void Activated()
    {
        shown.Add(this);
        Follow();
    }

    protected override void Deactivated() => shown.Remove(this);

    internal static void AllFollow()
    {
        foreach (var part in shown)
            part.Follow();
    }

    internal static void Reset() => shown.Clear();
}
