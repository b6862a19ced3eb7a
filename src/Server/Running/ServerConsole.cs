using System.Globalization;
using System.Text.Json;

namespace Server;

/// <summary>Runs the commands that the person at the computer types. Never pass it text from the network.</summary>
public sealed class ServerConsole(GameServer server)
{
    private const string Usage = """
        time set UTC | time add SPAN | time real
        mail PLAYER FILE
        say TEXT
        kick PLAYER | ban PLAYER (repeat to undo) | tester PLAYER (repeat to undo)
        link PLAYER DISCORD-ID
        save export PLAYER FILE | save import PLAYER FILE
        fail SERVICE MODE [TEXT] | fail SERVICE none | fail none | fail
        PLAYER can be an id, a name in the game, a name given with --player, or the code that the game shows for linking Discord.
        """;

    /// <summary>Runs a command and returns its answer.</summary>
    public async Task<string> Execute(string line)
    {
        string[] words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        try
        {
            return await server.Queue.Ask(() => Run(words)).ConfigureAwait(false);
        }
        catch (Exception e)
        {
            return e.Message;
        }
    }

    private static string Rest(string[] words) => string.Join(' ', words);

    private string Run(string[] words) => words switch
    {
        [] => "",
        ["time", "set", .. var rest] => SetClock(Rest(rest)),
        ["time", "add", var span] when TimeSpan.TryParse(span, CultureInfo.InvariantCulture, out var ahead) => Move(clock => clock.Advance(ahead)),
        ["time", "real"] => Move(clock => clock.Reset()),
        ["mail", var player, .. { Length: > 0 } file] => SendMail(Find(player), Rest(file)),
        ["say", .. { Length: > 0 } text] => Say(Rest(text)),
        ["kick", .. { Length: > 0 } player] => Kick(Find(Rest(player)), "You were removed from the server."),
        ["ban", .. { Length: > 0 } player] => Ban(Find(Rest(player))),
        ["tester", .. { Length: > 0 } player] => ToggleTester(Find(Rest(player))),
        ["link", var player, var discordId] => Link(Find(player), discordId),
        ["save", "export", var player, .. { Length: > 0 } file] => Export(Find(player), Rest(file)),
        ["save", "import", var player, .. { Length: > 0 } file] => Import(Find(player), Rest(file)),
        ["fail"] => Faults.Usage,
        ["fail", "none"] => Fail(faults => faults.Clear()),
        ["fail", var service, "none"] => Fail(faults => faults.Clear(service)),
        ["fail", var service, var mode, .. var text] => Fail(faults => faults.Set(service, mode, Rest(text))),
        _ => Usage,
    };

    private Account Find(string player) =>
        server.Accounts.Find(player)
        ?? server.Accounts.FindNamed(player)
        ?? server.Accounts.Find(server.Player.OwnerOfDiscordCode(player))
        ?? server.Profiles.Search(player, withoutGuild: false).FindAll(found => Guilds.IsReal(found.Id) && found.Name == player) switch
        {
            [var only] => server.Accounts.Find(only.Id)!,
            [] => throw new ArgumentException($"There is no player {player}."),
            var several => throw new ArgumentException($"Several players are called {player}: {string.Join(", ", several.Select(found => found.Id))}."),
        };

    private string SetClock(string text) =>
        DateTime.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal, out var utc)
            ? Move(clock => clock.Set(utc))
            : "This isn't a date. Example: 2026-01-31T23:59:00";

    private string Move(Action<ServerClock> move)
    {
        move(server.Clock);
        return string.Create(CultureInfo.InvariantCulture, $"It is {server.Clock.UtcNow:yyyy-MM-dd HH:mm:ss} UTC.");
    }

    /// <summary>Sends a message from a file, which has the format of an entry in content/server/mails.json.</summary>
    private string SendMail(Account account, string file)
    {
        var letter = JsonSerializer.Deserialize<MailTemplate>(File.ReadAllText(file), ServerJson.Files)
            ?? throw new ArgumentException($"{file} doesn't contain a message. For examples, see content/server/mails.json.");
        server.Data.Transaction(() => server.Mailbox.Send(account.Player, letter, []));
        return $"Sent to {account.Player}.";
    }

    private string Say(string text)
    {
        server.Sessions.SendAll(PacketType.IngameMessage, new IngameMessageData { Message = text });
        return $"Sent to all connected players ({server.Sessions.Players.Count}).";
    }

    private string Kick(Account account, string reason)
    {
        var connection = server.Sessions.Of(account.Player);
        connection?.Kick(reason);
        return connection is null ? $"{account.Player} isn't connected." : $"{account.Player} was disconnected.";
    }

    private string Ban(Account account)
    {
        server.Accounts.SetDisabled(account.Player, !account.Disabled);
        if (account.Disabled)
            return $"{account.Player} may play again.";
        Kick(account, "This account is disabled.");
        return $"{account.Player} may no longer play.";
    }

    private string ToggleTester(Account account)
    {
        server.Accounts.SetTester(account.Player, !account.Tester);
        server.Sessions.SendStatus(account.Player);
        return $"{account.Player} is {(account.Tester ? "no longer" : "now")} a tester.";
    }

    private string Link(Account account, string discordId)
    {
        server.Player.LinkDiscord(account.Player, discordId);
        return $"{account.Player} is linked to {discordId}.";
    }

    private string Export(Account account, string file)
    {
        if (server.Saves.Text(account.Player) is not { } save)
            return $"{account.Player} has no save yet.";
        AtomicFile.Write(file, System.Text.Encoding.UTF8.GetBytes(save));
        return $"Written to {file}.";
    }

    private string Import(Account account, string file)
    {
        using var document = JsonDocument.Parse(File.ReadAllText(file));
        if (Saves.AgeOf(document.RootElement) is not { } age)
            return $"{file} isn't a save of this game.";
        server.Saves.Import(account.Player, age, document.RootElement);
        return $"{account.Player} will get this save the next time they start the game.";
    }

    private string Fail(Action<Faults> change)
    {
        change(server.Faults);
        return server.Faults.Any ? "Failures are active." : "No failures are active.";
    }
}
