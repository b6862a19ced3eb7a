namespace Game;

/// <summary>Everything shown on the map.</summary>
public partial class MapManager : Component
{
    protected override void Created() => RootManager.mapManager = this;
}
