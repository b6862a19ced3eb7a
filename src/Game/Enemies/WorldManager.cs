namespace Game;

/// <summary>The root of the loaded world and its enemy types.</summary>
public partial class WorldManager : Component
{
    /// <summary>Everything that belongs to the loaded world hangs below it.</summary>
    public Transform? world;

    protected override void Created() => RootManager.worldManager = this;
}
