namespace Server;

public sealed record StandInOptions
{
    /// <summary>The game's own screens for purchases and videos.</summary>
    public required ITestDialogs Dialogs { get; init; }

    /// <summary>Where device.json lies. Null keeps it in memory.</summary>
    public string? DataFolder { get; init; }

    /// <summary>Picks or makes a named account, so that two players can share a machine.</summary>
    public string? PlayerName { get; init; }

    /// <summary>What everybody has at home besides the play money of each day: for those who test purchases.</summary>
    public decimal Savings { get; init; }

    /// <summary>Null finds the authored files beside the program.</summary>
    public string? ContentFolder { get; init; }

    public TimeProvider Time { get; init; } = TimeProvider.System;

    public Action<string>? Log { get; init; }
}

/// <summary>Makes all outside services of one game.</summary>
public static class StandIns
{
    /// <summary>For a game with its own server in the same process. One that does not listen is reached through memory.</summary>
    public static OutsideServices For(GameServer server, StandInOptions options) => Make(
        new LocalServiceClient(server, options.Time),
        () => server.Invitation is { } invitation ? new TlsSocket(invitation) : new MemorySocket(server.Connect),
        server.LoginKeys,
        server.Faults,
        null,
        options);

    /// <summary>For a guest of somebody else's server.</summary>
    public static OutsideServices For(ServerInvitation invitation, Faults faults, StandInOptions options) => Make(
        new HttpServiceClient(invitation, options.Time),
        () => new TlsSocket(invitation),
        new KeyPair(invitation.LoginKey, invitation.LoginIv),
        faults,
        invitation.Fingerprint,
        options);

    private static OutsideServices Make(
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
            throw new ServerStartException("A player's name after --player has 1 to 40 letters and digits.");
        string file = options.PlayerName is null ? "device.json" : $"device-{options.PlayerName}.json";
        return options.DataFolder is null ? null : Path.Combine(options.DataFolder, file);
    }
}
