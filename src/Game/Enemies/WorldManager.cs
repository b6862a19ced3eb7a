namespace Game;

/// <summary>The root of the loaded world and its enemy types.</summary>
public partial class WorldManager : Component
{
    protected override void Created() => RootManager.worldManager = this;
}
