namespace Game;

/// <summary>Not used by the game: the two ends of a rope.</summary>
public sealed class RopeSlide : Component
{
    public Transform start = null!;
    public Transform end = null!;
}
