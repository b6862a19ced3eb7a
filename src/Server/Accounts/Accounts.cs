using Microsoft.Data.Sqlite;

namespace Server;

/// <summary>An account as stored in the database. The byte arrays are hashes of secrets.</summary>
internal sealed record Account(
    string Player, string? Name, byte[]? Secret, byte[]? Google, byte[]? Facebook, DateTime Created, byte[]? Run, bool Disabled, bool Tester,
    string? Discord, DateTime? LastLogin);

/// <summary>Reads and changes the accounts in the database.</summary>
internal sealed class Accounts(Database data, ServerClock clock)
{
    private const string Columns = "player, name, secret, google, facebook, created, run, disabled, tester, discord, last_login";
    private const string HomeSetting = "player at home";

    public Account? Find(string? player) => FindBy("player", player);

    /// <summary>Returns the account that was created with this <c>--player</c> name, or null if there is none.</summary>
    public Account? FindNamed(string name) => FindBy("name", name);

    public Account? FindLinked(AccountIdentity kind, string secret) => FindBy(ColumnOf(kind), Secrets.Hash(secret));

    /// <summary>
    /// Returns the account that last signed in on the server's own device, or null if it has no save. Sign-ins from other devices or with
    /// <c>--player</c> don't count.
    /// </summary>
    public Account? FindAtHome() => data.First(
        $"SELECT {Columns} FROM account WHERE player = (SELECT value FROM setting WHERE name = $1) AND player IN (SELECT player FROM save)", Read, HomeSetting);

    /// <summary>
    /// Records which account belongs to the server's own device, if nothing has been recorded yet. In a world from an older version, this
    /// is the oldest account with a save. New worlds, and servers that were set up for others, start without one.
    /// </summary>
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

    /// <summary>Replaces the account's identities on platforms that it is already linked to. Doesn't add new links.</summary>
    public void ReplaceLinks(string player, string google, string facebook) => data.Run(
        "UPDATE OR IGNORE account SET google = iif(google IS NULL, NULL, $2), facebook = iif(facebook IS NULL, NULL, $3) WHERE player = $1",
        player,
        Secrets.Hash(google),
        Secrets.Hash(facebook));

    public void SetDisabled(string player, bool disabled) => Set(player, "disabled", disabled);

    public void SetTester(string player, bool tester) => Set(player, "tester", tester);

    public void SetDiscord(string player, string? discordId) => Set(player, "discord", discordId);

    /// <summary>
    /// Records a login. <paramref name="run"/> is the hash of the token that distinguishes this run of the game from one on another device.
    /// </summary>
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
        row.Date(5),
        Blob(row, 6),
        row.GetBoolean(7),
        row.GetBoolean(8),
        row.TextOrNull(9),
        row.DateOrNull(10));

    private static byte[]? Blob(SqliteDataReader row, int column) => row.IsDBNull(column) ? null : row.GetFieldValue<byte[]>(column);

    private Account? FindBy(string column, object? value) =>
        value is null ? null : data.First($"SELECT {Columns} FROM account WHERE {column} = $1", Read, value);

    private void Set(string player, string column, object? value) =>
        data.Run($"UPDATE account SET {column} = $2 WHERE player = $1", player, value);
}

/// <summary>Platforms that an account can be linked to.</summary>
internal enum AccountIdentity
{
    Google,
    Facebook,
}
