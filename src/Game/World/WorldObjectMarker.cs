namespace Game;

/// <summary>Names a place of the world, so that a tutorial can show it.</summary>
public sealed class WorldObjectMarker : Component
{
    public string markKey = "";
}
