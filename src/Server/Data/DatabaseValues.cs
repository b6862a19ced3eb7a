using Microsoft.Data.Sqlite;

namespace Server;

/// <summary>Converts dates and nullable values between the program and the database.</summary>
internal static class DatabaseValues
{
    /// <summary>Returns a date as stored in the database: milliseconds since 1970 (UTC).</summary>
    public static long Stored(this DateTime utc) => (utc.Ticks - DateTime.UnixEpoch.Ticks) / TimeSpan.TicksPerMillisecond;

    public static DateTime Date(this SqliteDataReader row, int column) => DateTime.UnixEpoch.AddMilliseconds(row.GetInt64(column));

    public static DateTime? DateOrNull(this SqliteDataReader row, int column) => row.IsDBNull(column) ? null : row.Date(column);

    public static string? TextOrNull(this SqliteDataReader row, int column) => row.IsDBNull(column) ? null : row.GetString(column);

    public static uint Count(this SqliteDataReader row, int column) => (uint)row.GetInt64(column);
}
