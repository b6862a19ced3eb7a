namespace Game;

/// <summary>The connection to the game server.</summary>
public partial class GameServerManager : Component
{
    protected override void Created() => RootManager.gameServerManager = this;
}
