namespace Engine;

/// <summary>Shows the frame rate and the rendering load in a corner while its object is active.</summary>
public sealed class PerformanceMonitor : Component
{
    /// <summary>Whether at least one monitor is active.</summary>
    public static bool IsShown => shown > 0;

    private static int shown;

    protected override void Activated() => shown++;

    protected override void Deactivated() => shown--;
}
