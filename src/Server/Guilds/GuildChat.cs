using System.Globalization;
using Newtonsoft.Json;
using static Server.Refusal;

namespace Server;

/// <summary>The guild chat. Messages are passed on as typed, because the game doesn't interpret markup in them.</summary>
internal sealed class GuildChat
{
    private const int MaxKept = 50;
    private const int MaxMessageLength = 500;
    private const int MaxItems = 15;

    private readonly GameServer server;

    public GuildChat(GameServer server)
    {
        this.server = server;
        server.Requests.Add(PacketType.GuildChatMessage, ErrorPacketCode.GuildChatMessageError, ReceiveMessage);
    }

    /// <summary>Raised when somebody has sent a message. Arguments: the ids of the guild and of the sender.</summary>
    public event Action<string, string>? Spoken;

    public void Say(string guild, string sender, string? message, List<ItemData>? items = null)
    {
        var now = server.Clock.UtcNow;
        long id = server.Data.First(
            "INSERT INTO chat (guild, sender, message, items, sent) VALUES ($1, $2, $3, $4, $5) RETURNING id",
            row => row.GetInt64(0),
            guild,
            sender,
            message,
            items is null ? null : JsonConvert.SerializeObject(items),
            now.Stored());
        server.Data.Run($"DELETE FROM chat WHERE guild = $1 AND id <= (SELECT id FROM chat WHERE guild = $1 ORDER BY id DESC LIMIT 1 OFFSET {MaxKept})", guild);
        server.Guilds.Tell(guild, PacketType.GuildChatMessageRelay, Relay(id, sender, message, items, now));
        Spoken?.Invoke(guild, sender);
    }

    /// <summary>Returns the latest messages, newest last.</summary>
    public List<GuildChatMessageRelayData> Last(string guild) => server.Data.All(
        "SELECT id, sender, message, items, sent FROM chat WHERE guild = $1 ORDER BY id",
        row => Relay(
            row.GetInt64(0),
            row.GetString(1),
            row.TextOrNull(2),
            row.TextOrNull(3) is { } items ? JsonConvert.DeserializeObject<List<ItemData>>(items) : null,
            row.Date(4)),
        guild);

    private static GuildChatMessageRelayData Relay(long id, string sender, string? message, List<ItemData>? items, DateTime date) =>
        new() { id = id.ToString(CultureInfo.InvariantCulture), SenderId = sender, Message = message, Items = items, Date = date };

    private void ReceiveMessage(Request request)
    {
        var member = server.GuildRequests.MemberOf(request);
        var data = request.Read<GuildChatMessageData>();
        if (data.Items is { Count: > 0 } items)
        {
            Require(items.Count <= MaxItems, $"You can share at most {MaxItems} items at once.");
            Require(items.TrueForAll(IsValid), "These items can't be shared.");
            Say(member.Guild, member.Player, message: null, items.ConvertAll(Link));
            return;
        }
        Require(data.Message is { Length: > 0 and <= MaxMessageLength }, $"A message must have 1 to {MaxMessageLength} characters.");
        // The game itself never sends line breaks. Five hundred of them would push all other messages out of every member's view.
        Require(!data.Message!.Any(char.IsControl), "A message can't contain line breaks.");
        Say(member.Guild, member.Player, data.Message);
    }

    private static bool IsValid(ItemData? item) =>
        item is not null && Enum.IsDefined(item.ItemGrade) && Enum.IsDefined(item.ItemRefinementQuality) && float.IsFinite(item.RankRoll);

    /// <summary>Returns only the data that a link shows.</summary>
    private static ItemData Link(ItemData item) => new()
    {
        ItemId = item.ItemId,
        ItemGrade = item.ItemGrade,
        UpgradeLevel = item.UpgradeLevel,
        ItemRefinementQuality = item.ItemRefinementQuality,
        RankRoll = item.RankRoll,
    };
}
