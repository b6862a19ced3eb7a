namespace Protocol;

/// <summary>
/// All services outside the game, behind interfaces. Set <see cref="Current"/> before the first scene starts. Call the members on the
/// game's thread, where they also invoke their callbacks.
/// </summary>
public sealed class OutsideServices
{
    private static OutsideServices? current;

    public static OutsideServices Current
    {
        get => current ?? throw new InvalidOperationException("The program has not set OutsideServices.Current yet.");
        set => current = value;
    }

    /// <summary>Whether <see cref="Current"/> has been set. It isn't in tools that show only a part of the game.</summary>
    public static bool AreSet => current is not null;

    /// <summary>Creates an unconnected socket to the game server.</summary>
    public required Func<GameSocket> NewSocket { get; init; }

    /// <summary>Whether the game needs a network connection. False if the server runs on this device.</summary>
    public bool NeedsNetwork { get; set; }

    /// <summary>Identifies the server if it is somebody else's. Empty for the game's own server.</summary>
    public string ServerElsewhere { get; init; } = "";

    /// <summary>Key that the game and the server use until the login, together with <see cref="LoginIv"/>.</summary>
    public required string LoginKey { get; init; }

    public required string LoginIv { get; init; }

    /// <summary>Text (20 characters) that scrambles a save from the cloud, together with the player's id.</summary>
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

/// <summary>Thrown when an outside service has failed. The message can be shown to the player.</summary>
public abstract class ServiceException(string message) : Exception(message);

/// <summary>Thrown when the service rejects the player's sign-in.</summary>
public sealed class AuthenticationFailedException(string message) : ServiceException(message);

/// <summary>Thrown when a request has failed or wasn't answered.</summary>
public sealed class RequestFailedException(string message) : ServiceException(message);
