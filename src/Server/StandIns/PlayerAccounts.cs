using Newtonsoft.Json.Linq;

namespace Server;

/// <summary>Signs the player in to the online services and keeps the session valid.</summary>
internal sealed class PlayerAccounts(
    ServiceClient services, DeviceFile device, Faults faults, TimeProvider time, string? playerName) : IPlayerAccounts, IDisposable
{
    private static readonly TimeSpan renewalMargin = TimeSpan.FromMinutes(5);

    /// <summary>
    /// Time between two checks of the session. A timer doesn't count the time during which the computer sleeps, but the session expires
    /// anyway.
    /// </summary>
    private static readonly TimeSpan checkInterval = TimeSpan.FromMinutes(1);

    private readonly Lock gate = new();
    private Session? session;
    private ITimer? checkTimer;

    public event Action? SignedIn;

    public bool IsInitialized { get; private set; }

    public bool HasCachedSession => device.Session is not null && !faults.Has("sign-in", "no-session");

    public bool IsSignedIn => session is not null;

    public bool IsAuthorized => IsSignedIn && !IsExpired && !faults.Has("cloud", "not-authorized");

    public bool IsExpired => faults.Has("sign-in", "expired") || session?.ExpiresAt <= time.GetUtcNow();

    public string? PlayerId => session?.Player;

    public string? AccessToken => session?.Token;

    /// <summary>Name given with <c>--player</c>, or null. On another person's server all players are guests, so it isn't used there.</summary>
    private string? Name => services.InProcess ? playerName : null;

    public Task Initialize()
    {
        if (faults.TextOf("sign-in", "initialization") is { } text)
            return Task.FromException(new RequestFailedException(TextOr(text, "The online services couldn't be initialized.")));
        IsInitialized = true;
        return Task.CompletedTask;
    }

    public async Task SignInAnonymously()
    {
        OpenSession(await Ask("sign-in/guest", GuestArguments()));
        SignedIn?.Invoke();
    }

    public Task SignInWithGooglePlayGames(string serverAuthCode) => SignInLinked("google", serverAuthCode);

    public Task SignInWithFacebook(string accessToken) => SignInLinked("facebook", accessToken);

    public Task LinkWithGooglePlayGames(string serverAuthCode) => Link("google", serverAuthCode);

    public Task LinkWithFacebook(string accessToken) => Link("facebook", accessToken);

    public async Task<PlayerInformation> GetPlayerInformation()
    {
        var information = await Ask("account/information", await Signed([]));
        return new PlayerInformation(
            faults.Has("sign-in", "no-creation-date") ? null : (DateTime?)information["created"],
            AppleId: "",
            (string?)information["google"] ?? "",
            (string?)information["facebook"] ?? "");
    }

    public void SignOut(bool clearCredentials = false)
    {
        CloseSession();
        if (clearCredentials)
            ClearCachedSession();
    }

    public async Task DeleteAccount()
    {
        if (faults.TextOf("sign-in", "deletion") is { } text)
            throw new RequestFailedException(TextOr(text, "The account couldn't be deleted."));

        var arguments = await Signed([]);
        // The renewal must stop first. Otherwise it could create the deleted account again.
        var deleted = session;
        CloseSession();
        try
        {
            await Ask("account/delete", arguments);
        }
        catch
        {
            if (deleted is not null)
                StartSession(deleted);
            throw;
        }
        device.Content.Purses.Remove(deleted?.Player ?? "");
        ClearCachedSession();
    }

    public void Dispose() => CloseSession();

    /// <summary>
    /// Adds the access token to the arguments of a request. Renews the session first if necessary, because it may have expired while the
    /// computer was asleep.
    /// </summary>
    internal async Task<JObject> Signed(JObject arguments)
    {
        if (session is { } current)
            await RenewIfDue(current);
        arguments["token"] = AccessToken;
        return arguments;
    }

    private static string TextOr(string text, string otherwise) => text.Length > 0 ? text : otherwise;

    private async Task SignInLinked(string kind, string code)
    {
        var arguments = GuestArguments();
        arguments["kind"] = kind;
        arguments["code"] = code;
        OpenSession(await Ask("sign-in/linked", arguments));
        SignedIn?.Invoke();
    }

    private async Task Link(string kind, string code) =>
        await Ask("account/link", await Signed(new JObject { ["kind"] = kind, ["code"] = code }));

    private Task<JObject> Ask(string operation, JObject arguments)
    {
        if (faults.TextOf("sign-in", "authentication") is { } refused)
            throw new AuthenticationFailedException(TextOr(refused, "The sign-in was refused."));
        if (faults.TextOf("sign-in", "request") is { } failed)
            throw new RequestFailedException(TextOr(failed, "The request failed."));
        return services.Ask(operation, arguments);
    }

    private JObject GuestArguments()
    {
        var cached = HasCachedSession ? device.Session : null;
        return new JObject
        {
            ["player"] = cached?.Player,
            ["secret"] = cached?.Secret,
            ["name"] = Name,
            ["newDevice"] = NewDevice(),
        };
    }

    /// <summary>
    /// Returns the platform identities from the device file if the file is new, so that the server can link them to this device's hero. Returns null
    /// on another person's server, or if the game was started with <c>--player</c>, which selects a different account.
    /// </summary>
    private JObject? NewDevice() => services.InProcess && playerName is null && device.Content.IsNew
        ? new JObject { ["google"] = device.Content.GoogleCode, ["facebook"] = device.Content.FacebookCode }
        : null;

    private void OpenSession(JObject answer)
    {
        var opened = new Session((string)answer["player"]!, (string)answer["token"]!, EndOf(answer));
        device.Session = new CachedSession(opened.Player, (string?)answer["secret"]);
        StartSession(opened);
    }

    private DateTimeOffset EndOf(JObject answer) => time.GetUtcNow().AddSeconds((double)answer["lasts"]!);

    private void StartSession(Session opened)
    {
        lock (gate)
        {
            session = opened;
            checkTimer?.Dispose();
            checkTimer = time.CreateTimer(_ => _ = CheckSession(opened), null, checkInterval, checkInterval);
        }
    }

    private async Task CheckSession(Session opened)
    {
        device.BringBack();
        await RenewIfDue(opened).ConfigureAwait(false);
    }

    /// <summary>
    /// Renews the session if it is about to expire. Without this, the game could neither save to the cloud nor redeem codes after an hour.
    /// </summary>
    private async Task RenewIfDue(Session ending)
    {
        if (ending.ExpiresAt - renewalMargin > time.GetUtcNow())
            return;
        try
        {
            Task<JObject> asked;
            lock (gate)
            {
                if (session != ending)
                    return;
                asked = services.Ask("sign-in/guest", GuestArguments());
            }
            var answer = await asked.ConfigureAwait(false);
            if (session == ending)
                StartSession(ending with { Token = (string)answer["token"]!, ExpiresAt = EndOf(answer) });
        }
        catch (ServiceException)
        {
            // The next check tries again.
        }
    }

    private void CloseSession()
    {
        lock (gate)
        {
            session = null;
            checkTimer?.Dispose();
            checkTimer = null;
        }
    }

    private void ClearCachedSession() => device.Session = null;

    private sealed record Session(string Player, string Token, DateTimeOffset ExpiresAt);
}
