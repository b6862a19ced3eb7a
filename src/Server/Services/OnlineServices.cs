using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;

namespace Server;

/// <summary>
/// Sign-in, cloud functions, items, remote configuration and payments: the server's side. A game in the same process asks directly, a guest over
/// the network; both with the same operations. Runs on the rule queue.
/// </summary>
internal sealed partial class OnlineServices
{
    private const int GuestAccountsADay = 20;
    private const string NoSession = "The session has ended. Please sign in again.";

    private readonly GameServer server;
    private readonly Dictionary<string, Func<Question, JObject>> operations;
    private readonly DailyLimit guestAccounts;

    public OnlineServices(GameServer server)
    {
        this.server = server;
        guestAccounts = new(server.Clock, GuestAccountsADay);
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

    /// <summary>Answers one question, or fails with a <see cref="ServiceException"/>.</summary>
    /// <param name="peer">The guest's address; null for the game in this process.</param>
    public JObject Answer(string operation, JObject arguments, string? peer)
    {
        if (!operations.TryGetValue(operation, out var answer))
            throw new RequestFailedException("The service does not know this request.");
        JObject? result = null;
        server.Data.Transaction(() => result = answer(new Question(arguments, peer)));
        return result!;
    }

    /// <summary>Longer than the ids of invented players.</summary>
    [GeneratedRegex("^[A-Za-z0-9]{10,40}$")]
    private static partial Regex PlayerIdForm();

    private static AccountIdentity Kind(Question question) => question.Text("kind") switch
    {
        "google" => AccountIdentity.Google,
        "facebook" => AccountIdentity.Facebook,
        _ => throw new RequestFailedException("The service does not know this kind of identity."),
    };

    /// <summary>Only the start of the hash: enough to tell identities apart, nothing to sign in with.</summary>
    private static string ShownId(byte[]? identity) => identity is null ? "" : Convert.ToHexStringLower(identity.AsSpan(0, 8));

    private JObject SignInGuest(Question question)
    {
        string? player = question.Text("player");
        string? secret = question.Text("secret");
        if (question.Text("name") is { Length: > 0 } name && question.InProcess)
            return Session(question, FindCalled(name, player, secret) ?? server.Accounts.Create(Usable(player), name), secret);
        var account = server.Accounts.Find(player);
        // The device has lost its session, or another server's stood in its place: the hero of this machine is still his.
        if (account is null && question.InProcess && (player is not null || question.NewDevice is not null) && server.Accounts.FindAtHome() is { } last)
            return NewSecret(question, last);
        if (player is null)
        {
            CountGuest(question.Peer);
            return NewSecret(question, server.Accounts.Create());
        }

        if (account is null)
        {
            // The world was lost, but the device still has the save that hangs on this id.
            if (!question.InProcess || secret is null || Usable(player) is null)
                throw new AuthenticationFailedException("This server does not know your account.");
            account = server.Accounts.Create(player);
            server.Accounts.SetSecret(player, secret);
        }
        else if (secret is null || !Secrets.Same(account.Secret, secret))
        {
            throw new AuthenticationFailedException(NoSession);
        }
        return Session(question, account, secret);
    }

    /// <summary>By name or id. Only who has signed in by a platform since has a secret: he is that hero until he logs out.</summary>
    private Account? FindCalled(string name, string? player, string? secret) =>
        (secret is null ? null : server.Accounts.Find(player)) ?? server.Accounts.FindNamed(name) ?? server.Accounts.Find(name) ?? server.Accounts.Find(player);

    private JObject SignInLinked(Question question)
    {
        var kind = Kind(question);
        string code = Code(question);
        var account = server.Accounts.FindLinked(kind, code);
        if (account is null)
        {
            account = FindRemembered(question, kind) ?? (question.NewDevice is null ? null : server.Accounts.FindAtHome());
            if (account is null)
            {
                CountGuest(question.Peer);
                account = server.Accounts.Create();
            }
            server.Accounts.Link(account.Player, kind, code);
        }
        return NewSecret(question, account);
    }

    /// <summary>Whom the device still knows: a new hero would take his place there, and nobody could find him again.</summary>
    private Account? FindRemembered(Question question, AccountIdentity kind) =>
        question.Text("secret") is { } secret && server.Accounts.Find(question.Text("player")) is { } account && Secrets.Same(account.Secret, secret)
        && (kind == AccountIdentity.Google ? account.Google : account.Facebook) is null
            ? account
            : null;

    private JObject Link(Question question)
    {
        var account = Asking(question);
        var kind = Kind(question);
        string code = Code(question);
        if (server.Accounts.FindLinked(kind, code) is { } owner && owner.Player != account.Player)
        {
            string button = kind == AccountIdentity.Google ? "Google Play Games" : "Facebook";
            throw new AuthenticationFailedException($"This account is already linked to another hero. To play him, log out and choose \"{button}\".");
        }
        server.Accounts.Link(account.Player, kind, code);
        return [];
    }

    private JObject Information(Question question)
    {
        var account = Asking(question);
        return new JObject
        {
            ["created"] = account.Created,
            ["google"] = ShownId(account.Google),
            ["facebook"] = ShownId(account.Facebook),
        };
    }

    private JObject Delete(Question question)
    {
        string player = Asking(question).Player;
        server.Membership.Forget(player);
        server.Accounts.Delete(player);
        server.Data.OnCommit(() => server.Sessions.Of(player)?.Close());
        return [];
    }

    private JObject CallFunction(Question question)
    {
        var account = Asking(question);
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
                return new JObject { ["success"] = accepted, ["message"] = accepted ? "Welcome, tester." : "This code is not valid." };
            default:
                throw new RequestFailedException("There is no such cloud function.");
        }
    }

    private JObject LoadItems(Question question)
    {
        Asking(question);
        var found = new JObject();
        if (question.Text("collection") == "gift_codes_v2")
            foreach (string key in question.Arguments["keys"]?.Values<string>().OfType<string>() ?? [])
                if (server.Content.GiftCodes.Value.TryGetValue(key, out var code))
                    found[key] = code.GetRawText();
        return found;
    }

    /// <summary>With today's money, and what the device has noted: older games kept the money there, and a world can be damaged.</summary>
    private JObject OpenPurse(Question question)
    {
        var account = Asking(question);
        var purse = server.Purses.Of(account.Player);
        // The machine's own date: the server's clock may stay on the last day for a while.
        purse.Days.Add(DateOnly.FromDateTime(server.Time.GetUtcNow().UtcDateTime));
        if (question.Arguments["copy"] is JObject copy)
            purse.TakeIn(copy.ToObject<Purse>()!, question.InProcess ? int.MaxValue : (server.Clock.UtcNow - account.Created).Days + 2);
        server.Purses.Set(account.Player, purse);
        return new JObject { ["purse"] = JObject.FromObject(purse), ["receipts"] = new JArray(server.Purses.Open(account.Player)) };
    }

    /// <summary>Money and receipt are one change. Asked for again under the same number, it is paid once.</summary>
    private JObject Pay(Question question)
    {
        string player = Asking(question).Player;
        if (question.Text("transaction") is not { Length: > 0 and <= 40 } transaction
            || question.Text("product") is not { } product || !server.Content.Products.Value.TryGetValue(product, out var offer))
            throw new RequestFailedException("The store does not offer this.");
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
            server.Purses.Keep(player, transaction, receipt);
        }
        return new JObject { ["purse"] = JObject.FromObject(purse), ["receipt"] = receipt };
    }

    private JObject Configuration() =>
        new(server.Content.RemoteConfiguration.Value.Select(entry => new JProperty(entry.Key, JToken.Parse(entry.Value.GetRawText()))));

    private Account Asking(Question question) =>
        server.Tokens.Read(question.Text("token")) is { } token && token.ExpiredSince <= TimeSpan.Zero
        && server.Accounts.Find(token.Player) is { } account
            ? account
            : throw new AuthenticationFailedException(NoSession);

    private JObject NewSecret(Question question, Account account)
    {
        string secret = Secrets.Text(43);
        server.Accounts.SetSecret(account.Player, secret);
        // With the device's file its identity is lost, too: the hero of this machine gets the new one wherever he had the old.
        if (question.NewDevice is { } codes)
            server.Accounts.LinkAnew(account.Player, (string)codes["google"]!, (string)codes["facebook"]!);
        return Session(question, account, secret);
    }

    private JObject Session(Question question, Account account, string? secret)
    {
        if (question.InProcess && question.Text("name") is null)
            server.Accounts.SignedInAtHome(account.Player);
        // No date: the player's clock need not agree with ours.
        return new JObject
        {
            ["player"] = account.Player,
            ["secret"] = secret,
            ["token"] = server.Tokens.Issue(account.Player),
            ["lasts"] = AccessTokens.Life.TotalSeconds,
        };
    }

    private static string Code(Question question) =>
        question.Text("code") is { Length: >= 20 } code ? code : throw new AuthenticationFailedException("The sign-in code is not valid.");

    private static string? Usable(string? player) => player is not null && PlayerIdForm().IsMatch(player) ? player : null;

    private void CountGuest(string? peer)
    {
        if (peer is not null && !guestAccounts.Take(peer))
            throw new RequestFailedException("Too many new accounts today. Please try again tomorrow.");
    }

    private sealed record Question(JObject Arguments, string? Peer)
    {
        public bool InProcess => Peer is null;

        /// <summary>What the platforms know this machine by if its file was made anew.</summary>
        public JObject? NewDevice => InProcess ? Arguments["newDevice"] as JObject : null;

        public string? Text(string name) => Arguments[name] is JValue { Type: JTokenType.String } text ? (string?)text : null;
    }
}
