namespace Game;

/// <summary>Wakes the fallen; the hero remembers the last one that he has touched.</summary>
public sealed class CheckpointController : Component;

/// <summary>The two ends of a rope.</summary>
public sealed class RopeSlide : Component
{
    public Transform start = null!;
    public Transform end = null!;
}

/// <summary>The air of a part of the story.</summary>
public sealed class Chapter : Component
{
    public Color fogColor = Color.White;
}
