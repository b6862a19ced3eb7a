namespace Game;

/// <summary>Names an object in the world, so that tutorials can find it.</summary>
public sealed class WorldObjectMarker : Component
{
    public string markKey = "";
}
