using System.Text;
using System.Text.Json;

namespace Server;

/// <summary>How far a save has come: sessions first, because a device that was away can have many saves on an old state.</summary>
internal readonly record struct SaveAge(long Sessions, long Saves) : IComparable<SaveAge>
{
    public int CompareTo(SaveAge other) => Sessions != other.Sessions ? Sessions.CompareTo(other.Sessions) : Saves.CompareTo(other.Saves);
}

/// <summary>
/// The players' saves, kept as the very text that came: reading and writing a save again could change dates, fractions and long numbers.
/// </summary>
/// <param name="read">Hears of every save that is kept.</param>
internal sealed class Saves(Database data, DataFolder folder, ServerLog log, Action<string, JsonElement> read)
{
    private static readonly string[] records = ["playerProgressData", "playerWorldData", "playerAccountData"];

    /// <summary>How old a save is, or null when it is none: an object with the three records.</summary>
    public static SaveAge? AgeOf(JsonElement save)
    {
        if (save.ValueKind != JsonValueKind.Object)
            return null;
        foreach (string name in records)
            if (!save.TryGetProperty(name, out var record) || record.ValueKind != JsonValueKind.Object)
                return null;
        var progress = save.GetProperty(records[0]);
        return new SaveAge(Count(progress, "sessionCount"), Count(progress, "saveCount"));
    }

    /// <summary>Null also for a damaged one, which is put aside: a few wrong bytes pass for a whole database, but would keep the player out for ever.</summary>
    public string? Text(string player)
    {
        string? text = data.First("SELECT text FROM save WHERE player = $1", row => row.GetString(0), player);
        if (text is null || IsWhole(text))
            return text;
        string? aside = folder.FileNamed($"save-{player}.damaged");
        if (aside is not null)
            AtomicFile.Write(aside, Encoding.UTF8.GetBytes(text), secret: true);
        log.Write($"The save of {player} is damaged. It is kept as {aside}; the next login brings another.");
        data.Run("DELETE FROM save WHERE player = $1", player);
        return null;
    }

    /// <summary>
    /// A new run has come with its save (or none). Answers with the stored save when the run must take that one: it is further on, or it
    /// was imported. Otherwise the run's save is stored.
    /// </summary>
    public string? Meet(string player, byte[] run, JsonElement brought)
    {
        string? text = Text(player);
        var kept = Find(player);
        var age = AgeOf(brought);
        if (kept is { Import: not null })
        {
            data.Run("UPDATE save SET import = $2 WHERE player = $1", player, run);
            return text;
        }
        if (kept is not null && (age is null || kept.Age.CompareTo(age.Value) > 0))
            return text;
        if (age is not null)
            Write(player, age.Value, brought, import: null);
        return null;
    }

    /// <summary>Keeps a running game's save, unless the stored one is further on or waits to replace it.</summary>
    public void Keep(string player, byte[] run, SaveAge age, JsonElement save)
    {
        var kept = Find(player);
        if (kept is { Import: { } receiver } && !receiver.AsSpan().SequenceEqual(run))
            return;
        if (kept is null or { Import: not null } || kept.Age.CompareTo(age) <= 0)
            Write(player, age, save, import: null);
    }

    /// <summary>Replaces a player's save by hand. The next run takes it whatever the counters say.</summary>
    public void Import(string player, SaveAge age, JsonElement save) => Write(player, age, save, import: []);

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

    private Kept? Find(string player) => data.First(
        "SELECT session_count, save_count, import FROM save WHERE player = $1",
        row => new Kept(new SaveAge(row.GetInt64(0), row.GetInt64(1)), row.IsDBNull(2) ? null : row.GetFieldValue<byte[]>(2)),
        player);

    private void Write(string player, SaveAge age, JsonElement save, byte[]? import)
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
        read(player, save);
    }

    private sealed record Kept(SaveAge Age, byte[]? Import);
}
