using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;

namespace Server;

/// <summary>
/// The server's side of the online services: sign-in, cloud functions, items, remote configuration and payments. A game in the same process
/// calls them directly; guests use the network. Runs on the rule queue.
/// </summary>
internal sealed partial class OnlineServices
{
    private const int MaxGuestAccountsPerDay = 20;
    private const string NoSession = "Your session has expired. Please sign in again.";

    private readonly GameServer server;
    private readonly Dictionary<string, Func<Question, JObject>> operations;
    private readonly DailyLimit guestAccounts;

    public OnlineServices(GameServer server)
    {
        this.server = server;
        guestAccounts = new(server.Clock, MaxGuestAccountsPerDay);
        operations = new()
        {
            ["sign-in/guest"] = SignInGuest,
            ["sign-in/linked"] = SignInLinked,
            ["account/link"] = Link,
            ["account/information"] = Information,
            ["account/delete"] = Delete,
            ["cloud/function"] = CallFunction,
            ["cloud/items"] = LoadItems,
            ["configuration"] = _ => Configuration(),
            ["store/purse"] = OpenPurse,
            ["store/payment"] = Pay,
        };
    }

    /// <summary>Answers a request. Throws a <see cref="ServiceException"/> if it fails.</summary>
    /// <param name="peer">Address of the remote client, or null for the game in this process.</param>
    public JObject Answer(string operation, JObject arguments, string? peer)
    {
        if (!operations.TryGetValue(operation, out var answer))
            throw new RequestFailedException("The online services don't support this request.");
        JObject? result = null;
        server.Data.Transaction(() => result = answer(new Question(arguments, peer)));
        return result!;
    }

    /// <summary>Player ids have at least 10 characters, so they never match the id of a simulated player.</summary>
    [GeneratedRegex("^[A-Za-z0-9]{10,40}$")]
    private static partial Regex PlayerIdForm();

    private static AccountIdentity Kind(Question question) => question.Text("kind") switch
    {
        "google" => AccountIdentity.Google,
        "facebook" => AccountIdentity.Facebook,
        _ => throw new RequestFailedException("This sign-in method isn't supported."),
    };

    /// <summary>Returns the start of the hash. It is enough to tell identities apart, but not to sign in.</summary>
    private static string PublicId(byte[]? identity) => identity is null ? "" : Convert.ToHexStringLower(identity.AsSpan(0, 8));

    private JObject SignInGuest(Question question)
    {
        string? player = question.Text("player");
        string? secret = question.Text("secret");
        if (question.Text("name") is { Length: > 0 } name && question.InProcess)
            return Session(question, FindByName(name, player, secret) ?? server.Accounts.Create(ValidId(player), name), secret);
        var account = server.Accounts.Find(player);
        // If this device has no valid session, continue with the account that last signed in on it.
        if (account is null && question.InProcess && (player is not null || question.NewDevice is not null) && server.Accounts.FindAtHome() is { } last)
            return NewSecret(question, last);
        if (player is null)
        {
            CountNewAccount(question.Peer);
            return NewSecret(question, server.Accounts.Create());
        }

        if (account is null)
        {
            if (!question.InProcess || secret is null || ValidId(player) is null)
                throw new AuthenticationFailedException("Your account doesn't exist on this server.");
            // The server has lost its data, but the device still has the save that belongs to this id. Create the account again.
            account = server.Accounts.Create(player);
            server.Accounts.SetSecret(player, secret);
        }
        else if (secret is null || !Secrets.Same(account.Secret, secret))
        {
            throw new AuthenticationFailedException(NoSession);
        }
        return Session(question, account, secret);
    }

    /// <summary>
    /// Returns the account for a name or id given with <c>--player</c>, or null if there is none. If the device has a secret, the player
    /// has signed in through a platform since then, and keeps that account until they log out.
    /// </summary>
    private Account? FindByName(string name, string? player, string? secret) =>
        (secret is null ? null : server.Accounts.Find(player)) ?? server.Accounts.FindNamed(name) ?? server.Accounts.Find(name) ?? server.Accounts.Find(player);

    private JObject SignInLinked(Question question)
    {
        var kind = Kind(question);
        string code = Code(question);
        var account = server.Accounts.FindLinked(kind, code);
        if (account is null)
        {
            account = FindOnDevice(question, kind) ?? (question.NewDevice is null ? null : server.Accounts.FindAtHome());
            if (account is null)
            {
                CountNewAccount(question.Peer);
                account = server.Accounts.Create();
            }
            server.Accounts.Link(account.Player, kind, code);
        }
        return NewSecret(question, account);
    }

    /// <summary>
    /// Returns the account that the device still has a session for, so that no new account replaces it there. Otherwise the player could
    /// never return to it. Returns null if there is none, or if it is already linked to this kind of platform.
    /// </summary>
    private Account? FindOnDevice(Question question, AccountIdentity kind) =>
        question.Text("secret") is { } secret && server.Accounts.Find(question.Text("player")) is { } account && Secrets.Same(account.Secret, secret)
        && (kind == AccountIdentity.Google ? account.Google : account.Facebook) is null
            ? account
            : null;

    private JObject Link(Question question)
    {
        var account = SignedInAccount(question);
        var kind = Kind(question);
        string code = Code(question);
        if (server.Accounts.FindLinked(kind, code) is { } owner && owner.Player != account.Player)
        {
            string button = kind == AccountIdentity.Google ? "Google Play Games" : "Facebook";
            throw new AuthenticationFailedException($"This account is already linked to another hero. To play that hero, log out and choose \"{button}\".");
        }
        server.Accounts.Link(account.Player, kind, code);
        return [];
    }

    private JObject Information(Question question)
    {
        var account = SignedInAccount(question);
        return new JObject
        {
            ["created"] = account.Created,
            ["google"] = PublicId(account.Google),
            ["facebook"] = PublicId(account.Facebook),
        };
    }

    private JObject Delete(Question question)
    {
        string player = SignedInAccount(question).Player;
        server.GuildRequests.Forget(player);
        server.Accounts.Delete(player);
        server.Data.OnCommit(() => server.Sessions.Of(player)?.Close());
        return [];
    }

    private JObject CallFunction(Question question)
    {
        var account = SignedInAccount(question);
        switch (question.Text("name"))
        {
            case "LoadGame":
                return server.Saves.Text(account.Player) is { } save
                    ? new JObject { ["saveData"] = SaveScramble.Scramble(save, ServerInvitation.ScrambleText(server.LoginKeys.Key), account.Player) }
                    : [];
            case "ActivateTestAccount":
                string code = (string?)question.Arguments["arguments"]?["AccessToken"] ?? "";
                bool accepted = server.Settings.Value.TesterCodes.Contains(code);
                if (accepted)
                {
                    server.Accounts.SetTester(account.Player, true);
                    server.Sessions.SendStatus(account.Player);
                }
                return new JObject { ["success"] = accepted, ["message"] = accepted ? "Welcome, tester." : "This code isn't valid." };
            default:
                throw new RequestFailedException("This cloud function doesn't exist.");
        }
    }

    private JObject LoadItems(Question question)
    {
        SignedInAccount(question);
        var found = new JObject();
        if (question.Text("collection") == "gift_codes_v2")
            foreach (string key in question.Arguments["keys"]?.Values<string>().OfType<string>() ?? [])
                if (server.Content.GiftCodes.Value.TryGetValue(key, out var code))
                    found[key] = code.GetRawText();
        return found;
    }

    /// <summary>
    /// Returns the player's play money, including today's allowance, and the receipts of payments that aren't in a save yet. Also merges
    /// the copy on the device, because the server can lose its data, and lacks the money from older versions of the game.
    /// </summary>
    private JObject OpenPurse(Question question)
    {
        var account = SignedInAccount(question);
        var purse = server.Purses.Of(account.Player);
        // This must be the computer's own date, because the server time can stay on the last day for a while.
        purse.Days.Add(DateOnly.FromDateTime(server.Time.GetUtcNow().UtcDateTime));
        if (question.Arguments["copy"] is JObject copy)
            purse.Merge(copy.ToObject<Purse>()!, question.InProcess ? int.MaxValue : (server.Clock.UtcNow - account.Created).Days + 2);
        server.Purses.Set(account.Player, purse);
        return new JObject { ["purse"] = JObject.FromObject(purse), ["receipts"] = new JArray(server.Purses.Open(account.Player)) };
    }

    /// <summary>
    /// Pays for a product if the player can afford it. Returns the player's play money and the receipt, which is null if nothing was paid.
    /// The player is charged only once per transaction id.
    /// </summary>
    private JObject Pay(Question question)
    {
        string player = SignedInAccount(question).Player;
        if (question.Text("transaction") is not { Length: > 0 and <= 40 } transaction
            || question.Text("product") is not { } product || !server.Content.Products.Value.TryGetValue(product, out var offer))
            throw new RequestFailedException("This product isn't available.");
        var purse = server.Purses.Of(player);
        decimal savings = question.InProcess ? (decimal?)question.Arguments["savings"] ?? 0 : 0;
        string? receipt = server.Purses.Receipt(player, transaction);
        if (receipt is null && purse.Money + savings >= offer.Price)
        {
            receipt = new JObject
            {
                ["product"] = product,
                ["player"] = player,
                ["transaction"] = transaction,
                ["date"] = server.Time.GetUtcNow().UtcDateTime,
            }.ToString(Newtonsoft.Json.Formatting.None);
            purse.Spent += offer.Price;
            server.Purses.Set(player, purse);
            server.Purses.StoreReceipt(player, transaction, receipt);
        }
        return new JObject { ["purse"] = JObject.FromObject(purse), ["receipt"] = receipt };
    }

    private JObject Configuration() =>
        new(server.Content.RemoteConfiguration.Value.Select(entry => new JProperty(entry.Key, JToken.Parse(entry.Value.GetRawText()))));

    private Account SignedInAccount(Question question) =>
        server.Tokens.Read(question.Text("token")) is { } token && token.ExpiredSince <= TimeSpan.Zero
        && server.Accounts.Find(token.Player) is { } account
            ? account
            : throw new AuthenticationFailedException(NoSession);

    private JObject NewSecret(Question question, Account account)
    {
        string secret = Secrets.Text(43);
        server.Accounts.SetSecret(account.Player, secret);
        // If the device file was lost, so were its platform identities. The new ones replace those that the account was linked to.
        if (question.NewDevice is { } codes)
            server.Accounts.ReplaceLinks(account.Player, (string)codes["google"]!, (string)codes["facebook"]!);
        return Session(question, account, secret);
    }

    private JObject Session(Question question, Account account, string? secret)
    {
        if (question.InProcess && question.Text("name") is null)
            server.Accounts.SignedInAtHome(account.Player);
        // A duration instead of a date, because the player's clock may differ from the server's.
        return new JObject
        {
            ["player"] = account.Player,
            ["secret"] = secret,
            ["token"] = server.Tokens.Issue(account.Player),
            ["lasts"] = AccessTokens.Life.TotalSeconds,
        };
    }

    private static string Code(Question question) =>
        question.Text("code") is { Length: >= 20 } code ? code : throw new AuthenticationFailedException("The sign-in code isn't valid.");

    private static string? ValidId(string? player) => player is not null && PlayerIdForm().IsMatch(player) ? player : null;

    private void CountNewAccount(string? peer)
    {
        if (peer is not null && !guestAccounts.Take(peer))
            throw new RequestFailedException("Too many new accounts today. Please try again tomorrow.");
    }

    private sealed record Question(JObject Arguments, string? Peer)
    {
        public bool InProcess => Peer is null;

        /// <summary>Platform identities from a new device file, or null.</summary>
        public JObject? NewDevice => InProcess ? Arguments["newDevice"] as JObject : null;

        public string? Text(string name) => Arguments[name] is JValue { Type: JTokenType.String } text ? (string?)text : null;
    }
}
