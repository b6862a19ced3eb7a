namespace Protocol;

/// <summary>The player-account service. Failed tasks throw a <see cref="ServiceException"/>.</summary>
public interface IPlayerAccounts
{
    /// <summary>Raised after every successful sign-in.</summary>
    event Action? SignedIn;

    bool IsInitialized { get; }

    /// <summary>Whether a session from an earlier sign-in is stored on this device.</summary>
    bool HasCachedSession { get; }

    bool IsSignedIn { get; }

    /// <summary>Whether the player is signed in with a valid access token.</summary>
    bool IsAuthorized { get; }

    bool IsExpired { get; }

    string? PlayerId { get; }

    string? AccessToken { get; }

    /// <summary>Initializes the service. Await this before any other call.</summary>
    Task Initialize();

    /// <summary>Signs in to the account of the cached session, even if it is linked. Without a cached session, usually creates a new account.</summary>
    Task SignInAnonymously();

    Task SignInWithGooglePlayGames(string serverAuthCode);

    Task SignInWithFacebook(string accessToken);

    Task LinkWithGooglePlayGames(string serverAuthCode);

    Task LinkWithFacebook(string accessToken);

    Task<PlayerInformation> GetPlayerInformation();

    /// <summary>
    /// Ends the session. If <paramref name="clearCredentials"/> is true, also removes it from the cache, so that the next start can't
    /// resume it.
    /// </summary>
    void SignOut(bool clearCredentials = false);

    Task DeleteAccount();
}

/// <summary>Data about the signed-in account. Ids that aren't linked are empty.</summary>
public sealed record PlayerInformation(DateTime? CreatedAt, string AppleId, string GooglePlayGamesId, string FacebookId);
