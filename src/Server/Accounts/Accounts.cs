using Microsoft.Data.Sqlite;

namespace Server;

/// <summary>One account as it is stored. The hashes answer "is it the same?", nothing more.</summary>
internal sealed record Account(
    string Player, string? Name, byte[]? Secret, byte[]? Google, byte[]? Facebook, DateTime Created, byte[]? Run, bool Disabled, bool Tester,
    string? Discord, DateTime? LastLogin);

/// <summary>The accounts of this world.</summary>
internal sealed class Accounts(Database data, ServerClock clock)
{
    private const string Columns = "player, name, secret, google, facebook, created, run, disabled, tester, discord, last_login";
    private const string HomeSetting = "player at home";

    public Account? Find(string? player) => FindBy("player", player);

    /// <summary>By the name that the person at the machine gave it.</summary>
    public Account? FindNamed(string name) => FindBy("name", name);

    public Account? FindLinked(AccountIdentity kind, string secret) => FindBy(ColumnOf(kind), Secrets.Hash(secret));

    /// <summary>Who signed in last at this machine, if he has a save. Friends who play along have machines of their own.</summary>
    public Account? FindAtHome() => data.First(
        $"SELECT {Columns} FROM account WHERE player = (SELECT value FROM setting WHERE name = $1) AND player IN (SELECT player FROM save)", Read, HomeSetting);

    /// <summary>A new world is nobody's yet. One from before this was noted is its oldest player's, unless it was made for friends.</summary>
    public void NoteHome(bool isForFriends) => data.Run(
        """
        INSERT OR IGNORE INTO setting SELECT $1, coalesce(
            (SELECT player FROM account WHERE name IS NULL AND NOT $2 AND player IN (SELECT player FROM save) ORDER BY created), '')
        """,
        HomeSetting,
        isForFriends);

    public void SignedInAtHome(string player) => data.Run(
        "INSERT INTO setting (name, value) VALUES ($1, $2) ON CONFLICT (name) DO UPDATE SET value = excluded.value", HomeSetting, player);

    public Account Create(string? player = null, string? name = null)
    {
        player ??= Secrets.PlayerId();
        data.Run("INSERT INTO account (player, name, created) VALUES ($1, $2, $3)", player, name, clock.UtcNow.Stored());
        return Find(player)!;
    }

    public void SetSecret(string player, string secret) => Set(player, "secret", Secrets.Hash(secret));

    public void Link(string player, AccountIdentity kind, string secret) => Set(player, ColumnOf(kind), Secrets.Hash(secret));

    /// <summary>Changes only what is linked already.</summary>
    public void LinkAnew(string player, string google, string facebook) => data.Run(
        "UPDATE OR IGNORE account SET google = iif(google IS NULL, NULL, $2), facebook = iif(facebook IS NULL, NULL, $3) WHERE player = $1",
        player,
        Secrets.Hash(google),
        Secrets.Hash(facebook));

    public void SetDisabled(string player, bool disabled) => Set(player, "disabled", disabled);

    public void SetTester(string player, bool tester) => Set(player, "tester", tester);

    public void SetDiscord(string player, string? discordId) => Set(player, "discord", discordId);

    /// <summary>A run of the game has logged in. Its token tells it from a second device.</summary>
    public void StartRun(string player, byte[] run) =>
        data.Run("UPDATE account SET run = $2, last_login = $3 WHERE player = $1", player, run, clock.UtcNow.Stored());

    public void Delete(string player) => data.Run("DELETE FROM account WHERE player = $1", player);

    private static string ColumnOf(AccountIdentity kind) => kind == AccountIdentity.Google ? "google" : "facebook";

    private static Account Read(SqliteDataReader row) => new(
        row.GetString(0),
        row.TextOrNull(1),
        Blob(row, 2),
        Blob(row, 3),
        Blob(row, 4),
        row.Moment(5),
        Blob(row, 6),
        row.GetBoolean(7),
        row.GetBoolean(8),
        row.TextOrNull(9),
        row.MomentOrNull(10));

    private static byte[]? Blob(SqliteDataReader row, int column) => row.IsDBNull(column) ? null : row.GetFieldValue<byte[]>(column);

    private Account? FindBy(string column, object? value) =>
        value is null ? null : data.First($"SELECT {Columns} FROM account WHERE {column} = $1", Read, value);

    private void Set(string player, string column, object? value) =>
        data.Run($"UPDATE account SET {column} = $2 WHERE player = $1", player, value);
}

/// <summary>The outside identities that an account can be linked to.</summary>
internal enum AccountIdentity
{
    Google,
    Facebook,
}
