using System.Numerics;

namespace Game;

/// <summary>Labyrinth runs.</summary>
[NotBuilt]
public partial class LabyrinthController : Component
{
    /// <summary>The level being played, from 1.</summary>
    [NotAuthored] public int activeLabyrinthLevel;

    /// <summary>Where the hero enters the level.</summary>
    [NotAuthored, NotBuilt] public Vector3 playerStartPos;
}
