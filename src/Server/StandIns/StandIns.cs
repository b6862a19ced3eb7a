namespace Server;

public sealed record StandInOptions
{
    /// <summary>The game's windows for test purchases and test videos.</summary>
    public required ITestDialogs Dialogs { get; init; }

    /// <summary>Folder for the device file, or null to keep its content in memory.</summary>
    public string? DataFolder { get; init; }

    /// <summary>Name of the account to use or create. Allows two players to share a computer. Null for the usual account.</summary>
    public string? PlayerName { get; init; }

    /// <summary>Play money in addition to the daily amount, for testing purchases. Other people's servers ignore it.</summary>
    public decimal Savings { get; init; }

    /// <summary>Folder with the content files, or null to find it next to the program.</summary>
    public string? ContentFolder { get; init; }

    public TimeProvider Time { get; init; } = TimeProvider.System;

    public Action<string>? Log { get; init; }
}

/// <summary>Creates all outside services for a game. On a desktop most of them are simulated.</summary>
public static class StandIns
{
    /// <summary>
    /// Creates the services for a game with its own server in the same process. If that server doesn't listen, the game connects through
    /// memory.
    /// </summary>
    public static OutsideServices For(GameServer server, StandInOptions options) => Create(
        new LocalServiceClient(server, options.Time),
        () => server.Invitation is { } invitation ? new TlsSocket(invitation) : new MemorySocket(server.Connect),
        server.LoginKeys,
        server.Faults,
        serverElsewhere: null,
        options);

    /// <summary>Creates the services for a guest on another person's server.</summary>
    public static OutsideServices For(ServerInvitation invitation, Faults faults, StandInOptions options) => Create(
        new HttpServiceClient(invitation, options.Time),
        () => new TlsSocket(invitation),
        new KeyPair(invitation.LoginKey, invitation.LoginIv),
        faults,
        invitation.Fingerprint,
        options);

    private static OutsideServices Create(
        ServiceClient services, Func<GameSocket> newSocket, KeyPair keys, Faults faults, string? serverElsewhere, StandInOptions options)
    {
        var log = new ServerLog(options.Log);
        var content = new ServerContent(options.ContentFolder ?? ServerContent.Locate(), log);
        var device = new DeviceFile(DeviceFileOf(options), serverElsewhere, log);
        var accounts = new PlayerAccounts(services, device, faults, options.Time, options.PlayerName);
        return new OutsideServices
        {
            NewSocket = newSocket,
            NeedsNetwork = !services.InProcess,
            ServerElsewhere = serverElsewhere ?? "",
            LoginKey = keys.Key,
            LoginIv = keys.Iv,
            Accounts = accounts,
            GameServices = new PlatformGameServices(device, faults),
            SocialNetwork = new SocialNetwork(device, faults),
            Cloud = new CloudServices(services, accounts, faults),
            Configuration = new RemoteConfiguration(services, faults),
            Store = new TestStore(content, services, device, accounts, options.Dialogs, faults, options.Time, options.Savings),
            Videos = new TestVideos(options.Dialogs, faults),
            Notifications = new Notifications(device, faults),
        };
    }

    private static string? DeviceFileOf(StandInOptions options)
    {
        if (options.PlayerName is { } name && (name.Length is 0 or > 40 || !name.All(char.IsAsciiLetterOrDigit)))
            throw new ServerStartException("The name after --player must have 1 to 40 letters or digits.");
        string file = options.PlayerName is null ? "device.json" : $"device-{options.PlayerName}.json";
        return options.DataFolder is null ? null : Path.Combine(options.DataFolder, file);
    }
}
