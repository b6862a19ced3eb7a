using System.Text.Json;

namespace Server;

/// <summary>Content files for the server and the simulated outside services, in content/server. They can be edited while the server is running.</summary>
internal sealed class ServerContent(string folder, ServerLog log)
{
    /// <summary>Gift codes and their records, in the format that the game reads.</summary>
    public WatchedFile<Dictionary<string, JsonElement>> GiftCodes { get; } = new(Path.Combine(folder, "gift-codes.json"), [], log);

    public WatchedFile<Dictionary<string, JsonElement>> RemoteConfiguration { get; } = new(Path.Combine(folder, "remote-config.json"), [], log);

    /// <summary>Names of the pages that are enabled in the game.</summary>
    public WatchedFile<string[]> Features { get; } = new(Path.Combine(folder, "features.json"), [], log);

    public WatchedFile<Dictionary<string, ProductOffer>> Products { get; } = new(Path.Combine(folder, "products.json"), [], log);

    public WatchedFile<GuildRules> Guilds { get; } = new(Path.Combine(folder, "guilds.json"), new(), log);

    public WatchedFile<RaidRules> Raids { get; } = new(Path.Combine(folder, "raids.json"), new(), log);

    public WatchedFile<LeaderboardRules> Leaderboards { get; } = new(Path.Combine(folder, "leaderboards.json"), new(), log);

    /// <summary>Messages that the server sends to players, by name.</summary>
    public WatchedFile<Dictionary<string, MailTemplate>> Mails { get; } = new(Path.Combine(folder, "mails.json"), [], log);

    public WatchedFile<PopulationRules> Population { get; } = new(Path.Combine(folder, "population.json"), new(), log);

    /// <summary>Returns the content folder next to the program, or the one in the nearest folder above it (for tests and development).</summary>
    public static string Locate()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder is not null; folder = folder.Parent)
            if (Path.Combine(folder.FullName, "content", "server") is var found && Directory.Exists(found))
                return found;
        throw new ServerStartException("The folder content/server is missing next to the program.");
    }
}

internal sealed record ProductOffer(string Title, string PriceText, decimal Price);
