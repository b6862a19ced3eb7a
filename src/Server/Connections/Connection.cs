namespace Server;

/// <summary>One connection as the rules see it. Everything here belongs to the rule queue, except the general rate limit.</summary>
internal sealed class Connection(GameServer server, ITransport transport)
{
    private const int MostRefusalsAMinute = 500;
    private static readonly TimeSpan loginTime = TimeSpan.FromSeconds(30);
    private static readonly TimeSpan silenceTime = TimeSpan.FromSeconds(60);

    private readonly long openedAt = server.Time.GetTimestamp();
    private readonly RateLimit refusals = new(server.Time, MostRefusalsAMinute / 60.0, MostRefusalsAMinute);

    public string Peer => transport.Peer;

    /// <summary>In force both ways until the login brings another.</summary>
    public KeyPair Keys { get; private set; } = server.LoginKeys;

    /// <summary>Who has logged in here, known from his access token alone.</summary>
    public string? Player { get; private set; }

    /// <summary>The hash of the token that tells this run of the game from others.</summary>
    public byte[] Run { get; private set; } = [];

    public bool IsClosing { get; private set; }

    /// <summary>Asked by the reader before it spends any work on a frame.</summary>
    public RateLimit Packets { get; } = new(server.Time, perSecond: 30, atOnce: 100);

    public RateLimit Chats { get; } = new(server.Time, perSecond: 1, atOnce: 5);

    public RateLimit Searches { get; } = new(server.Time, perSecond: 5, atOnce: 20);

    public RateLimit SavePackets { get; } = new(server.Time, perSecond: 5, atOnce: 20);

    /// <summary>How long the next packet may take to come.</summary>
    public TimeSpan Patience
    {
        get
        {
            var left = loginTime - server.Time.GetElapsedTime(openedAt);
            return Player is not null ? silenceTime : left > TimeSpan.Zero ? left : TimeSpan.Zero;
        }
    }

    /// <summary>From here on the connection speaks for a player, with keys of its own.</summary>
    public void LogIn(string player, byte[] run, KeyPair keys)
    {
        Player = player;
        Run = run;
        Keys = keys;
    }

    /// <summary>Hands a message to the line. False when the other side is gone.</summary>
    public bool Send(PacketType type, object? record = null) => Send(PacketJson.Write(type, record));

    /// <summary>Hands over a packet that is already written, as many may get the same.</summary>
    public bool Send(string packet)
    {
        if (IsClosing || !Keys.CanEncrypt)
            return false;
        string frame = Keys.Encrypt(packet);
        return Delayed(() => transport.Send(frame));
    }

    public void Refuse(ErrorPacketCode code, string message)
    {
        Send(PacketType.Error, new ErrorData { Code = code, Message = message });
        if (code == ErrorPacketCode.LoginError || !refusals.Take())
            Close();
    }

    public void Kick(string reason)
    {
        Send(PacketType.Kick, new KickData { Reason = reason });
        Close();
    }

    /// <summary>Ends the connection behind what was sent.</summary>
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

    private bool Delayed(Func<bool> deliver)
    {
        if (server.Faults.TextOf("server", "slow") is not { } text || !int.TryParse(text, out int milliseconds))
            return deliver();
        server.Queue.Later(TimeSpan.FromMilliseconds(milliseconds), () => deliver());
        return true;
    }
}
