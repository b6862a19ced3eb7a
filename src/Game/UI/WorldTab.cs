namespace Game;

/// <summary>Marks the page of the world tab.</summary>
public sealed partial class WorldTab : Component;
