namespace Game;

/// <summary>The two ends of a rope.</summary>
public sealed class RopeSlide : Component
{
    public Transform start = null!;
    public Transform end = null!;
}
