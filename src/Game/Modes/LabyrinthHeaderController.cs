namespace Game;

/// <summary>The labyrinth's part of the header.</summary>
[NotBuilt]
public partial class LabyrinthHeaderController : Component;
