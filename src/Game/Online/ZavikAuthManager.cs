using System.Security.Cryptography;
using Newtonsoft.Json;

namespace Game;

/// <summary>Stored as its number.</summary>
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

/// <summary>What a credential of the platform's game services is for.</summary>
public enum GooglePlayAfterLoginBehavior
{
    Login = 0,
    Link = 1,
}

/// <summary>The remembered sign-in. It never holds a credential: the text is always empty.</summary>
public class AuthData(AuthType authType, string idToken)
{
    public AuthType authType = authType;
    public string idToken = idToken;

    public static AuthData Empty => new(AuthType.NotDetermined, "");
}

/// <summary>
/// Signs the player in and links the account to outside identities. Success is the player-account service's own event; every other end
/// of an attempt comes from here.
/// </summary>
public partial class ZavikAuthManager : Component
{
    private const string HomeAuthFileKey = "QVAuthData";
    private const float platformPatience = 30;

    /// <summary>The services that were initialised, once for all managers.</summary>
    private static IPlayerAccounts? initializedServices;

    private AuthData authData = AuthData.Empty;
    private Call platformLimit;

    /// <summary>A sign-in or a link begins.</summary>
    public event Action? OnAuthStart;

    /// <summary>With a text for the player.</summary>
    public event Action<string>? OnAuthFail;

    public event Action<AccountLinkType>? OnLinkSuccess;

    /// <summary>Setting it stores it.</summary>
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

    // Like the session: each server has its own.
    private static string AuthFileKey => HomeAuthFileKey + Services.ServerElsewhere;

    private static string WayBackKey => "WayBack" + Services.ServerElsewhere;

    /// <summary>The kind of sign-in that finds the hero again who was logged out here last; null when there is none, or he has come back.</summary>
    public static AuthType? WayBack => Preferences.Has(WayBackKey) ? (AuthType)Preferences.GetInt(WayBackKey) : null;

    public void SaveAuthData() => Preferences.SetString(AuthFileKey, JsonConvert.SerializeObject(authData));

    public void LoadAuthData()
    {
        // Once there was one for all servers.
        string stored = Preferences.GetString(AuthFileKey, Preferences.GetString(HomeAuthFileKey));
        if (stored.Length > 0)
            AuthData = new(JsonConvert.DeserializeObject<AuthData>(stored)?.authType ?? AuthType.NotDetermined, "");
    }

    public void InitAuthData()
    {
        LoadAuthData();
        // Forgotten for this run only: on another server the player may be unknown, while his own still knows him.
        if (!Services.Accounts.HasCachedSession)
            authData = AuthData.Empty;
    }

    /// <summary>Resumes the remembered sign-in.</summary>
    public void AutoLogin() => AutoLoginAsync().Forget();

    private async Task AutoLoginAsync()
    {
        try
        {
            if (AuthData.authType is AuthType.NotDetermined || !Enum.IsDefined(AuthData.authType))
                throw new InvalidOperationException("Invalid auth type");
            OnAuthStart?.Invoke();
            await SignInAnonymouslyAsync(false);
        }
        catch (Exception e)
        {
            Fail(e.Message);
        }
    }

    public void LoginAsGuest()
    {
        OnAuthStart?.Invoke();
        SignInAnonymouslyAsync(true).Forget();
    }

    public void LoginWithGooglePlayGames() => AskGooglePlayGames(GooglePlayAfterLoginBehavior.Login);

    public void LinkWithGooglePlayGames() => AskGooglePlayGames(GooglePlayAfterLoginBehavior.Link);

    public void LoginWithFacebook() => AskFacebook(isLink: false);

    public void LinkWithFacebook() => AskFacebook(isLink: true);

    /// <summary>Saves first; without that the player stays signed in and the answer is false.</summary>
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
            Preferences.SetInt(WayBackKey, (int)AuthData.authType);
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
        OnAuthFail?.Invoke(message);
    }

    // A failed sign-in forgets the remembered kind, a failed link keeps it.

    private Task SignInAnonymouslyAsync(bool updateAuthData) => SignIn(
        Services.Accounts.SignInAnonymously(), updateAuthData ? AuthType.Guest : null, "Sign in anonymously succeeded!");

    private async Task SignIn(Task request, AuthType? remembered, string success)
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
        if (remembered is { } type)
            AuthData = new(type, "");
        if (remembered == WayBack)
            Preferences.Delete(WayBackKey);
        Log.Info(success);
    }

    private async Task Link(Task request, AuthType remembered, AccountLinkType linked)
    {
        try
        {
            await request;
        }
        catch (ServiceException e)
        {
            Fail(e.Message);
            return;
        }
        AuthData = new(remembered, "");
        OnLinkSuccess?.Invoke(linked);
    }

    // Google Play Games: the platform authenticates, hands out a code, and the account service takes it.

    private void AskGooglePlayGames(GooglePlayAfterLoginBehavior then)
    {
        GooglePlayAfterLogin = then;
        OnAuthStart?.Invoke();
        if (!Services.GameServices.IsAvailable)
        {
            OnAuthFail?.Invoke("Game services are not available.");
            return;
        }
        platformLimit = Calls.After(this, platformPatience, () => Fail("Game services did not answer."), realTime: true);
        Services.GameServices.Authenticate();
    }

    private void OnGooglePlayAuthStatusChange(GameServicesStatus? result, string? error)
    {
        if (result is null)
        {
            platformLimit.Cancel();
            OnAuthFail?.Invoke(error ?? "");
            Log.Error("Failed login with error : " + error);
            return;
        }
        Log.Info("Received auth status change event");
        Log.Info("Auth status: " + result);
        if (result != GameServicesStatus.Authenticated)
            return;
        platformLimit.Cancel();
        Services.GameServices.LoadServerCredentials(TakeCredentials);
    }

    private void TakeCredentials(string? authCode, string? error)
    {
        if (authCode is null)
        {
            OnAuthFail?.Invoke(error ?? "");
            Log.Error("Loading server credentials failed with error. Error: " + error);
        }
        else if (GooglePlayAfterLogin == GooglePlayAfterLoginBehavior.Link)
            Link(Services.Accounts.LinkWithGooglePlayGames(authCode), AuthType.GooglePlayGames, AccountLinkType.GooglePlayGames).Forget();
        else
            SignIn(Services.Accounts.SignInWithGooglePlayGames(authCode), AuthType.GooglePlayGames, "SignIn is successful.").Forget();
    }

    // Facebook.

    private void AskFacebook(bool isLink)
    {
        OnAuthStart?.Invoke();
        string[] permissions = ["public_profile"];
        if (Services.SocialNetwork.NeedsTrackingLogin)
            Services.SocialNetwork.LogInWithTracking(permissions, GenerateNonce(32), result => HandleResult(result, isLink));
        else
            Services.SocialNetwork.LogIn(permissions, result => HandleResult(result, isLink));
    }

    private void HandleResult(SocialLoginResult? result, bool isLink)
    {
        const string Failure = "[Facebook Login] Cancelled or failed with error: ";
        if (result is null)
            Fail("Facebook login result is null.");
        else if (!string.IsNullOrEmpty(result.Error))
            OnAuthFail?.Invoke(Failure + result.Error);
        else if (result.Cancelled)
            OnAuthFail?.Invoke(Failure + result.RawResult);
        else if (string.IsNullOrEmpty(result.RawResult))
            OnAuthFail?.Invoke("[Facebook Login] empty result");
        else
        {
            Log.Info("[Facebook Login] Login successful");
            TakeToken(Services.SocialNetwork.AccessToken, isLink);
        }
    }

    private void TakeToken(string? token, bool isLink)
    {
        if (string.IsNullOrEmpty(token))
            OnAuthFail?.Invoke("[Facebook Login] Token was null or empty");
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
