namespace Server;

/// <summary>The connected players. Messages to them are sent in order, after the current transaction has been committed.</summary>
internal sealed class Sessions(GameServer server)
{
    /// <summary>Players who reconnect within this time don't appear offline to others.</summary>
    private static readonly TimeSpan offlineDelay = TimeSpan.FromSeconds(15);

    private readonly Dictionary<string, Connection> online = [];

    /// <summary>
    /// Players who appear online to others. The value is null while the player is connected, otherwise the connection that has ended.
    /// </summary>
    private readonly Dictionary<string, Connection?> present = [];

    /// <summary>Raised after every login.</summary>
    public event Action<Connection>? Entered;

    /// <summary>Raised when a player has come online. Not raised after a short disconnection.</summary>
    public event Action<string>? Arrived;

    /// <summary>Raised when a player has gone offline. Not raised for a short disconnection.</summary>
    public event Action<string>? Left;

    public IReadOnlyCollection<string> Players => online.Keys;

    public Connection? Of(string player) => online.GetValueOrDefault(player);

    /// <summary>Returns whether the player appears online to others.</summary>
    public bool IsPresent(string player) => present.ContainsKey(player);

    /// <summary>Returns whether the player has been disconnected for only a few seconds.</summary>
    public bool IsReconnecting(string player) => present.GetValueOrDefault(player) is not null;

    public void Enter(Connection connection)
    {
        online[connection.Player!] = connection;
        bool isNew = !present.ContainsKey(connection.Player!);
        present[connection.Player!] = null;
        if (isNew)
            Arrived?.Invoke(connection.Player!);
        Entered?.Invoke(connection);
    }

    /// <summary>Handles the end of a connection. Does nothing if the player already has a newer one.</summary>
    public void Leave(Connection connection)
    {
        if (connection.Player is not { } player || online.GetValueOrDefault(player) != connection)
            return;
        online.Remove(player);
        present[player] = connection;
        server.Queue.Later(offlineDelay, () =>
        {
            if (present.GetValueOrDefault(player) == connection && present.Remove(player))
                Left?.Invoke(player);
        });
    }

    public void Send(string player, PacketType type, object? record = null) => server.Data.OnCommit(() => Of(player)?.Send(type, record));

    public void Send(IReadOnlyCollection<string> players, PacketType type, object? record = null) => server.Data.OnCommit(() =>
    {
        string? packet = null;
        foreach (string player in players)
            if (Of(player) is { } connection)
                connection.Send(packet ??= PacketJson.Write(type, record));
    });

    public void SendAll(PacketType type, object? record = null) => Send([.. online.Keys], type, record);

    public void SendStatus(string player) => server.Data.OnCommit(() => Of(player)?.Send(PacketType.PlayerStatus, StatusOf(player)));

    public PlayerStatusData StatusOf(string player)
    {
        var account = server.Accounts.Find(player);
        return new PlayerStatusData
        {
            Guild = server.Guilds.MemberOf(player) is { } member ? server.Guilds.Full(server.Guilds.Find(member.Guild)!) : null,
            UnreadInboxMessageCount = server.Mailbox.Unread(player),
            ServerTime = server.Clock.UtcNow,
            DiscordId = account?.Discord,
            ServerTester = account?.Tester == true,
        };
    }

    public ServerTimeData Time() => new() { DailyPeriod = server.Clock.Day, ServerTime = server.Clock.UtcNow };
}
