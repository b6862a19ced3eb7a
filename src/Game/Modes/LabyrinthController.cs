namespace Game;

/// <summary>Labyrinth runs.</summary>
[NotBuilt]
public partial class LabyrinthController : Component
{
}
