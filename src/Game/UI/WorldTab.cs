namespace Game;

/// <summary>Marks the panel of the world tab.</summary>
public sealed partial class WorldTab : Component;
