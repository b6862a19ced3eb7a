using System.Globalization;
using Newtonsoft.Json;

namespace Server;

/// <summary>What the members of a guild say to each other. It is handed on as typed: the game shows it without reading any markup in it.</summary>
internal sealed class GuildChat
{
    private const int Kept = 50;
    private const int LongestMessage = 500;
    private const int MostItems = 15;

    private readonly GameServer server;

    public GuildChat(GameServer server)
    {
        this.server = server;
        server.Requests.Add(PacketType.GuildChatMessage, ErrorPacketCode.GuildChatMessageError, Hear);
    }

    /// <summary>Guild and sender.</summary>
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
        server.Data.Run($"DELETE FROM chat WHERE guild = $1 AND id <= (SELECT id FROM chat WHERE guild = $1 ORDER BY id DESC LIMIT 1 OFFSET {Kept})", guild);
        server.Guilds.Tell(guild, PacketType.GuildChatMessageRelay, Relay(id, sender, message, items, now));
        Spoken?.Invoke(guild, sender);
    }

    /// <summary>The last messages, the newest at the end.</summary>
    public List<GuildChatMessageRelayData> Last(string guild) => server.Data.All(
        "SELECT id, sender, message, items, sent FROM chat WHERE guild = $1 ORDER BY id",
        row => Relay(
            row.GetInt64(0),
            row.GetString(1),
            row.TextOrNull(2),
            row.TextOrNull(3) is { } items ? JsonConvert.DeserializeObject<List<ItemData>>(items) : null,
            row.Moment(4)),
        guild);

    private static GuildChatMessageRelayData Relay(long id, string sender, string? message, List<ItemData>? items, DateTime date) =>
        new() { id = id.ToString(CultureInfo.InvariantCulture), SenderId = sender, Message = message, Items = items, Date = date };

    private void Hear(Request request)
    {
        var member = server.Membership.Membership(request);
        var said = request.Read<GuildChatMessageData>();
        if (said.Items is { Count: > 0 } items)
        {
            GuildRequests.Require(items.Count <= MostItems, $"You can link {MostItems} items at once.");
            GuildRequests.Require(items.TrueForAll(IsSound), "These items cannot be linked.");
            Say(member.Guild, member.Player, null, items.ConvertAll(Link));
            return;
        }
        GuildRequests.Require(said.Message is { Length: > 0 and <= LongestMessage }, $"A message has 1 to {LongestMessage} characters.");
        // The game types no line breaks: five hundred of them would push everything else out of every member's sight.
        GuildRequests.Require(!said.Message!.Any(char.IsControl), "A message has one line.");
        Say(member.Guild, member.Player, said.Message);
    }

    private static bool IsSound(ItemData? item) =>
        item is not null && Enum.IsDefined(item.ItemGrade) && Enum.IsDefined(item.ItemRefinementQuality) && float.IsFinite(item.RankRoll);

    /// <summary>Only what a link shows is handed on.</summary>
    private static ItemData Link(ItemData item) => new()
    {
        ItemId = item.ItemId,
        ItemGrade = item.ItemGrade,
        UpgradeLevel = item.UpgradeLevel,
        ItemRefinementQuality = item.ItemRefinementQuality,
        RankRoll = item.RankRoll,
    };
}
