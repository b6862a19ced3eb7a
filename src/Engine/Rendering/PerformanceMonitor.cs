namespace Engine;

/// <summary>Shows frames a second and the load of the drawing in a corner, as long as its object is active.</summary>
public sealed class PerformanceMonitor : Component
{
    /// <summary>One at least is shown.</summary>
    public static bool IsShown => shown > 0;

    private static int shown;

    protected override void Activated() => shown++;

    protected override void Deactivated() => shown--;
}
