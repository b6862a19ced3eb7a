using System.Net;
using System.Text.Json;

namespace Server;

/// <summary>The settings that the owner of a server edits, kept as server.json in the data folder.</summary>
public sealed record ServerSettings
{
    public const string FileName = "server.json";

    /// <summary>Good enough between a game and its own server; a server for others needs a pair of its own.</summary>
    private const string SampleKey = "q7Hd2LmX9sVb4TzR8wKc1NfY6gJp3AeU";
    private const string SampleIv = "Zk5Tn8Qw2Rb7Mx4C";
    private const string SampleTesterCode = "LET-ME-TEST";

    /// <summary>Where the server listens unless the program is told otherwise.</summary>
    public string Listen { get; init; } = "127.0.0.1:9002";

    /// <summary>32 letters and digits that both sides use until the login.</summary>
    public string LoginKey { get; init; } = SampleKey;

    /// <summary>16 letters and digits that both sides use until the login.</summary>
    public string LoginIv { get; init; } = SampleIv;

    /// <summary>Older games are asked to update. Empty lets all in.</summary>
    public string LowestGameVersion { get; init; } = "";

    /// <summary>Whether invented players and guilds keep the real ones company.</summary>
    public bool InventedPlayers { get; init; } = true;

    public string[] TesterCodes { get; init => field = value ?? []; } = [SampleTesterCode];

    internal bool HasSamples => LoginKey == SampleKey || LoginIv == SampleIv || TesterCodes.Contains(SampleTesterCode);

    /// <summary>The file's settings. A first start writes them, with secrets of its own when the server is for others.</summary>
    internal static WatchedFile<ServerSettings> Load(DataFolder folder, bool forOthers, ServerLog log)
    {
        string? path = folder.FileNamed(FileName);
        var first = forOthers
            ? new ServerSettings { LoginKey = Secrets.Text(32), LoginIv = Secrets.Text(16), TesterCodes = [] }
            : new ServerSettings();
        if (path is not null && !File.Exists(path))
            AtomicFile.Write(path, JsonSerializer.SerializeToUtf8Bytes(first, ServerJson.Files), secret: true);
        return new WatchedFile<ServerSettings>(path, first, log);
    }

    internal KeyPair LoginKeys() =>
        LoginKey is { Length: 32 } && LoginIv is { Length: 16 } && (LoginKey + LoginIv).All(char.IsAsciiLetterOrDigit)
            ? new KeyPair(LoginKey, LoginIv)
            : throw new ServerStartException($"{FileName}: \"loginKey\" has 32 letters and digits, \"loginIv\" has 16.");

    internal IPEndPoint ListenAddress() =>
        IPEndPoint.TryParse(Listen ?? "", out var address) && IPAddress.IsLoopback(address.Address)
            ? address
            : throw new ServerStartException(
                $"{FileName}: \"listen\" must be an address of this machine alone, such as 127.0.0.1:9002. Serving others takes --listen.");
}
