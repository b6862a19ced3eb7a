namespace Game;

/// <summary>Marks the page of the world tab.</summary>
public sealed class WorldTab : Component;
