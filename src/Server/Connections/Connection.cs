namespace Server;

/// <summary>A client's connection. Only the rule queue may change it, except for <see cref="Packets"/>.</summary>
internal sealed class Connection(GameServer server, ITransport transport)
{
    private const int MaxRefusalsPerMinute = 500;
    private static readonly TimeSpan loginTimeout = TimeSpan.FromSeconds(30);
    private static readonly TimeSpan idleTimeout = TimeSpan.FromSeconds(60);

    private readonly long openedAt = server.Time.GetTimestamp();
    private readonly RateLimit refusals = new(server.Time, MaxRefusalsPerMinute / 60.0, MaxRefusalsPerMinute);

    /// <summary>Messages that the simulated failure "slow" still delays, oldest first.</summary>
    private readonly Queue<Func<bool>> delayed = [];

    public string Peer => transport.Peer;

    /// <summary>Keys for both directions: the server's login keys until the player has logged in, then the connection's own.</summary>
    public KeyPair Keys { get; private set; } = server.LoginKeys;

    /// <summary>Id of the logged-in player, taken from the access token. Null before the login.</summary>
    public string? Player { get; private set; }

    /// <summary>Hash of the token that identifies this run of the game. Empty before the login.</summary>
    public byte[] Run { get; private set; } = [];

    public bool IsClosing { get; private set; }

    /// <summary>Limit for all packets. Checked before a message is decrypted.</summary>
    public RateLimit Packets { get; } = new(server.Time, perSecond: 30, atOnce: 100);

    public RateLimit Chats { get; } = new(server.Time, perSecond: 1, atOnce: 5);

    public RateLimit Searches { get; } = new(server.Time, perSecond: 5, atOnce: 20);

    public RateLimit SavePackets { get; } = new(server.Time, perSecond: 5, atOnce: 20);

    /// <summary>Time within which the next packet must arrive.</summary>
    public TimeSpan PacketTimeout
    {
        get
        {
            var remaining = loginTimeout - server.Time.GetElapsedTime(openedAt);
            return Player is not null ? idleTimeout : remaining > TimeSpan.Zero ? remaining : TimeSpan.Zero;
        }
    }

    /// <summary>Assigns the connection to a player and switches to its own keys.</summary>
    public void LogIn(string player, byte[] run, KeyPair keys)
    {
        Player = player;
        Run = run;
        Keys = keys;
    }

    /// <summary>Sends a packet. Returns false if the connection has ended.</summary>
    /// <param name="request">Number of the request that the packet answers, or null if it has none.</param>
    public bool Send(PacketType type, object? record = null, int? request = null) => Send(PacketJson.Write(type, record, request));

    /// <summary>Sends a serialized packet. A packet for several players is serialized only once.</summary>
    public bool Send(string packet)
    {
        if (IsClosing || !Keys.CanEncrypt)
            return false;
        string frame = Keys.Encrypt(packet);
        return Delayed(() => transport.Send(frame));
    }

    public void Refuse(ErrorPacketCode code, string message, int? request = null)
    {
        Send(PacketType.Error, new ErrorData { Code = code, Message = message }, request);
        if (code == ErrorPacketCode.LoginError || !refusals.Take())
            Close();
    }

    public void Kick(string reason)
    {
        Send(PacketType.Kick, new KickData { Reason = reason });
        Close();
    }

    /// <summary>Ends the connection after everything has been sent.</summary>
    public void Close()
    {
        if (IsClosing)
            return;
        IsClosing = true;
        Delayed(() =>
        {
            transport.Close();
            return true;
        });
    }

    public void Drop()
    {
        IsClosing = true;
        transport.Drop();
    }

    /// <summary>Simulates a slow connection. Messages keep their order even if the delay changes, as on a real connection.</summary>
    private bool Delayed(Func<bool> deliver)
    {
        bool isSlow = int.TryParse(server.Faults.TextOf("server", "slow"), out int milliseconds);
        if (!isSlow && delayed.Count == 0)
            return deliver();
        delayed.Enqueue(deliver);
        server.Queue.Later(TimeSpan.FromMilliseconds(milliseconds), () => delayed.Dequeue()());
        return true;
    }
}
