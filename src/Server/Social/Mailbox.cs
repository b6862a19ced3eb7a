using System.Globalization;
using System.Text.Json;
using Newtonsoft.Json;

namespace Server;

/// <summary>Template of a message, written by hand in mails.json or in a file that is sent from the console.</summary>
internal sealed record MailTemplate
{
    public string Sender { get; init; } = "";

    public string Title { get; init; } = "";

    public string Content { get; init; } = "";

    public Dictionary<CurrencyType, uint> Currencies { get; init; } = [];

    /// <summary>Items, in the format used in packets.</summary>
    public JsonElement[] Items { get; init; } = [];

    public MailLink[] Links { get; init; } = [];
}

internal sealed record MailLink(string Url, string Text, string Color);

/// <summary>
/// The players' inboxes. Loot can be taken only once: the game receives it, and it is removed from the message as soon as a save contains
/// it. If the game ends before that, the next run can take the loot again.
/// </summary>
internal sealed class Mailbox
{
    private const int MaxMessages = 100;
    private static readonly TimeSpan readMessageLifetime = TimeSpan.FromDays(60);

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
            "DELETE FROM mail WHERE is_read AND NOT has_loot AND sent < $1", (server.Clock.UtcNow - readMessageLifetime).Stored());
    }

    /// <summary>
    /// Removes loot from messages if the save contains it. Checks only messages whose loot has been handed out, because the save also lists
    /// messages from other servers, which can have the same ids.
    /// </summary>
    public void RemoveCollectedLoot(string player, JsonElement save)
    {
        var handed = server.Data.All("SELECT id FROM mail WHERE player = $1 AND handed IS NOT NULL", row => row.GetInt64(0), player);
        if (handed.Count == 0)
            return;
        // The list in the save can be long, so it is read only once.
        var takenLetters = new SavePart(save)["playerAccountData"]["takenLetters"].Items.Select(letter => Id(letter.Text)).ToHashSet();
        foreach (long id in handed.Where(takenLetters.Contains))
            server.Data.Run("UPDATE mail SET has_loot = 0, handed = NULL WHERE id = $1", id);
    }

    public uint Unread(string player) =>
        server.Data.First("SELECT count(*) FROM mail WHERE player = $1 AND NOT is_read", row => row.Count(0), player);

    /// <summary>Sends one of the server's own messages and returns its id.</summary>
    /// <param name="values">Values for {0}, {1} and so on. Sanitize text written by players before passing it.</param>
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
        DeleteExcessMessages(player);
        server.Sessions.Send(player, PacketType.InboxMessage, letter);
        return id;
    }

    public static LootData Pay(CurrencyType currency, uint amount) =>
        new() { Currencies = [new CurrencyData { CurrencyType = (uint)currency, CurrencyAmount = amount }] };

    private static long Id(string text) => long.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out long id) ? id : 0;

    private static LootData? LootOf(MailTemplate template) => template.Currencies.Count == 0 && template.Items.Length == 0 ? null : new LootData
    {
        Currencies = [.. template.Currencies.Select(entry => new CurrencyData { CurrencyType = (uint)entry.Key, CurrencyAmount = entry.Value })],
        Items = [.. template.Items.Select(item => PacketJson.TryRead<ItemData>(item) ?? throw new ArgumentException($"This isn't an item: {item}"))],
    };

    private static MailLinkButtonData Button(MailLink link) =>
        Uri.TryCreate(link.Url, UriKind.Absolute, out var address) && address.Scheme == Uri.UriSchemeHttps
            ? new MailLinkButtonData { Url = link.Url, Text = link.Text, ColorHex = link.Color }
            : throw new ArgumentException($"Links in messages must start with https: {link.Url}");

    /// <summary>Deletes the oldest messages if the inbox is full, starting with those that have been read. Messages with loot are never deleted.</summary>
    private void DeleteExcessMessages(string player) => server.Data.Run(
        """
        DELETE FROM mail WHERE id IN (
            SELECT id FROM mail WHERE player = $1 AND NOT has_loot ORDER BY is_read DESC, id
            LIMIT max(0, (SELECT count(*) FROM mail WHERE player = $1) - $2))
        """,
        player,
        MaxMessages);

    /// <summary>Returns the player's messages, newest first. Leaves out loot that this run of the game has already received.</summary>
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
            throw new Refusal("There is nothing left to collect.");
        server.Data.Run("UPDATE mail SET handed = $2 WHERE id = $1", Id(id), request.From.Run);
        request.OnCommit(() =>
        {
            // If the connection has ended, the player hasn't received the loot and can collect it again.
            if (!request.AnswerNow(PacketType.PickupInboxLootDataSuccess, new PickupInboxLootSuccessData { MessageId = id, Loot = loot }))
                server.Data.Run("UPDATE mail SET handed = NULL WHERE id = $1", Id(id));
        });
    }
}
