namespace Server;

/// <summary>
/// The tables of the database. Each step upgrades the file by one version. Don't change a step that players already have; add a new one.
/// Dates are stored as milliseconds since 1970 (UTC), secrets as hashes.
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

        -- import: null unless the save was imported. In that case it is empty until a run of the game receives the save, and then the hash of this run.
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
        """
        -- What other players can see of a player. Taken from the save. folded: the name in the form that searches use.
        CREATE TABLE profile (
            player TEXT PRIMARY KEY REFERENCES account ON DELETE CASCADE,
            name TEXT NOT NULL,
            folded TEXT NOT NULL,
            level INTEGER NOT NULL,
            avatar INTEGER NOT NULL,
            power INTEGER NOT NULL,
            max_power INTEGER NOT NULL,
            prestige INTEGER,
            details TEXT NOT NULL
        ) STRICT;

        -- Only guilds with at least one real member. Their other members, applicants and invited players can be simulated.
        CREATE TABLE guild (
            id TEXT PRIMARY KEY,
            name TEXT NOT NULL,
            folded_name TEXT NOT NULL UNIQUE,
            tag TEXT NOT NULL,
            folded_tag TEXT NOT NULL UNIQUE,
            description TEXT NOT NULL,
            icon INTEGER NOT NULL,
            emblem INTEGER NOT NULL,
            language INTEGER NOT NULL,
            created INTEGER NOT NULL,
            level INTEGER NOT NULL,
            xp INTEGER NOT NULL,
            boost_end INTEGER,
            highest_raid INTEGER NOT NULL,
            minimum_power INTEGER NOT NULL
        ) STRICT;

        CREATE TABLE member (
            player TEXT PRIMARY KEY,
            guild TEXT NOT NULL REFERENCES guild ON DELETE CASCADE,
            rank INTEGER NOT NULL,
            joined INTEGER NOT NULL,
            contributed INTEGER NOT NULL DEFAULT 0
        ) STRICT;
        CREATE INDEX member_guild ON member (guild);

        -- Simulated guilds also send invitations. mail: the message with the invitation, or null for simulated players, who don't get one.
        CREATE TABLE invitation (
            guild TEXT NOT NULL,
            player TEXT NOT NULL,
            sent INTEGER NOT NULL,
            mail INTEGER,
            PRIMARY KEY (guild, player)
        ) STRICT;

        CREATE TABLE application (
            guild TEXT NOT NULL,
            player TEXT NOT NULL,
            sent INTEGER NOT NULL,
            PRIMARY KEY (guild, player)
        ) STRICT;

        CREATE TABLE chat (
            id INTEGER PRIMARY KEY AUTOINCREMENT,
            guild TEXT NOT NULL REFERENCES guild ON DELETE CASCADE,
            sender TEXT NOT NULL,
            message TEXT,
            items TEXT,
            sent INTEGER NOT NULL
        ) STRICT;
        CREATE INDEX chat_guild ON chat (guild);

        CREATE TABLE history (
            id INTEGER PRIMARY KEY AUTOINCREMENT,
            guild TEXT NOT NULL REFERENCES guild ON DELETE CASCADE,
            text TEXT NOT NULL,
            happened INTEGER NOT NULL
        ) STRICT;
        CREATE INDEX history_guild ON history (guild);

        CREATE TABLE contribution (
            guild TEXT NOT NULL REFERENCES guild ON DELETE CASCADE,
            day INTEGER NOT NULL,
            player TEXT NOT NULL,
            currency INTEGER NOT NULL,
            count INTEGER NOT NULL,
            PRIMARY KEY (guild, day, player, currency)
        ) STRICT;

        CREATE TABLE bounty (
            guild TEXT NOT NULL REFERENCES guild ON DELETE CASCADE,
            day INTEGER NOT NULL,
            number INTEGER NOT NULL,
            kind INTEGER NOT NULL,
            progress INTEGER NOT NULL DEFAULT 0,
            target INTEGER NOT NULL,
            reward INTEGER NOT NULL,
            enemy INTEGER,
            region INTEGER,
            profession INTEGER,
            PRIMARY KEY (guild, day, number)
        ) STRICT;

        CREATE TABLE raid (
            id TEXT PRIMARY KEY,
            guild TEXT NOT NULL REFERENCES guild ON DELETE CASCADE,
            day INTEGER NOT NULL,
            started INTEGER NOT NULL,
            level INTEGER NOT NULL,
            hp INTEGER NOT NULL,
            max_hp INTEGER NOT NULL,
            UNIQUE (guild, day)
        ) STRICT;

        CREATE TABLE raider (
            raid TEXT NOT NULL REFERENCES raid ON DELETE CASCADE,
            player TEXT NOT NULL,
            damage INTEGER NOT NULL DEFAULT 0,
            hp INTEGER NOT NULL,
            max_hp INTEGER NOT NULL,
            seconds INTEGER NOT NULL DEFAULT 0,
            x REAL NOT NULL,
            y REAL NOT NULL,
            z REAL NOT NULL,
            PRIMARY KEY (raid, player)
        ) STRICT;

        CREATE TABLE mail (
            id INTEGER PRIMARY KEY AUTOINCREMENT,
            player TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
            sent INTEGER NOT NULL,
            is_read INTEGER NOT NULL DEFAULT 0,
            has_loot INTEGER NOT NULL,
            record TEXT NOT NULL
        ) STRICT;
        CREATE INDEX mail_player ON mail (player);

        -- period: number of the week, or 0 for all time. id: a player or a guild.
        CREATE TABLE score (
            board INTEGER NOT NULL,
            period INTEGER NOT NULL,
            id TEXT NOT NULL,
            score INTEGER NOT NULL,
            reached INTEGER NOT NULL,
            is_paid INTEGER NOT NULL DEFAULT 0,
            PRIMARY KEY (board, period, id)
        ) STRICT;
        CREATE INDEX score_rank ON score (board, period, score DESC, reached);
        """,
        """
        -- Keep a day's contributions, bounties and raids even if their guild is deleted. Otherwise players could reset their daily limits.
        CREATE TABLE day_contribution (
            player TEXT NOT NULL,
            day INTEGER NOT NULL,
            guild TEXT NOT NULL,
            currency INTEGER NOT NULL,
            count INTEGER NOT NULL,
            PRIMARY KEY (player, day, guild, currency)
        ) STRICT;
        INSERT INTO day_contribution SELECT player, day, guild, currency, count FROM contribution;
        DROP TABLE contribution;
        ALTER TABLE day_contribution RENAME TO contribution;
        CREATE INDEX contribution_guild ON contribution (guild, day);

        CREATE TABLE day_bounty (
            guild TEXT NOT NULL,
            day INTEGER NOT NULL,
            number INTEGER NOT NULL,
            kind INTEGER NOT NULL,
            progress INTEGER NOT NULL DEFAULT 0,
            target INTEGER NOT NULL,
            reward INTEGER NOT NULL,
            enemy INTEGER,
            region INTEGER,
            profession INTEGER,
            PRIMARY KEY (guild, day, number)
        ) STRICT;
        INSERT INTO day_bounty SELECT guild, day, number, kind, progress, target, reward, enemy, region, profession FROM bounty;
        DROP TABLE bounty;
        ALTER TABLE day_bounty RENAME TO bounty;

        CREATE TABLE day_raid (
            id TEXT PRIMARY KEY,
            guild TEXT NOT NULL,
            day INTEGER NOT NULL,
            started INTEGER NOT NULL,
            level INTEGER NOT NULL,
            hp INTEGER NOT NULL,
            max_hp INTEGER NOT NULL,
            UNIQUE (guild, day)
        ) STRICT;
        CREATE TABLE day_raider (
            player TEXT NOT NULL,
            raid TEXT NOT NULL REFERENCES day_raid ON DELETE CASCADE,
            damage INTEGER NOT NULL DEFAULT 0,
            hp INTEGER NOT NULL,
            max_hp INTEGER NOT NULL,
            seconds INTEGER NOT NULL DEFAULT 0,
            x REAL NOT NULL,
            y REAL NOT NULL,
            z REAL NOT NULL,
            PRIMARY KEY (raid, player)
        ) STRICT;
        INSERT INTO day_raid SELECT id, guild, day, started, level, hp, max_hp FROM raid;
        INSERT INTO day_raider SELECT player, raid, damage, hp, max_hp, seconds, x, y, z FROM raider;
        DROP TABLE raider;
        DROP TABLE raid;
        ALTER TABLE day_raid RENAME TO raid;
        ALTER TABLE day_raider RENAME TO raider;
        CREATE INDEX raider_player ON raider (player);
        """,
        """
        -- Null if the player isn't in the arena. Otherwise the damage that a simulated player will deal, or 0 for a real player.
        ALTER TABLE raider ADD COLUMN inside INTEGER;
        """,
        """
        -- The run of the game that has received the loot. Null before that, and as soon as a save contains the loot.
        ALTER TABLE mail ADD COLUMN handed BLOB;
        -- Players to whom a guild has sent a message today. It sends only one, however often it invites them.
        CREATE TABLE invited (
            guild TEXT NOT NULL REFERENCES guild ON DELETE CASCADE,
            player TEXT NOT NULL,
            mail INTEGER NOT NULL,
            PRIMARY KEY (guild, player)
        ) STRICT;
        """,
        """
        -- Simulated guilds also send messages, but aren't in the table guild. The column can't refer to that table.
        DROP TABLE invited;
        CREATE TABLE invited (
            guild TEXT NOT NULL,
            player TEXT NOT NULL,
            mail INTEGER NOT NULL,
            PRIMARY KEY (guild, player)
        ) STRICT;
        """,
        """
        -- The last voucher of each kind that a player has used to boost a guild. It can't be used again.
        CREATE TABLE boost (
            player TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
            period INTEGER NOT NULL,
            voucher TEXT NOT NULL,
            PRIMARY KEY (player, period)
        ) STRICT;
        """,
        """
        CREATE TABLE purse (
            player TEXT PRIMARY KEY REFERENCES account ON DELETE CASCADE,
            record TEXT NOT NULL
        ) STRICT;

        -- Payments that aren't in a save yet.
        CREATE TABLE payment (
            player TEXT NOT NULL REFERENCES account ON DELETE CASCADE,
            id TEXT NOT NULL,
            receipt TEXT NOT NULL,
            PRIMARY KEY (player, id)
        ) STRICT;
        """,
    ];
}
