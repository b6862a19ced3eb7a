using System.Globalization;
using System.Text.Json;
using Newtonsoft.Json;

namespace Server;

/// <summary>A letter as people write it, in mails.json or for one player on the console.</summary>
internal sealed record MailTemplate
{
    public string Sender { get; init; } = "";

    public string Title { get; init; } = "";

    public string Content { get; init; } = "";

    public Dictionary<CurrencyType, uint> Currencies { get; init; } = [];

    /// <summary>In the form in which items travel.</summary>
    public JsonElement[] Items { get; init; } = [];

    public MailLink[] Links { get; init; } = [];
}

internal sealed record MailLink(string Url, string Text, string Color);

/// <summary>
/// The players' mail. Loot is taken once: a run of the game is handed it, and it leaves the letter when a save comes that holds it. If the
/// game ends before, the next run finds it again.
/// </summary>
internal sealed class Mailbox
{
    private const int Most = 100;
    private static readonly TimeSpan lifeOfRead = TimeSpan.FromDays(60);

    private readonly GameServer server;

    public Mailbox(GameServer server)
    {
        this.server = server;
        server.Requests.Add(PacketType.ViewInbox, ErrorPacketCode.FailedToHandlePacketError, request =>
            request.Answer(PacketType.InboxMenu, new InboxMenuData { Messages = All(request) }));
        server.Requests.Add(PacketType.ReadInboxMessage, ErrorPacketCode.InboxMessageError, request => server.Data.Run(
            "UPDATE mail SET is_read = 1 WHERE id = $1 AND player = $2", Id(request.Read<ReadInboxMessageData>().MessageId), request.Player));
        server.Requests.Add(PacketType.DeleteInboxMessage, ErrorPacketCode.DeleteInboxMessageError, request =>
        {
            server.Data.Run("DELETE FROM mail WHERE id = $1 AND player = $2", Id(request.Read<DeleteInboxMessageData>().MessageId), request.Player);
            request.Answer(PacketType.DeleteInboxMessageSuccess);
        });
        server.Requests.Add(PacketType.PickupInboxLoot, ErrorPacketCode.PickupInboxLootError, PickUp);
        server.Calendar.DayBegins += () => server.Data.Run(
            "DELETE FROM mail WHERE is_read AND NOT has_loot AND sent < $1", (server.Clock.UtcNow - lifeOfRead).Stored());
    }

    /// <summary>Empties the letters whose loot a save holds. One that comes from another world also names letters of that one.</summary>
    public void Keep(string player, JsonElement save)
    {
        var handed = server.Data.All("SELECT id FROM mail WHERE player = $1 AND handed IS NOT NULL", row => row.GetInt64(0), player);
        if (handed.Count == 0)
            return;
        // The save's list may be of any length; it is gone through once.
        var taken = new SavePart(save)["playerAccountData"]["takenLetters"].Items.Select(letter => Id(letter.Text)).ToHashSet();
        foreach (long id in handed.Where(taken.Contains))
            server.Data.Run("UPDATE mail SET has_loot = 0, handed = NULL WHERE id = $1", id);
    }

    public uint Unread(string player) =>
        server.Data.First("SELECT count(*) FROM mail WHERE player = $1 AND NOT is_read", row => row.Count(0), player);

    /// <summary>Sends one of the server's own letters.</summary>
    /// <param name="values">For {0} and so on; what players wrote must be clean.</param>
    public long Send(string player, string template, object[] values, Action<InboxMessageData>? complete = null) =>
        Send(player, server.Content.Mails.Value.GetValueOrDefault(template) ?? new MailTemplate { Title = template }, values, complete);

    public long Send(string player, MailTemplate template, object[] values, Action<InboxMessageData>? complete = null)
    {
        string Filled(string text) => values.Length == 0 ? text : string.Format(CultureInfo.InvariantCulture, text, values);
        var letter = new InboxMessageData
        {
            MessageType = "PlainMessage",
            SenderName = Filled(template.Sender),
            Title = Filled(template.Title),
            Content = Filled(template.Content),
            Date = server.Clock.UtcNow,
            Loot = LootOf(template),
            ButtonData = template.Links.Length == 0 ? null : [.. template.Links.Select(Button)],
        };
        complete?.Invoke(letter);
        long id = server.Data.First(
            "INSERT INTO mail (player, sent, has_loot, record) VALUES ($1, $2, $3, $4) RETURNING id",
            row => row.GetInt64(0),
            player,
            letter.Date.Stored(),
            letter.Loot is not null,
            JsonConvert.SerializeObject(letter));
        letter.Id = id.ToString(CultureInfo.InvariantCulture);
        MakeRoom(player);
        server.Sessions.Send(player, PacketType.InboxMessage, letter);
        return id;
    }

    public static LootData Pay(CurrencyType currency, uint amount) =>
        new() { Currencies = [new CurrencyData { CurrencyType = (uint)currency, CurrencyAmount = amount }] };

    private static long Id(string text) => long.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out long id) ? id : 0;

    private static LootData? LootOf(MailTemplate template) => template.Currencies.Count == 0 && template.Items.Length == 0 ? null : new LootData
    {
        Currencies = [.. template.Currencies.Select(entry => new CurrencyData { CurrencyType = (uint)entry.Key, CurrencyAmount = entry.Value })],
        Items = [.. template.Items.Select(item => PacketJson.TryRead<ItemData>(item) ?? throw new ArgumentException($"This is no item: {item}"))],
    };

    private static MailLinkButtonData Button(MailLink link) =>
        Uri.TryCreate(link.Url, UriKind.Absolute, out var address) && address.Scheme == Uri.UriSchemeHttps
            ? new MailLinkButtonData { Url = link.Url, Text = link.Text, ColorHex = link.Color }
            : throw new ArgumentException($"Links in mails begin with https: {link.Url}");

    /// <summary>The oldest go when the box is full, but never loot that nobody has taken.</summary>
    private void MakeRoom(string player) => server.Data.Run(
        """
        DELETE FROM mail WHERE id IN (
            SELECT id FROM mail WHERE player = $1 AND NOT has_loot ORDER BY is_read DESC, id
            LIMIT max(0, (SELECT count(*) FROM mail WHERE player = $1) - $2))
        """,
        player,
        Most);

    /// <summary>As the asking run of the game sees them.</summary>
    private List<InboxMessageData> All(Request request) => server.Data.All(
        "SELECT id, is_read, has_loot AND handed IS NOT $2, record FROM mail WHERE player = $1 ORDER BY id DESC",
        row =>
        {
            var letter = JsonConvert.DeserializeObject<InboxMessageData>(row.GetString(3))!;
            letter.Id = row.GetInt64(0).ToString(CultureInfo.InvariantCulture);
            letter.IsRead = row.GetBoolean(1);
            letter.Loot = row.GetBoolean(2) ? letter.Loot : null;
            return letter;
        },
        request.Player,
        request.From.Run);

    private void PickUp(Request request)
    {
        string id = request.Read<PickupInboxLootData>().MessageId;
        var letter = All(request).Find(letter => letter.Id == id);
        if (letter?.Loot is not { } loot)
            throw new Refusal("There is nothing left to take.");
        server.Data.Run("UPDATE mail SET handed = $2 WHERE id = $1", Id(id), request.From.Run);
        request.OnCommit(() =>
        {
            // Nobody was there to take it.
            if (!request.AnswerNow(PacketType.PickupInboxLootDataSuccess, new PickupInboxLootSuccessData { MessageId = id, Loot = loot }))
                server.Data.Run("UPDATE mail SET handed = NULL WHERE id = $1", Id(id));
        });
    }
}
