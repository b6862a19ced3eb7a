namespace Server;

/// <summary>
/// The tables, one step a version of the file. A step that players have is never changed: add another. Moments are milliseconds since
/// 1970 UTC; secrets are kept as hashes.
/// </summary>
internal static class Schema
{
    public static readonly string[] Steps =
    [
        """
        CREATE TABLE setting (
            name TEXT PRIMARY KEY,
            value TEXT NOT NULL
        ) STRICT;

        CREATE TABLE account (
            player TEXT PRIMARY KEY,
            name TEXT UNIQUE,
            secret BLOB,
            google BLOB UNIQUE,
            facebook BLOB UNIQUE,
            created INTEGER NOT NULL,
            last_login INTEGER,
            run BLOB,
            disabled INTEGER NOT NULL DEFAULT 0,
            tester INTEGER NOT NULL DEFAULT 0,
            discord TEXT
        ) STRICT;

        -- import: null, or empty while an imported save waits for a new run, or the run that has received it.
        CREATE TABLE save (
            player TEXT PRIMARY KEY REFERENCES account ON DELETE CASCADE,
            session_count INTEGER NOT NULL,
            save_count INTEGER NOT NULL,
            text TEXT NOT NULL,
            import BLOB
        ) STRICT;

        CREATE TABLE purchase (
            player TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
            id TEXT NOT NULL,
            product TEXT NOT NULL,
            bought INTEGER NOT NULL,
            PRIMARY KEY (player, id)
        ) STRICT;
        """,
    ];
}
