using System.Text.Json;

namespace Server;

/// <summary>Handles requests about server time, player status, saves, purchases, the Discord link, other players, and the enabled pages.</summary>
internal sealed class PlayerRequests
{
    private const int MaxPurchaseTextLength = 100;
    private const string SimulatedDiscordId = "traveler";
    private static readonly TimeSpan discordCodeLifetime = TimeSpan.FromMinutes(10);

    /// <summary>Delay after which the simulated community links the player's Discord account.</summary>
    private static readonly TimeSpan discordLinkDelay = TimeSpan.FromSeconds(20);

    private readonly GameServer server;
    private readonly Dictionary<string, string> discordCodes = [];

    public PlayerRequests(GameServer server)
    {
        this.server = server;
        server.Requests.Add(PacketType.Ping, ErrorPacketCode.FailedToHandlePacketError, request => request.Answer(PacketType.Pong));
        server.Requests.Add(PacketType.GetServerTime, ErrorPacketCode.GetServerTimeError, request =>
            request.Answer(PacketType.ServerTime, server.Sessions.Time()));
        server.Requests.Add(PacketType.GetPlayerStatus, ErrorPacketCode.GetPlayerStatusError, request =>
            request.Answer(PacketType.PlayerStatus, server.Sessions.StatusOf(request.Player)));
        server.Requests.Add(PacketType.SaveGame, ErrorPacketCode.SaveGameError, SaveGame);
        server.Requests.Add(PacketType.ProductPurchased, ErrorPacketCode.FailedToHandlePacketError, ProductPurchased);
        server.Requests.Add(PacketType.ViewDiscordToken, ErrorPacketCode.FailedToHandlePacketError, ViewDiscordToken);
        server.Requests.Add(PacketType.GetPlayerInspect, ErrorPacketCode.GetPlayerInspectError, request =>
            request.Answer(
                PacketType.PlayerInspect,
                server.Profiles.Details(request.Read<GetPlayerInspectData>().PlayerId) ?? throw new Refusal("This player doesn't exist.")));
        server.Requests.Add(PacketType.SearchPlayer, ErrorPacketCode.SearchPlayerError, SearchPlayer);
        server.Requests.Add(PacketType.GetGameFeatures, ErrorPacketCode.GameFeaturesError, request =>
            request.Answer(PacketType.GameFeatures, new GameFeaturesData { Features = Features() }));
    }

    /// <summary>Returns the player who requested a one-time code for the Discord link, or null if the code is unknown or has expired.</summary>
    public string? OwnerOfDiscordCode(string code) => discordCodes.GetValueOrDefault(code);

    private Dictionary<string, object?> Features()
    {
        var features = server.Content.Features.Value.ToDictionary(page => page, object? (_) => true);
        if (server.Faults.TextOf("features", "false") is { } off)
            features[off] = false;
        if (server.Faults.TextOf("features", "text") is { } wrongType)
            features[wrongType] = "true";
        if (server.Faults.TextOf("features", "missing") is { } missing)
            features.Remove(missing);
        return features;
    }

    private void SaveGame(Request request)
    {
        if (request.Data.ValueKind != JsonValueKind.Object
            || !request.Data.TryGetProperty("save_data", out var save)
            || Saves.AgeOf(save) is not { } age)
            throw new Refusal("The save is incomplete and wasn't stored.");
        server.Saves.Store(request.Player, request.From.Run, age, save);
        server.Purses.NoteDay(request.Player, DateOnly.FromDateTime(server.Time.GetUtcNow().UtcDateTime));
        request.Answer(PacketType.SaveGameSuccess);
    }

    private void SearchPlayer(Request request)
    {
        var data = request.Read<SearchPlayerData>();
        var found = server.Profiles.Search(data.PlayerName, data.WithoutGuild);
        // Guilds use this search to find new members, so reserve half of the list for players without a guild.
        var free = server.Profiles.Search(data.PlayerName, withoutGuild: true);
        request.Answer(PacketType.SearchPlayerResults, new SearchPlayerResultsData
        {
            Players =
            [
                .. free.Take(Profiles.MaxFound / 2).UnionBy(found, static person => person.Id).Take(Profiles.MaxFound).Select(server.Profiles.Summary),
            ],
        });
    }

    /// <summary>Records a purchase, once per transaction and without the receipt itself.</summary>
    private void ProductPurchased(Request request)
    {
        if (request.Data.ValueKind != JsonValueKind.Object || !request.Data.TryGetProperty("receipt", out var receipt))
            return;
        string? Text(string name) =>
            receipt.ValueKind == JsonValueKind.Object && receipt.TryGetProperty(name, out var value) && value.ValueKind == JsonValueKind.String
                ? value.GetString()
                : null;
        if (Text("transaction") is { Length: <= MaxPurchaseTextLength } id && Text("product") is { Length: <= MaxPurchaseTextLength } product)
            server.Data.Run(
                "INSERT OR IGNORE INTO purchase (player, id, product, bought) VALUES ($1, $2, $3, $4)",
                request.Player,
                id,
                product,
                server.Clock.UtcNow.Stored());
    }

    private void ViewDiscordToken(Request request)
    {
        foreach (string old in discordCodes.Where(entry => entry.Value == request.Player).Select(entry => entry.Key).ToList())
            discordCodes.Remove(old);
        string code = Secrets.Text(8);
        discordCodes[code] = request.Player;
        server.Queue.Later(discordCodeLifetime, () => discordCodes.Remove(code));
        request.Answer(PacketType.DiscordToken, new DiscordTokenData { DiscordToken = code });
        // Without an administrator, nobody could link the account, and the game's reminder would never go away. So link it automatically.
        if (!server.IsForOthers)
            server.Queue.Later(discordLinkDelay, () =>
            {
                if (OwnerOfDiscordCode(code) is { } player && server.Accounts.Find(player) is { Discord: null })
                    LinkDiscord(player, SimulatedDiscordId);
            });
    }

    public void LinkDiscord(string player, string discordId)
    {
        server.Accounts.SetDiscord(player, discordId);
        server.Sessions.Send(player, PacketType.UpdateDiscordId, new UpdateDiscordIdData { DiscordId = discordId });
    }
}
