namespace Game;

/// <summary>Wakes the fallen; the hero remembers the last one that he has touched.</summary>
public sealed class CheckpointController : Component;
