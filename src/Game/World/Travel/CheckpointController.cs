namespace Game;

/// <summary>Not used by the game: marks a checkpoint. The hero revives at the last one that he has touched.</summary>
public sealed class CheckpointController : Component;
