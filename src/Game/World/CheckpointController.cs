namespace Game;

/// <summary>Marks a checkpoint. The hero revives at the last one that he has touched.</summary>
public sealed class CheckpointController : Component;
