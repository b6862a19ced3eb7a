namespace Game;

/// <summary>What the game server told about this player: guild, linked chat account, unread mail, tester flag.</summary>
[NotBuilt]
public partial class PlayerClientData
{
}
