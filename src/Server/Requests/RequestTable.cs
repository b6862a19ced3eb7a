namespace Server;

/// <summary>Defines how each type of request is handled. Features add their requests in their constructors. All other requests are refused.</summary>
internal sealed class RequestTable(GameServer server)
{
    /// <summary>Requests that the game expects no answer to. It isn't told about refusals either.</summary>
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

    /// <summary>
    /// Requests whose changes don't wait for the disk. They are frequent, and nobody loses anything valuable if a power failure undoes
    /// them.
    /// </summary>
    private static readonly HashSet<PacketType> withoutDiskWait =
    [
        .. unanswered.Except([PacketType.ProductPurchased]),
        PacketType.GuildChatMessage,
        PacketType.AddLeaderboardScore,
        PacketType.JoinGuildRaid,
    ];

    private readonly Dictionary<PacketType, (ErrorPacketCode Code, Action<Request> Handle)> rules = [];

    /// <param name="code">Error code for refusals of this request.</param>
    public void Add(PacketType type, ErrorPacketCode code, Action<Request> handle) => rules.Add(type, (code, handle));

    /// <summary>Handles a packet from a logged-in player.</summary>
    public void Handle(Connection from, IncomingPacket packet)
    {
        var (code, handle) = rules.GetValueOrDefault(packet.Type, (ErrorPacketCode.FailedToHandlePacketError, RefuseUnknown));
        var request = new Request(server, from, packet);
        try
        {
            Check(from, packet);
            server.Data.Transaction(() => handle(request), withoutDiskWait.Contains(packet.Type));
        }
        catch (Exception e)
        {
            var refusal = e as Refusal;
            if (refusal is null)
                server.Log.Write($"{packet.Type} failed: {e}");
            if (!packet.IsReadable || !unanswered.Contains(packet.Type))
                from.Refuse(refusal?.Code ?? code, refusal?.Message ?? Explain(e), packet.Request);
        }
    }

    private string Explain(Exception e) =>
        Database.IsFull(e) && !server.IsForOthers ? "The disk is full. Please free some space, then try again." : "Something went wrong on the server.";

    private static void RefuseUnknown(Request request) => throw new Refusal("The server doesn't support this yet.");

    /// <summary>Returns whether a name or number, as typed by a tester, stands for this type of packet.</summary>
    public static bool IsMeant(PacketType type, string? name) => Enum.TryParse<PacketType>(name, ignoreCase: true, out var parsed) && parsed == type;

    private void Check(Connection from, IncomingPacket packet)
    {
        if (!packet.IsReadable)
            throw new Refusal("The server couldn't read this request.", ErrorPacketCode.FailedToReadPacketError);
        if (LimitOf(from, packet.Type)?.Take() == false)
            throw new Refusal("Too many requests. Please wait a moment.", ErrorPacketCode.RateLimitError);
        if (server.Faults.TextOf("server", "error")?.Split(' ', 2) is [var name, .. var text] && IsMeant(packet.Type, name))
            throw new Refusal(text is [var message] ? message : "This is a simulated failure.");
    }

    private static RateLimit? LimitOf(Connection connection, PacketType type) => type switch
    {
        PacketType.GuildChatMessage => connection.Chats,
        PacketType.SearchGuild or PacketType.SearchPlayer or PacketType.GetPlayerInspect or PacketType.GetGuildInspect
            or PacketType.SendGuildInvite => connection.Searches,
        // Boosts parse the whole save to find the voucher.
        PacketType.SaveGame or PacketType.AddGuildBoost => connection.SavePackets,
        _ => null,
    };
}
