using System.Text;
using System.Text.Json;

namespace Server;

/// <summary>
/// Progress of a save, used to find the more recent of two. Sessions are compared first, because a device that was offline for a long time
/// can have saved an old state many times.
/// </summary>
internal readonly record struct SaveProgress(long Sessions, long Saves) : IComparable<SaveProgress>
{
    public int CompareTo(SaveProgress other) => Sessions != other.Sessions ? Sessions.CompareTo(other.Sessions) : Saves.CompareTo(other.Saves);
}

/// <summary>Stores the players' saves exactly as received. Parsing and rewriting them could change dates, fractions and large numbers.</summary>
internal sealed class Saves(Database data, DataFolder folder, ServerLog log)
{
    private static readonly string[] records = ["playerProgressData", "playerWorldData", "playerAccountData"];

    /// <summary>Raised when a save has been stored. Arguments: the player's id and the save.</summary>
    public event Action<string, JsonElement>? Stored;

    /// <summary>Returns the progress of a save, or null if the JSON isn't an object with the three records of a save.</summary>
    public static SaveProgress? AgeOf(JsonElement save)
    {
        if (save.ValueKind != JsonValueKind.Object)
            return null;
        foreach (string name in records)
            if (!save.TryGetProperty(name, out var record) || record.ValueKind != JsonValueKind.Object)
                return null;
        var progress = save.GetProperty(records[0]);
        return new SaveProgress(Count(progress, "sessionCount"), Count(progress, "saveCount"));
    }

    /// <summary>
    /// Returns a player's save, or null if there is none. A damaged save is moved to a file and counts as missing, so that the next login
    /// can store a new one. The database itself doesn't notice a few wrong bytes in a save, but they would lock the player out forever.
    /// </summary>
    public string? Text(string player)
    {
        string? text = data.First("SELECT text FROM save WHERE player = $1", row => row.GetString(0), player);
        if (text is null || IsWhole(text))
            return text;
        string? damagedFile = folder.FileNamed($"save-{player}.damaged");
        if (damagedFile is not null)
            AtomicFile.Write(damagedFile, Encoding.UTF8.GetBytes(text), secret: true);
        log.Write($"The save of {player} is damaged. It was moved to {damagedFile}; the next login stores a new one.");
        data.Run("DELETE FROM save WHERE player = $1", player);
        return null;
    }

    /// <summary>
    /// Compares the save of a game that has just started with the stored one. Returns the stored save if the game must use it, because it
    /// was imported, has more progress, or the game has no save. Otherwise stores the game's save, if it has one, and returns null.
    /// </summary>
    public string? Reconcile(string player, byte[] run, JsonElement received)
    {
        string? text = Text(player);
        var storedSave = Find(player);
        var age = AgeOf(received);
        if (storedSave is { Import: not null })
        {
            data.Run("UPDATE save SET import = $2 WHERE player = $1", player, run);
            return text;
        }
        if (storedSave is not null && (age is null || storedSave.Age.CompareTo(age.Value) > 0))
            return text;
        if (age is not null)
            Write(player, age.Value, received, import: null);
        return null;
    }

    /// <summary>
    /// Stores the save of a running game, unless the stored one has more progress. An imported save can be replaced only by the run that
    /// has received it, whatever its progress.
    /// </summary>
    public void Store(string player, byte[] run, SaveProgress age, JsonElement save)
    {
        var storedSave = Find(player);
        if (storedSave is { Import: { } receiver } && !receiver.AsSpan().SequenceEqual(run))
            return;
        if (storedSave is null or { Import: not null } || storedSave.Age.CompareTo(age) <= 0)
            Write(player, age, save, import: null);
    }

    /// <summary>Replaces a player's save manually. The next run of the game uses it, whatever its progress.</summary>
    public void Import(string player, SaveProgress age, JsonElement save) => Write(player, age, save, import: []);

    private static bool IsWhole(string text)
    {
        try
        {
            using var save = JsonDocument.Parse(text);
            return AgeOf(save.RootElement) is not null;
        }
        catch (JsonException)
        {
            return false;
        }
    }

    private static long Count(JsonElement record, string name) =>
        record.TryGetProperty(name, out var value) && value.ValueKind == JsonValueKind.Number && value.TryGetInt64(out long count) ? count : 0;

    private StoredSave? Find(string player) => data.First(
        "SELECT session_count, save_count, import FROM save WHERE player = $1",
        row => new StoredSave(new SaveProgress(row.GetInt64(0), row.GetInt64(1)), row.IsDBNull(2) ? null : row.GetFieldValue<byte[]>(2)),
        player);

    private void Write(string player, SaveProgress age, JsonElement save, byte[]? import)
    {
        data.Run(
            """
            INSERT INTO save (player, session_count, save_count, text, import) VALUES ($1, $2, $3, $4, $5)
            ON CONFLICT (player) DO UPDATE SET
                session_count = excluded.session_count, save_count = excluded.save_count, text = excluded.text, import = excluded.import
            """,
            player,
            age.Sessions,
            age.Saves,
            save.GetRawText(),
            import);
        Stored?.Invoke(player, save);
    }

    private sealed record StoredSave(SaveProgress Age, byte[]? Import);
}
