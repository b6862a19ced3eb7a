namespace Server;

/// <summary>
/// Which rule handles which request. A feature adds its own in its constructor; a request that nobody has added is refused, so nothing
/// pretends to work.
/// </summary>
internal sealed class RequestTable(GameServer server)
{
    /// <summary>The game expects no answer to these, so a refusal is silent too.</summary>
    private static readonly HashSet<PacketType> unanswered =
    [
        PacketType.ReadInboxMessage,
        PacketType.EnemiesKilled,
        PacketType.BossKilled,
        PacketType.EternalRiftsCompleted,
        PacketType.HeroicRiftsCompleted,
        PacketType.ProfessionsPerformed,
        PacketType.LabyrinthCompleted,
        PacketType.OpenWorldTreasureChest,
        PacketType.SpendGems,
        PacketType.ItemsUpgraded,
        PacketType.ItemRefined,
        PacketType.ItemsSalvaged,
        PacketType.ItemForged,
        PacketType.UpdatePlayerGuildRaidStatus,
        PacketType.ExitGuildRaid,
        PacketType.ProductPurchased,
    ];

    /// <summary>They come often, and nobody loses anything of value if a power cut undoes them: they do not wait for the disk.</summary>
    private static readonly HashSet<PacketType> light =
    [
        .. unanswered.Except([PacketType.ProductPurchased]),
        PacketType.GuildChatMessage,
        PacketType.AddLeaderboardScore,
        PacketType.JoinGuildRaid,
    ];

    private readonly Dictionary<PacketType, (ErrorPacketCode Code, Action<Request> Handle)> rules = [];

    /// <param name="code">What a refusal of this request is reported as.</param>
    public void Add(PacketType type, ErrorPacketCode code, Action<Request> handle) => rules.Add(type, (code, handle));

    /// <summary>Handles a packet of a logged-in player.</summary>
    public void Handle(Connection from, IncomingPacket packet)
    {
        var (code, handle) = rules.GetValueOrDefault(packet.Type, (ErrorPacketCode.FailedToHandlePacketError, RefuseUnbuilt));
        var request = new Request(server, from, packet.Type, packet.Data);
        try
        {
            Check(from, packet);
            server.Data.Transaction(() => handle(request), light.Contains(packet.Type));
        }
        catch (Exception e)
        {
            var refusal = e as Refusal;
            if (refusal is null)
                server.Log.Write($"{packet.Type} failed: {e}");
            if (!packet.IsReadable || !unanswered.Contains(packet.Type))
                from.Refuse(refusal?.Code ?? code, refusal?.Message ?? "Something went wrong on the server.");
        }
    }

    private static void RefuseUnbuilt(Request request) => throw new Refusal("The server does not offer this yet.");

    /// <summary>A request named by its name or number.</summary>
    public static bool IsMeant(PacketType type, string? name) => Enum.TryParse<PacketType>(name, ignoreCase: true, out var meant) && meant == type;

    private void Check(Connection from, IncomingPacket packet)
    {
        if (!packet.IsReadable)
            throw new Refusal("This request cannot be read.", ErrorPacketCode.FailedToReadPacketError);
        if (LimitOf(from, packet.Type)?.Take() == false)
            throw new Refusal("Too many requests. Please wait a moment.", ErrorPacketCode.RateLimitError);
        if (server.Faults.TextOf("server", "error")?.Split(' ', 2) is [var name, .. var text] && IsMeant(packet.Type, name))
            throw new Refusal(text is [var message] ? message : "This request failed on purpose.");
    }

    private static RateLimit? LimitOf(Connection connection, PacketType type) => type switch
    {
        PacketType.GuildChatMessage => connection.Chats,
        PacketType.SearchGuild or PacketType.SearchPlayer or PacketType.GetPlayerInspect or PacketType.GetGuildInspect
            or PacketType.SendGuildInvite => connection.Searches,
        // A boost looks for its voucher in the save, which may be large.
        PacketType.SaveGame or PacketType.AddGuildBoost => connection.SavePackets,
        _ => null,
    };
}
