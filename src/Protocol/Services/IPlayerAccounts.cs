namespace Protocol;

/// <summary>The player-account service. Its tasks fail with a <see cref="ServiceException"/>.</summary>
public interface IPlayerAccounts
{
    /// <summary>Any sign-in has succeeded, whatever its kind.</summary>
    event Action? SignedIn;

    bool IsInitialized { get; }

    /// <summary>An earlier sign-in left a session on this device.</summary>
    bool HasCachedSession { get; }

    bool IsSignedIn { get; }

    /// <summary>Signed in, and the access token still holds.</summary>
    bool IsAuthorized { get; }

    bool IsExpired { get; }

    string? PlayerId { get; }

    string? AccessToken { get; }

    /// <summary>Must complete before any other call.</summary>
    Task Initialize();

    /// <summary>Resumes the cached session's account, whatever it is linked to; without one makes a new account.</summary>
    Task SignInAnonymously();

    Task SignInWithGooglePlayGames(string serverAuthCode);

    Task SignInWithFacebook(string accessToken);

    Task LinkWithGooglePlayGames(string serverAuthCode);

    Task LinkWithFacebook(string accessToken);

    Task<PlayerInformation> GetPlayerInformation();

    /// <summary>Ends the session; with <paramref name="clearCredentials"/> the next start has no cached one either.</summary>
    void SignOut(bool clearCredentials = false);

    Task DeleteAccount();
}

/// <summary>What the service knows of the signed-in account. The ids are empty while nothing is linked.</summary>
public sealed record PlayerInformation(DateTime? CreatedAt, string AppleId, string GooglePlayGamesId, string FacebookId);
