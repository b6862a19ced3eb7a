namespace Game;

/// <summary>Labyrinth runs.</summary>
[NotBuilt]
public partial class LabyrinthController : Component
{
    /// <summary>The level being played, from 1.</summary>
    [NotAuthored] public int activeLabyrinthLevel;
}
