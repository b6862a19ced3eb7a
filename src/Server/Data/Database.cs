using Microsoft.Data.Sqlite;

namespace Server;

/// <summary>
/// The database with everything the server stores. Only the rule queue may use it. A damaged file is renamed, never deleted, and replaced
/// with an empty one. The next login then brings back the player's save.
/// </summary>
internal sealed class Database : IDisposable
{
    private const int ReadOnly = 8;
    private const int Corrupt = 11;
    private const int Full = 13;
    private const int NotADatabase = 26;

    /// <summary>Number of attempts to open a file that seems to be damaged, and the time between them.</summary>
    private const int MaxAttempts = 3;
    private static readonly TimeSpan attemptDelay = TimeSpan.FromSeconds(0.3);

    public const string DiskFull = "The disk is full. Please free some space, then start the game again.";

    private readonly SqliteConnection connection;
    private readonly ServerLog log;

    /// <summary>Cached commands that aren't in use, by SQL text.</summary>
    private readonly Dictionary<string, SqliteCommand> idleCommands = [];

    /// <summary>Actions to run after the current transaction has been committed. Null outside a transaction.</summary>
    private List<Action>? onCommit;

    /// <summary>Actions that undo changes in memory if the current transaction fails.</summary>
    private readonly Stack<Action> onRollback = [];

    private bool waitsForDisk = true;

    /// <summary>Disk space that is released when the disk is full. Null for a database in memory.</summary>
    private DiskReserve? reserve;

    private Database(SqliteConnection connection, ServerLog log) => (this.connection, this.log) = (connection, log);

    /// <summary>Opens the database file, or creates a database in memory if there is no path.</summary>
    public static Database Open(string? path, TimeProvider time, ServerLog log)
    {
        if (path is null)
            return Prepare(":memory:", log);
        var reserve = new DiskReserve(path + ".reserve", log);
        reserve.Create();
        reserve.GiveUpIfNeeded();
        var database = OpenOrReplace(path, time, log);
        database.reserve = reserve;
        return database;
    }

    private static Database OpenOrReplace(string path, TimeProvider time, ServerLog log, int attempt = 1)
    {
        try
        {
            return Prepare(path, log);
        }
        catch (SqliteException e) when (e.SqliteErrorCode is Corrupt or NotADatabase && attempt <= MaxAttempts)
        {
            // An intact file also seems to be damaged if the disk fails to read a part of it. Usually it can be read a moment later.
            if (attempt < MaxAttempts)
                Thread.Sleep(attemptDelay);
            else
                log.Write($"{path} is damaged ({e.Message}). It was moved to {PutAside(path, time.GetUtcNow())}, and a new world was created.");
            return OpenOrReplace(path, time, log, attempt + 1);
        }
        catch (SqliteException e)
        {
            log.Write($"{path} can't be used: {e.Message}");
            throw new ServerStartException(
                DiskReserve.IsDiskFull(path)
                    ? DiskFull
                    : $"The game can't write to {path}, which contains your world. Please make the file writable, then start the game again.");
        }
    }

    /// <summary>Returns whether a change failed because the disk is full.</summary>
    public static bool IsFull(Exception e) => e is SqliteException { SqliteErrorCode: Full };

    /// <summary>Runs a statement with the values $1, $2 and so on. Returns the number of changed rows.</summary>
    public int Run(string sql, params ReadOnlySpan<object?> values)
    {
        var command = Command(sql, values);
        int changed = command.ExecuteNonQuery();
        Release(command);
        return changed;
    }

    public List<T> All<T>(string sql, Func<SqliteDataReader, T> read, params ReadOnlySpan<object?> values)
    {
        var command = Command(sql, values);
        var rows = new List<T>();
        using (var reader = command.ExecuteReader())
            while (reader.Read())
                rows.Add(read(reader));
        Release(command);
        return rows;
    }

    public T? First<T>(string sql, Func<SqliteDataReader, T> read, params ReadOnlySpan<object?> values)
    {
        var command = Command(sql, values);
        T? first;
        using (var reader = command.ExecuteReader())
            first = reader.Read() ? read(reader) : default;
        Release(command);
        return first;
    }

    /// <summary>
    /// Runs the work in a transaction, so that either all of its changes are stored or none. Stored changes survive a crash of the server.
    /// </summary>
    /// <param name="isLight">Whether to skip waiting for the disk, which takes most of the time. A power failure may then undo the latest
    /// changes, but only those after the last transaction that did wait. Use this for frequent changes whose loss does no harm.</param>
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
            // Some errors have already ended the transaction.
            if (SQLitePCL.raw.sqlite3_get_autocommit(connection.Handle) == 0)
                Run("ROLLBACK");
            while (onRollback.TryPop(out var undo))
                RunSafely(undo);
            throw;
        }
        finally
        {
            onCommit = null;
            onRollback.Clear();
        }
        foreach (var action in waiting)
            RunSafely(action);
    }

    /// <summary>
    /// Runs an action after the current transaction has been committed, or never if it fails. Use this to send messages and for everything
    /// else that can't be undone. Actions run in order. Outside a transaction, the action runs immediately.
    /// </summary>
    public void OnCommit(Action action)
    {
        if (onCommit is { } waiting)
            waiting.Add(action);
        else
            action();
    }

    /// <summary>Runs an action if the current transaction fails. Throws an exception outside a transaction, where nothing could be undone.</summary>
    public void OnRollback(Action undo)
    {
        if (onCommit is null)
            throw new InvalidOperationException("Changes that may have to be undone need a transaction.");
        onRollback.Push(undo);
    }

    /// <summary>Writes a copy of the whole database to a file. Can be used while the server is running.</summary>
    public void CopyTo(string path)
    {
        string temporaryFile = path + ".new";
        File.Delete(temporaryFile);
        Run("VACUUM INTO $1", temporaryFile);
        AtomicFile.Replace(path, temporaryFile);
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
            // Reject a read-only file now. Otherwise the first change would fail, in the middle of the game.
            return SQLitePCL.raw.sqlite3_db_readonly(connection.Handle, "main") == 0 ? database : throw new SqliteException("It is read-only.", ReadOnly);
        }
        catch
        {
            connection.Dispose();
            throw;
        }
    }

    /// <summary>Runs an action after a transaction. Errors are only logged, because the transaction is already over.</summary>
    private void RunSafely(Action action)
    {
        try
        {
            action();
        }
        catch (Exception e)
        {
            log.Write($"An action after a transaction failed: {e}");
        }
    }

    private static string PutAside(string path, DateTimeOffset now)
    {
        string damagedFile = $"{path}.damaged-{now:yyyyMMdd-HHmmss}";
        foreach (string part in new[] { "", "-wal", "-shm" })
            if (File.Exists(path + part))
                File.Move(path + part, damagedFile + part, overwrite: true);
        return damagedFile;
    }

    private void Migrate(string path)
    {
        long version = First("PRAGMA user_version", row => row.GetInt64(0));
        if (version > Schema.Steps.Length)
            throw new ServerStartException("Your world was saved by a newer version of the game. Please update the game; nothing is lost.");
        if (version == Schema.Steps.Length)
            return;
        if (version > 0)
            CopyTo($"{path}.before-{Schema.Steps.Length}");
        // If the previous world is lost, keep its backup. The next backup would replace it with the new, empty world.
        else if (new FileInfo(path + ".daily") is { Exists: true } backup)
            backup.MoveTo($"{backup.FullName}-{backup.LastWriteTimeUtc:yyyyMMdd-HHmmss}", overwrite: true);
        Transaction(() =>
        {
            foreach (string step in Schema.Steps.Skip((int)version))
                Run(step);
            Run($"PRAGMA user_version = {Schema.Steps.Length}");
        });
    }

    /// <summary>Returns a cached command, or a new one. Compiling a statement takes longer than running it.</summary>
    private SqliteCommand Command(string sql, ReadOnlySpan<object?> values)
    {
        if (!idleCommands.Remove(sql, out var command))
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

    /// <summary>Puts a command back into the cache. Failed commands aren't put back; the next call creates a new one.</summary>
    private void Release(SqliteCommand command)
    {
        if (!idleCommands.TryAdd(command.CommandText, command))
            command.Dispose();
    }
}
