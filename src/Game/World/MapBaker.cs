namespace Game;

/// <summary>The map's place in the world, and its picture.</summary>
[NotBuilt]
public partial class MapBaker : Component;

/// <summary>Hides what the player has not explored yet.</summary>
[NotBuilt]
public partial class FogOfWarSystem : Component;
