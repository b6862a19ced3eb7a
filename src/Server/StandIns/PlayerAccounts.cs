using Newtonsoft.Json.Linq;

namespace Server;

/// <summary>The player-account service as this device sees it.</summary>
internal sealed class PlayerAccounts(
    ServiceClient services, DeviceFile device, Faults faults, TimeProvider time, string? playerName) : IPlayerAccounts, IDisposable
{
    private static readonly TimeSpan renewBefore = TimeSpan.FromMinutes(5);

    /// <summary>A timer does not count while the machine sleeps, but the session ends by the clock: so it looks often.</summary>
    private static readonly TimeSpan lookEvery = TimeSpan.FromMinutes(1);

    private readonly Lock gate = new();
    private Session? session;
    private ITimer? renewal;

    public event Action? SignedIn;

    public bool IsInitialized { get; private set; }

    public bool HasCachedSession => device.Session is not null && !faults.Has("sign-in", "no-session");

    public bool IsSignedIn => session is not null;

    public bool IsAuthorized => IsSignedIn && !IsExpired && !faults.Has("cloud", "not-authorized");

    public bool IsExpired => faults.Has("sign-in", "expired") || session?.ExpiresAt <= time.GetUtcNow();

    public string? PlayerId => session?.Player;

    public string? AccessToken => session?.Token;

    /// <summary>On a friend's server everybody is a guest like the others.</summary>
    private string? Name => services.InProcess ? playerName : null;

    public Task Initialize()
    {
        if (faults.TextOf("sign-in", "initialization") is { } text)
            return Task.FromException(new RequestFailedException(Or(text, "The online services could not be initialized.")));
        IsInitialized = true;
        return Task.CompletedTask;
    }

    public async Task SignInAnonymously()
    {
        Open(await Ask("sign-in/guest", GuestArguments()));
        SignedIn?.Invoke();
    }

    public Task SignInWithGooglePlayGames(string serverAuthCode) => SignInLinked("google", serverAuthCode);

    public Task SignInWithFacebook(string accessToken) => SignInLinked("facebook", accessToken);

    public Task LinkWithGooglePlayGames(string serverAuthCode) => Link("google", serverAuthCode);

    public Task LinkWithFacebook(string accessToken) => Link("facebook", accessToken);

    public async Task<PlayerInformation> GetPlayerInformation()
    {
        var known = await Ask("account/information", await Signed([]));
        return new PlayerInformation(
            faults.Has("sign-in", "no-creation-date") ? null : (DateTime?)known["created"],
            AppleId: "",
            (string?)known["google"] ?? "",
            (string?)known["facebook"] ?? "");
    }

    public void SignOut(bool clearCredentials = false)
    {
        Close();
        if (clearCredentials)
            Forget();
    }

    public async Task DeleteAccount()
    {
        if (faults.TextOf("sign-in", "deletion") is { } text)
            throw new RequestFailedException(Or(text, "The account could not be deleted."));

        var arguments = await Signed([]);
        // Before the account goes, the renewal must stop: in a world that does not know the player it would make him anew.
        var deleted = session;
        Close();
        try
        {
            await Ask("account/delete", arguments);
        }
        catch
        {
            if (deleted is not null)
                Keep(deleted);
            throw;
        }
        device.Content.Purses.Remove(deleted?.Player ?? "");
        Forget();
    }

    public void Dispose() => Close();

    /// <summary>Arguments of a request in the name of the signed-in player. When the machine has slept his session has ended before any timer looks.</summary>
    internal async Task<JObject> Signed(JObject arguments)
    {
        if (session is { } current)
            await RenewIfDue(current);
        arguments["token"] = AccessToken;
        return arguments;
    }

    private static string Or(string text, string otherwise) => text.Length > 0 ? text : otherwise;

    private async Task SignInLinked(string kind, string code)
    {
        var arguments = GuestArguments();
        (arguments["kind"], arguments["code"]) = (kind, code);
        Open(await Ask("sign-in/linked", arguments));
        SignedIn?.Invoke();
    }

    private async Task Link(string kind, string code) =>
        await Ask("account/link", await Signed(new JObject { ["kind"] = kind, ["code"] = code }));

    private Task<JObject> Ask(string operation, JObject arguments)
    {
        if (faults.TextOf("sign-in", "authentication") is { } refused)
            throw new AuthenticationFailedException(Or(refused, "The sign-in was refused."));
        if (faults.TextOf("sign-in", "request") is { } failed)
            throw new RequestFailedException(Or(failed, "The request failed."));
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
    /// What the platforms know a new device by, for the hero of this machine. Whoever plays under a name of his own is another player of it: the hero is
    /// not his.
    /// </summary>
    private JObject? NewDevice() => services.InProcess && playerName is null && device.Content.IsNew
        ? new JObject { ["google"] = device.Content.GoogleCode, ["facebook"] = device.Content.FacebookCode }
        : null;

    private void Open(JObject answer)
    {
        var opened = new Session((string)answer["player"]!, (string)answer["token"]!, EndOf(answer));
        device.Session = new CachedSession(opened.Player, (string?)answer["secret"]);
        Keep(opened);
    }

    private DateTimeOffset EndOf(JObject answer) => time.GetUtcNow().AddSeconds((double)answer["lasts"]!);

    private void Keep(Session opened)
    {
        lock (gate)
        {
            session = opened;
            renewal?.Dispose();
            renewal = time.CreateTimer(_ => _ = Look(opened), null, lookEvery, lookEvery);
        }
    }

    private async Task Look(Session opened)
    {
        device.BringBack();
        await RenewIfDue(opened).ConfigureAwait(false);
    }

    /// <summary>Without it the game could neither save to the cloud nor redeem a code after an hour of play.</summary>
    private async Task RenewIfDue(Session ending)
    {
        if (ending.ExpiresAt - renewBefore > time.GetUtcNow())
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
                Keep(ending with { Token = (string)answer["token"]!, ExpiresAt = EndOf(answer) });
        }
        catch (ServiceException)
        {
            // The next look tries again.
        }
    }

    private void Close()
    {
        lock (gate)
        {
            session = null;
            renewal?.Dispose();
            renewal = null;
        }
    }

    private void Forget() => device.Session = null;

    private sealed record Session(string Player, string Token, DateTimeOffset ExpiresAt);
}
