namespace Game;

/// <summary>Gives an object in the world a key, so that tutorials can find it.</summary>
public sealed class WorldObjectMarker : Component
{
    public string markKey = "";
}
