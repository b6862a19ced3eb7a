using Microsoft.Data.Sqlite;

namespace Server;

/// <summary>
/// The world's one file. Only the rule queue touches it. A damaged file is put aside, never deleted, and an empty one takes its place:
/// the next login brings the player's save back.
/// </summary>
internal sealed class Database : IDisposable
{
    private const int ReadOnly = 8;
    private const int Corrupt = 11;
    private const int Full = 13;
    private const int NotADatabase = 26;

    public const string DiskFull = "The disk is full. Please free some space, then start the game again.";

    private readonly SqliteConnection connection;
    private readonly ServerLog log;

    /// <summary>Commands that have done their work, by their text.</summary>
    private readonly Dictionary<string, SqliteCommand> idle = [];

    /// <summary>What waits for the running changes to be kept; null while there are none.</summary>
    private List<Action>? onCommit;

    /// <summary>What sets the memory back if they are not.</summary>
    private readonly Stack<Action> onRollback = [];

    private bool waitsForDisk = true;

    /// <summary>None in memory.</summary>
    private Reserve? reserve;

    private Database(SqliteConnection connection, ServerLog log) => (this.connection, this.log) = (connection, log);

    /// <summary>Opens the file, or a database in memory when there is no path.</summary>
    public static Database Open(string? path, TimeProvider time, ServerLog log)
    {
        if (path is null)
            return Prepare(":memory:", log);
        var reserve = new Reserve(path + ".reserve", log);
        reserve.Keep();
        reserve.GiveUpIfNeeded();
        var database = OpenOrReplace(path, time, log);
        database.reserve = reserve;
        return database;
    }

    private static Database OpenOrReplace(string path, TimeProvider time, ServerLog log)
    {
        try
        {
            return Prepare(path, log);
        }
        catch (SqliteException e) when (e.SqliteErrorCode is Corrupt or NotADatabase)
        {
            string aside = PutAside(path, time.GetUtcNow());
            log.Write($"{path} is damaged ({e.Message}). It is kept as {aside}; the world begins anew.");
            return Prepare(path, log);
        }
        catch (SqliteException e)
        {
            log.Write($"{path} cannot be used: {e.Message}");
            throw new ServerStartException(
                Reserve.IsDiskFull(path)
                    ? DiskFull
                    : $"The game cannot write to {path}, which holds your world. Please allow it to change that file, then start it again.");
        }
    }

    /// <summary>There was no room for a change.</summary>
    public static bool IsFull(Exception e) => e is SqliteException { SqliteErrorCode: Full };

    /// <summary>Runs a statement; its values are $1, $2 and so on. Returns the number of rows changed.</summary>
    public int Run(string sql, params ReadOnlySpan<object?> values)
    {
        var command = Command(sql, values);
        int changed = command.ExecuteNonQuery();
        Keep(command);
        return changed;
    }

    public List<T> All<T>(string sql, Func<SqliteDataReader, T> read, params ReadOnlySpan<object?> values)
    {
        var command = Command(sql, values);
        var rows = new List<T>();
        using (var reader = command.ExecuteReader())
            while (reader.Read())
                rows.Add(read(reader));
        Keep(command);
        return rows;
    }

    public T? First<T>(string sql, Func<SqliteDataReader, T> read, params ReadOnlySpan<object?> values)
    {
        var command = Command(sql, values);
        T? first;
        using (var reader = command.ExecuteReader())
            first = reader.Read() ? read(reader) : default;
        Keep(command);
        return first;
    }

    /// <summary>All changes of the work are kept, or none. A killed server loses nothing.</summary>
    /// <param name="isLight">
    /// Does not wait for the disk, which takes most of the time. A power cut may cost the last moments of such changes, but only those behind
    /// the last change that did wait. For what happens often and costs nobody anything.
    /// </param>
    public void Transaction(Action work, bool isLight = false)
    {
        reserve?.GiveUpIfNeeded();
        if (waitsForDisk == isLight)
            Run($"PRAGMA synchronous = {(isLight ? "NORMAL" : "FULL")}");
        waitsForDisk = !isLight;
        Run("BEGIN");
        var waiting = onCommit = [];
        try
        {
            work();
            Run("COMMIT");
        }
        catch
        {
            // Some failures have already ended the transaction.
            if (SQLitePCL.raw.sqlite3_get_autocommit(connection.Handle) == 0)
                Run("ROLLBACK");
            while (onRollback.TryPop(out var undo))
                Do(undo);
            throw;
        }
        finally
        {
            onCommit = null;
            onRollback.Clear();
        }
        foreach (var action in waiting)
            Do(action);
    }

    /// <summary>
    /// Done in order once the running changes are kept, and never if they are not: sending, and everything else that cannot be taken back.
    /// Without running changes it is done at once.
    /// </summary>
    public void OnCommit(Action action)
    {
        if (onCommit is { } waiting)
            waiting.Add(action);
        else
            action();
    }

    /// <summary>Done if the running changes are lost.</summary>
    public void OnRollback(Action undo) => onRollback.Push(undo);

    /// <summary>Writes a whole copy, also while the world is in use.</summary>
    public void CopyTo(string path)
    {
        string beside = path + ".new";
        File.Delete(beside);
        Run("VACUUM INTO $1", beside);
        File.Move(beside, path, overwrite: true);
    }

    public void Dispose() => connection.Dispose();

    private static Database Prepare(string path, ServerLog log)
    {
        var connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = path, Pooling = false }.ToString());
        try
        {
            connection.Open();
            var database = new Database(connection, log);
            if (database.First("PRAGMA quick_check(1)", row => row.GetString(0)) is var verdict and not "ok")
                throw new SqliteException(verdict, Corrupt);
            database.Run("PRAGMA journal_mode = WAL");
            database.Run("PRAGMA synchronous = FULL");
            database.Run("PRAGMA foreign_keys = ON");
            database.Migrate(path);
            // Else the first change would find it out, in the middle of something.
            return SQLitePCL.raw.sqlite3_db_readonly(connection.Handle, "main") == 0 ? database : throw new SqliteException("It can only be read.", ReadOnly);
        }
        catch
        {
            connection.Dispose();
            throw;
        }
    }

    /// <summary>The changes are kept, whatever happens here.</summary>
    private void Do(Action action)
    {
        try
        {
            action();
        }
        catch (Exception e)
        {
            log.Write($"What follows a change failed: {e}");
        }
    }

    private static string PutAside(string path, DateTimeOffset now)
    {
        string aside = $"{path}.damaged-{now:yyyyMMdd-HHmmss}";
        foreach (string part in new[] { "", "-wal", "-shm" })
            if (File.Exists(path + part))
                File.Move(path + part, aside + part, overwrite: true);
        return aside;
    }

    private void Migrate(string path)
    {
        long version = First("PRAGMA user_version", row => row.GetInt64(0));
        if (version > Schema.Steps.Length)
            throw new ServerStartException("Your world comes from a newer version of the game. Please update this one; nothing is lost.");
        if (version == Schema.Steps.Length)
            return;
        if (version > 0)
            CopyTo($"{path}.before-{Schema.Steps.Length}");
        Transaction(() =>
        {
            foreach (string step in Schema.Steps.Skip((int)version))
                Run(step);
            Run($"PRAGMA user_version = {Schema.Steps.Length}");
        });
    }

    /// <summary>Compiling a statement takes longer than running it, so the commands are used again.</summary>
    private SqliteCommand Command(string sql, ReadOnlySpan<object?> values)
    {
        if (!idle.Remove(sql, out var command))
        {
            command = connection.CreateCommand();
            command.CommandText = sql;
            for (int i = 1; i <= values.Length; i++)
                command.Parameters.Add(new SqliteParameter { ParameterName = $"${i}" });
        }
        for (int i = 0; i < values.Length; i++)
            command.Parameters[i].Value = values[i] ?? DBNull.Value;
        return command;
    }

    /// <summary>One that has failed, or that is needed twice at once, is simply made anew.</summary>
    private void Keep(SqliteCommand command)
    {
        if (!idle.TryAdd(command.CommandText, command))
            command.Dispose();
    }
}
