namespace Server;

/// <summary>The players that are connected now. What is sent goes out once the running changes are kept, in order.</summary>
internal sealed class Sessions(GameServer server)
{
    /// <summary>A line that drops and comes back sooner goes unnoticed by others.</summary>
    private static readonly TimeSpan absenceTime = TimeSpan.FromSeconds(15);

    private readonly Dictionary<string, Connection> online = [];

    /// <summary>Who counts as there, with the line that ended last, or null while he is connected.</summary>
    private readonly Dictionary<string, Connection?> present = [];

    /// <summary>A connection has logged in.</summary>
    public event Action<Connection>? Entered;

    /// <summary>A player is there who was not before.</summary>
    public event Action<string>? Arrived;

    /// <summary>A player's line has ended, and he has not come back.</summary>
    public event Action<string>? Left;

    public IReadOnlyCollection<string> Players => online.Keys;

    public Connection? Of(string player) => online.GetValueOrDefault(player);

    /// <summary>As others see it.</summary>
    public bool IsPresent(string player) => present.ContainsKey(player);

    public void Enter(Connection connection)
    {
        online[connection.Player!] = connection;
        bool isNew = !present.ContainsKey(connection.Player!);
        present[connection.Player!] = null;
        if (isNew)
            Arrived?.Invoke(connection.Player!);
        Entered?.Invoke(connection);
    }

    /// <summary>The connection has ended. A newer one of the same player stays.</summary>
    public void Leave(Connection connection)
    {
        if (connection.Player is not { } player || online.GetValueOrDefault(player) != connection)
            return;
        online.Remove(player);
        present[player] = connection;
        server.Queue.Later(absenceTime, () =>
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
