using System.Text.Json;

namespace Server;

/// <summary>What is authored for the server and its stand-ins, in content/server. People may edit it while the server runs.</summary>
internal sealed class ServerContent(string folder, ServerLog log)
{
    /// <summary>Each code with its record, exactly as the game reads it.</summary>
    public WatchedFile<Dictionary<string, JsonElement>> GiftCodes { get; } = new(Path.Combine(folder, "gift-codes.json"), [], log);

    public WatchedFile<Dictionary<string, JsonElement>> RemoteConfiguration { get; } = new(Path.Combine(folder, "remote-config.json"), [], log);

    /// <summary>The pages of the game that are switched on.</summary>
    public WatchedFile<string[]> Features { get; } = new(Path.Combine(folder, "features.json"), [], log);

    public WatchedFile<Dictionary<string, ProductOffer>> Products { get; } = new(Path.Combine(folder, "products.json"), [], log);

    public WatchedFile<GuildRules> Guilds { get; } = new(Path.Combine(folder, "guilds.json"), new(), log);

    public WatchedFile<RaidRules> Raids { get; } = new(Path.Combine(folder, "raids.json"), new(), log);

    public WatchedFile<LeaderboardRules> Leaderboards { get; } = new(Path.Combine(folder, "leaderboards.json"), new(), log);

    /// <summary>The server's own letters.</summary>
    public WatchedFile<Dictionary<string, MailTemplate>> Mails { get; } = new(Path.Combine(folder, "mails.json"), [], log);

    public WatchedFile<PopulationRules> Population { get; } = new(Path.Combine(folder, "population.json"), new(), log);

    /// <summary>Beside the program, or in the nearest "content" folder above it (tests and the developer's checkout).</summary>
    public static string Locate()
    {
        for (var here = new DirectoryInfo(AppContext.BaseDirectory); here is not null; here = here.Parent)
            if (Path.Combine(here.FullName, "content", "server") is var found && Directory.Exists(found))
                return found;
        throw new ServerStartException("The folder content/server is missing beside the program.");
    }
}

internal sealed record ProductOffer(string Title, string PriceText, decimal Price);
