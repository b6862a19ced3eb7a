using System.Net;
using System.Text.Json;

namespace Server;

/// <summary>Settings that the owner of a server can edit, stored as server.json in the data folder.</summary>
public sealed record ServerSettings
{
    public const string FileName = "server.json";

    /// <summary>Default key, secure enough between a game and its own server. A server for others needs its own keys.</summary>
    private const string SampleKey = "q7Hd2LmX9sVb4TzR8wKc1NfY6gJp3AeU";
    private const string SampleIv = "Zk5Tn8Qw2Rb7Mx4C";
    private const string SampleTesterCode = "LET-ME-TEST";

    /// <summary>Address to listen on, unless another one is given with <c>--listen</c>.</summary>
    public string Listen { get; init; } = "127.0.0.1:9002";

    /// <summary>Key that both sides use until the login: 32 letters and digits.</summary>
    public string LoginKey { get; init; } = SampleKey;

    /// <summary>Initialization vector that both sides use until the login: 16 letters and digits.</summary>
    public string LoginIv { get; init; } = SampleIv;

    /// <summary>Oldest version of the game that may connect. Players with an older one are asked to update. Empty to allow all versions.</summary>
    public string LowestGameVersion { get; init; } = "";

    /// <summary>Whether to add simulated players and guilds.</summary>
    public bool InventedPlayers { get; init; } = true;

    public string[] TesterCodes { get; init => field = value ?? []; } = [SampleTesterCode];

    internal bool HasSamples => LoginKey == SampleKey || LoginIv == SampleIv || TesterCodes.Contains(SampleTesterCode);

    /// <summary>Loads the settings. Creates the file on the first start, with random keys if the server is for others.</summary>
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
            : throw new ServerStartException($"{FileName}: \"loginKey\" must have 32 letters or digits, and \"loginIv\" 16.");

    internal IPEndPoint ListenAddress() =>
        IPEndPoint.TryParse(Listen ?? "", out var address) && IPAddress.IsLoopback(address.Address)
            ? address
            : throw new ServerStartException(
                $"{FileName}: \"listen\" must be a local address, such as 127.0.0.1:9002. To accept other players, use --listen.");
}
