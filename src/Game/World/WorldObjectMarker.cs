namespace Game;

/// <summary>Gives an object in the world a key by which tutorials can find it.</summary>
public sealed class WorldObjectMarker : Component
{
    public string markKey = "";
}
