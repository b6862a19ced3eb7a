namespace Protocol;

/// <summary>
/// Everything the game reaches outside itself, behind interfaces. The program (or a test) fills <see cref="Current"/> before the first
/// scene starts. All members are called on the game's thread and answer there.
/// </summary>
public sealed class OutsideServices
{
    private static OutsideServices? current;

    public static OutsideServices Current
    {
        get => current ?? throw new InvalidOperationException("The program has not set OutsideServices.Current yet.");
        set => current = value;
    }

    /// <summary>False in tools that show a part of the game alone.</summary>
    public static bool AreSet => current is not null;

    /// <summary>A new, unconnected socket to the game server.</summary>
    public required Func<GameSocket> NewSocket { get; init; }

    /// <summary>False while the server runs on this machine: then the game can be played without a network.</summary>
    public bool NeedsNetwork { get; set; }

    /// <summary>Tells somebody else's server from all others; empty at home.</summary>
    public string ServerElsewhere { get; init; } = "";

    /// <summary>The key pair in force until the login, shared with the server.</summary>
    public required string LoginKey { get; init; }

    public required string LoginIv { get; init; }

    /// <summary>The 20 characters that, with the player's id, mask a save from the cloud.</summary>
    public string ScrambleText => ServerInvitation.ScrambleText(LoginKey);

    public required IPlayerAccounts Accounts { get; init; }

    public required IPlatformGameServices GameServices { get; init; }

    public required ISocialNetwork SocialNetwork { get; init; }

    public required ICloudServices Cloud { get; init; }

    public required IRemoteConfiguration Configuration { get; init; }

    public required IStore Store { get; init; }

    public required IRewardedVideos Videos { get; init; }

    public required INotifications Notifications { get; init; }
}

/// <summary>An outside service has failed; the message can be shown.</summary>
public abstract class ServiceException(string message) : Exception(message);

/// <summary>The service refuses who is asking.</summary>
public sealed class AuthenticationFailedException(string message) : ServiceException(message);

/// <summary>The request itself failed, or got no answer.</summary>
public sealed class RequestFailedException(string message) : ServiceException(message);
