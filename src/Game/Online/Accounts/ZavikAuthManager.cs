using System.Security.Cryptography;
using Newtonsoft.Json;

namespace Game;

/// <summary>How the player signs in. Stored as a number, so the values must not change.</summary>
public enum AuthType
{
    Apple = 0,
    GooglePlayGames = 1,
    Guest = 2,
    NotDetermined = 3,
    Facebook = 4,
}

public enum AccountLinkType
{
    Apple = 0,
    GooglePlayGames = 1,
    Facebook = 2,
}

/// <summary>What to do after Google Play Games has authenticated the player.</summary>
public enum GooglePlayAfterLoginBehavior
{
    Login = 0,
    Link = 1,
}

/// <summary>How the player last signed in. Never contains credentials: <see cref="idToken"/> is always empty.</summary>
public class AuthData(AuthType authType, string idToken)
{
    public AuthType authType = authType;

    /// <summary>Not used by the game.</summary>
    public string idToken = idToken;

    public static AuthData Empty => new(AuthType.NotDetermined, "");
}

/// <summary>
/// Signs the player in and links outside accounts. A successful sign-in raises <see cref="IPlayerAccounts.SignedIn"/>. All other results are reported by
/// the events of this class.
/// </summary>
public class ZavikAuthManager : Component
{
    private const string BaseAuthFileKey = "QVAuthData";
    private const float platformTimeout = 30;

    /// <summary>The account service that has been initialized. Static, because other instances of this class must not initialize it again.</summary>
    private static IPlayerAccounts? initializedServices;

    private AuthData authData = AuthData.Empty;
    private Call platformTimer;

    /// <summary>Raised when the game starts to sign in or to link an account.</summary>
    public Event OnAuthStart = new();

    /// <summary>Raised when signing in or linking an account has failed. Argument: an error message for the player.</summary>
    public Event<string> OnAuthFail = new();

    public Event<AccountLinkType> OnLinkSuccess = new();

    /// <summary>How the player last signed in. Setting this also stores it on the device.</summary>
    [NotAuthored]
    public AuthData AuthData
    {
        get => authData;
        set
        {
            authData = value;
            SaveAuthData();
        }
    }

    [NotAuthored] public GooglePlayAfterLoginBehavior GooglePlayAfterLogin { get; set; }

    private static OutsideServices Services => OutsideServices.Current;

    // These keys contain the server, because the player signs in to each server separately.
    private static string AuthFileKey => BaseAuthFileKey + Services.ServerElsewhere;

    private static string ReturnAuthTypeKey => "WayBack" + Services.ServerElsewhere;

    /// <summary>
    /// Type of the linked account that the player last logged out of on this device, so that they can return to that hero. Null if there is none, or if they
    /// have already returned.
    /// </summary>
    public static AuthType? ReturnAuthType => Preferences.Has(ReturnAuthTypeKey) ? (AuthType)Preferences.GetInt(ReturnAuthTypeKey) : null;

    public void SaveAuthData() => Preferences.SetString(AuthFileKey, JsonConvert.SerializeObject(authData));

    public void LoadAuthData()
    {
        // Preferences from older versions have the same key for all servers.
        string stored = Preferences.GetString(AuthFileKey, Preferences.GetString(BaseAuthFileKey));
        if (stored.Length > 0)
            AuthData = new(JsonConvert.DeserializeObject<AuthData>(stored)?.authType ?? AuthType.NotDetermined, "");
    }

    public void InitAuthData()
    {
        LoadAuthData();
        // Without a stored session, the player has to choose how to sign in. This changes only the value in memory, not the stored one.
        if (!Services.Accounts.HasCachedSession)
            authData = AuthData.Empty;
    }

    /// <summary>Resumes the last session, so that the player doesn't have to sign in again.</summary>
    public void AutoLogin() => AutoLoginAsync().Forget();

    private async Task AutoLoginAsync()
    {
        try
        {
            if (AuthData.authType is AuthType.NotDetermined || !Enum.IsDefined(AuthData.authType))
                throw new InvalidOperationException("Invalid auth type");
            OnAuthStart.Raise();
            await SignInAnonymouslyAsync(updateAuthData: false);
        }
        catch (Exception e)
        {
            Fail(e.Message);
        }
    }

    public void LoginAsGuest()
    {
        OnAuthStart.Raise();
        SignInAnonymouslyAsync(updateAuthData: true).Forget();
    }

    public void LoginWithGooglePlayGames() => AskGooglePlayGames(GooglePlayAfterLoginBehavior.Login);

    public void LinkWithGooglePlayGames() => AskGooglePlayGames(GooglePlayAfterLoginBehavior.Link);

    public void LoginWithFacebook() => AskFacebook(isLink: false);

    public void LinkWithFacebook() => AskFacebook(isLink: true);

    /// <summary>Saves the game and logs the player out.</summary>
    /// <param name="resultCallback">Receives false if the save couldn't be sent. The player then stays signed in.</param>
    public void Logout(Action<bool> resultCallback) => this.SaveAndWait(isSaved =>
    {
        if (!isSaved)
        {
            Log.Error("Failed to save data before logout.");
            resultCallback(false);
            return;
        }
        Services.GameServices.SignOut();
        Services.Accounts.SignOut(clearCredentials: true);
        if (AuthData.authType is AuthType.GooglePlayGames or AuthType.Facebook)
            Preferences.SetInt(ReturnAuthTypeKey, (int)AuthData.authType);
        AuthData = AuthData.Empty;
        ST.SaveManager.isApplicationQuitBecauseOfLogout = true;
        Log.Info("Remote save done before logout, logged out successfully.");
        resultCallback(true);
    });

    public async Task DeleteAccount()
    {
        await Services.Accounts.DeleteAccount();
        AuthData = AuthData.Empty;
        Services.GameServices.SignOut();
        ST.SaveManager.isApplicationQuitBecauseOfLogout = true;
    }

    public async Task<List<AccountLinkType>> GetLinkedAccountTypes()
    {
        var player = await Services.Accounts.GetPlayerInformation();
        (AccountLinkType Type, string Id)[] identities =
        [
            (AccountLinkType.Apple, player.AppleId),
            (AccountLinkType.GooglePlayGames, player.GooglePlayGamesId),
            (AccountLinkType.Facebook, player.FacebookId),
        ];
        return [.. identities.Where(identity => !string.IsNullOrEmpty(identity.Id)).Select(identity => identity.Type)];
    }

    protected override void Created() => StartServices().Forget();

    private async Task StartServices()
    {
        if (initializedServices != Services.Accounts)
        {
            initializedServices = Services.Accounts;
            await Services.Accounts.Initialize();
        }
        Services.GameServices.AuthenticationStatusChanged += OnGooglePlayAuthStatusChange;
        InitAuthData();
    }

    protected override void Destroyed() => Services.GameServices.AuthenticationStatusChanged -= OnGooglePlayAuthStatusChange;

    private void Fail(string message)
    {
        Log.Error(message);
        OnAuthFail.Raise(message);
    }

    private Task SignInAnonymouslyAsync(bool updateAuthData) => SignIn(
        Services.Accounts.SignInAnonymously(), updateAuthData ? AuthType.Guest : null, "Sign in anonymously succeeded!");

    private async Task SignIn(Task request, AuthType? typeToStore, string success)
    {
        try
        {
            await request;
        }
        catch (ServiceException e)
        {
            AuthData = AuthData.Empty;
            Fail(e.Message);
            return;
        }
        if (typeToStore is { } type)
            AuthData = new(type, "");
        if (typeToStore == ReturnAuthType)
            Preferences.Delete(ReturnAuthTypeKey);
        Log.Info(success);
    }

    private async Task Link(Task request, AuthType typeToStore, AccountLinkType linked)
    {
        try
        {
            await request;
        }
        catch (ServiceException e)
        {
            // Unlike a failed sign-in, a failed attempt to link an account doesn't clear AuthData.
            Fail(e.Message);
            return;
        }
        AuthData = new(typeToStore, "");
        OnLinkSuccess.Raise(linked);
    }

    /// <summary>Asks Google Play Games for a code, which the account service needs to sign the player in or to link the account.</summary>
    private void AskGooglePlayGames(GooglePlayAfterLoginBehavior then)
    {
        GooglePlayAfterLogin = then;
        OnAuthStart.Raise();
        if (!Services.GameServices.IsAvailable)
        {
            OnAuthFail.Raise("Game services are not available.");
            return;
        }
        platformTimer = Calls.After(this, platformTimeout, () => Fail("Game services didn't respond."), realTime: true);
        Services.GameServices.Authenticate();
    }

    private void OnGooglePlayAuthStatusChange(GameServicesStatus? result, string? error)
    {
        if (result is null)
        {
            platformTimer.Cancel();
            OnAuthFail.Raise(error ?? "");
            Log.Error("Failed login with error : " + error);
            return;
        }
        Log.Info("Received auth status change event");
        Log.Info("Auth status: " + result);
        if (result != GameServicesStatus.Authenticated)
            return;
        platformTimer.Cancel();
        Services.GameServices.LoadServerCredentials(TakeCredentials);
    }

    private void TakeCredentials(string? authCode, string? error)
    {
        if (authCode is null)
        {
            OnAuthFail.Raise(error ?? "");
            Log.Error("Loading server credentials failed with error. Error: " + error);
        }
        else if (GooglePlayAfterLogin == GooglePlayAfterLoginBehavior.Link)
            Link(Services.Accounts.LinkWithGooglePlayGames(authCode), AuthType.GooglePlayGames, AccountLinkType.GooglePlayGames).Forget();
        else
            SignIn(Services.Accounts.SignInWithGooglePlayGames(authCode), AuthType.GooglePlayGames, "SignIn is successful.").Forget();
    }

    private void AskFacebook(bool isLink)
    {
        OnAuthStart.Raise();
        string[] permissions = ["public_profile"];
        if (Services.SocialNetwork.NeedsTrackingLogin)
            Services.SocialNetwork.LogInWithTracking(permissions, GenerateNonce(32), result => HandleResult(result, isLink));
        else
            Services.SocialNetwork.LogIn(permissions, result => HandleResult(result, isLink));
    }

    private void HandleResult(SocialLoginResult? result, bool isLink)
    {
        const string errorPrefix = "[Facebook Login] Cancelled or failed with error: ";
        if (result is null)
            Fail("Facebook login result is null.");
        else if (!string.IsNullOrEmpty(result.Error))
            OnAuthFail.Raise(errorPrefix + result.Error);
        else if (result.Cancelled)
            OnAuthFail.Raise(errorPrefix + result.RawResult);
        else if (string.IsNullOrEmpty(result.RawResult))
            OnAuthFail.Raise("[Facebook Login] empty result");
        else
        {
            Log.Info("[Facebook Login] Login successful");
            TakeToken(Services.SocialNetwork.AccessToken, isLink);
        }
    }

    private void TakeToken(string? token, bool isLink)
    {
        if (string.IsNullOrEmpty(token))
            OnAuthFail.Raise("[Facebook Login] Token was null or empty");
        else if (isLink)
            Link(Services.Accounts.LinkWithFacebook(token), AuthType.Facebook, AccountLinkType.Facebook).Forget();
        else
            SignIn(Services.Accounts.SignInWithFacebook(token), AuthType.Facebook, "SignIn is successful.").Forget();
    }

    private static string GenerateNonce(int length)
    {
        string nonce = "";
        while (nonce.Length < length)
            nonce += string.Concat(Convert.ToBase64String(RandomNumberGenerator.GetBytes(length)).Where(char.IsAsciiLetterOrDigit));
        return nonce[..length];
    }
}
