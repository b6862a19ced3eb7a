using Microsoft.Data.Sqlite;

namespace Server;

/// <summary>
/// The world's one file. Only the rule queue touches it. A damaged file is put aside, never deleted, and an empty one takes its place:
/// the next login brings the player's save back.
/// </summary>
internal sealed class Database : IDisposable
{
    private const int Corrupt = 11;
    private const int NotADatabase = 26;

    private readonly SqliteConnection connection;

    /// <summary>None in memory.</summary>
    private Reserve? reserve;

    private Database(SqliteConnection connection) => this.connection = connection;

    /// <summary>Opens the file, or a database in memory when there is no path.</summary>
    public static Database Open(string? path, TimeProvider time, ServerLog log)
    {
        if (path is null)
            return Prepare(":memory:");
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
            return Prepare(path);
        }
        catch (SqliteException e) when (e.SqliteErrorCode is Corrupt or NotADatabase)
        {
            string aside = PutAside(path, time.GetUtcNow());
            log.Write($"{path} is damaged ({e.Message}). It is kept as {aside}; the world begins anew.");
            return Prepare(path);
        }
    }

    /// <summary>Runs a statement; its values are $1, $2 and so on. Returns the number of rows changed.</summary>
    public int Run(string sql, params ReadOnlySpan<object?> values)
    {
        using var command = Command(sql, values);
        return command.ExecuteNonQuery();
    }

    public List<T> All<T>(string sql, Func<SqliteDataReader, T> read, params ReadOnlySpan<object?> values)
    {
        using var command = Command(sql, values);
        using var reader = command.ExecuteReader();
        var rows = new List<T>();
        while (reader.Read())
            rows.Add(read(reader));
        return rows;
    }

    public T? First<T>(string sql, Func<SqliteDataReader, T> read, params ReadOnlySpan<object?> values)
    {
        using var command = Command(sql, values);
        using var reader = command.ExecuteReader();
        return reader.Read() ? read(reader) : default;
    }

    /// <summary>All changes of the work are kept, or none.</summary>
    public void Together(Action work)
    {
        reserve?.GiveUpIfNeeded();
        Run("BEGIN");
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
            throw;
        }
    }

    /// <summary>Writes a whole copy, also while the world is in use.</summary>
    public void CopyTo(string path)
    {
        string beside = path + ".new";
        File.Delete(beside);
        Run("VACUUM INTO $1", beside);
        File.Move(beside, path, overwrite: true);
    }

    public void Dispose() => connection.Dispose();

    private static Database Prepare(string path)
    {
        var connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = path, Pooling = false }.ToString());
        try
        {
            connection.Open();
            var database = new Database(connection);
            if (database.First("PRAGMA quick_check(1)", row => row.GetString(0)) is var verdict and not "ok")
                throw new SqliteException(verdict, Corrupt);
            database.Run("PRAGMA journal_mode = WAL");
            database.Run("PRAGMA synchronous = FULL");
            database.Run("PRAGMA foreign_keys = ON");
            database.Migrate(path);
            return database;
        }
        catch
        {
            connection.Dispose();
            throw;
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
            throw new ServerStartException($"{path} was written by a newer version of the game.");
        if (version == Schema.Steps.Length)
            return;
        if (version > 0)
            CopyTo($"{path}.before-{Schema.Steps.Length}");
        Together(() =>
        {
            foreach (string step in Schema.Steps.Skip((int)version))
                Run(step);
            Run($"PRAGMA user_version = {Schema.Steps.Length}");
        });
    }

    private SqliteCommand Command(string sql, ReadOnlySpan<object?> values)
    {
        var command = connection.CreateCommand();
        command.CommandText = sql;
        for (int i = 0; i < values.Length; i++)
            command.Parameters.AddWithValue($"${i + 1}", values[i] ?? DBNull.Value);
        return command;
    }
}
