namespace Server;

/// <summary>The players that are connected now.</summary>
internal sealed class Sessions(GameServer server)
{
    private readonly Dictionary<string, Connection> online = [];

    public IReadOnlyCollection<string> Players => online.Keys;

    public Connection? Of(string player) => online.GetValueOrDefault(player);

    public void Enter(Connection connection) => online[connection.Player!] = connection;

    /// <summary>The connection has ended. A newer one of the same player stays.</summary>
    public void Leave(Connection connection)
    {
        if (connection.Player is { } player && online.GetValueOrDefault(player) == connection)
            online.Remove(player);
    }

    public void Send(string player, PacketType type, object? record = null) => Of(player)?.Send(type, record);

    public void SendAll(PacketType type, object? record = null)
    {
        foreach (var connection in online.Values)
            connection.Send(type, record);
    }

    public void SendStatus(string player) => Of(player)?.Send(PacketType.PlayerStatus, StatusOf(player));

    public PlayerStatusData StatusOf(string player)
    {
        var account = server.Accounts.Find(player);
        return new PlayerStatusData { ServerTime = server.Clock.UtcNow, DiscordId = account?.Discord, ServerTester = account?.Tester == true };
    }

    public ServerTimeData Time() => new() { DailyPeriod = server.Clock.Day, ServerTime = server.Clock.UtcNow };
}
