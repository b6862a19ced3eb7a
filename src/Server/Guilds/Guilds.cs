using Microsoft.Data.Sqlite;

namespace Server;

/// <summary>
/// The guilds and their members. The database contains only guilds with a real member. Simulated guilds are computed until a real player
/// joins, and again after the last one has left.
/// </summary>
internal sealed class Guilds(GameServer server)
{
    private const int MaxHistory = 100;
    private const string Columns =
        "id, name, tag, description, icon, emblem, language, created, level, xp, boost_end, highest_raid, minimum_power";

    /// <summary>Raised when a player has joined an existing guild. Arguments: the ids of the guild and of the player.</summary>
    public event Action<string, string>? Joined;

    public event Action<string>? LevelReached;

    public Guild? Find(string id) =>
        FindStored(id) ?? (server.Population.GuildNumberOf(id) is { } number ? server.Population.Guild(number) : null);

    /// <summary>Returns all guilds, both stored and simulated.</summary>
    public IEnumerable<Guild> All()
    {
        var stored = server.Data.All($"SELECT {Columns} FROM guild", Read);
        var ids = stored.Select(guild => guild.Id).ToHashSet();
        for (int number = 1; number <= server.Population.GuildCount; number++)
            if (!ids.Contains(Population.GuildId(number)))
                stored.Add(server.Population.Guild(number));
        return stored;
    }

    public Member? MemberOf(string player) =>
        server.Data.First("SELECT player, guild, rank, joined, contributed FROM member WHERE player = $1", ReadMember, player)
        ?? (server.Population.PlayerOf(player) is { } number && server.Population.MemberOf(number) is { } computed && !IsStored(computed.Guild)
            ? computed
            : null);

    /// <summary>
    /// Returns the members of a guild. In a stored guild they are sorted by the date they joined, in a simulated one by their progress,
    /// starting with the master.
    /// </summary>
    public List<Member> MembersOf(string guild) => IsStored(guild) || server.Population.GuildNumberOf(guild) is not { } number
        ? server.Data.All("SELECT player, guild, rank, joined, contributed FROM member WHERE guild = $1 ORDER BY joined, rowid", ReadMember, guild)
        : WithoutMembersOfStoredGuilds(server.Population.MembersOf(number));

    /// <summary>Sends a packet to all connected members.</summary>
    public void Tell(string guild, PacketType type, object? record = null, string? except = null, bool onlyOfficers = false) =>
        server.Sessions.Send(
            [.. MembersOf(guild).Where(member => member.Player != except && (!onlyOfficers || member.MayInvite)).Select(member => member.Player)],
            type,
            record);

    public void Add(Guild guild) => server.Data.Run(
        """
        INSERT INTO guild (
            id, name, folded_name, tag, folded_tag, description, icon, emblem, language, created, level, xp, boost_end, highest_raid, minimum_power)
        VALUES ($1, $2, $3, $4, $5, $6, $7, $8, $9, $10, $11, $12, $13, $14, $15)
        """,
        guild.Id,
        guild.Name,
        PlayerText.Folded(guild.Name),
        guild.Tag,
        PlayerText.Folded(guild.Tag),
        guild.Description,
        guild.Icon,
        guild.Emblem,
        (int)guild.Language,
        guild.Created.Stored(),
        guild.Level,
        guild.Xp,
        guild.BoostEnd?.Stored(),
        guild.HighestRaid,
        guild.MinimumPower);

    /// <param name="column">Name of a column. It becomes part of the SQL, so never pass text from a client.</param>
    public void Set(string guild, string column, object? value) => server.Data.Run($"UPDATE guild SET {column} = $2 WHERE id = $1", guild, value);

    public bool IsTagTaken(string tag, string? except = null) =>
        All().Any(guild => guild.Id != except && guild.Tag.Equals(tag, StringComparison.OrdinalIgnoreCase));

    public bool IsNameTaken(string name) => All().Any(guild => guild.Name.Equals(name, StringComparison.OrdinalIgnoreCase));

    /// <summary>Makes a player a member, and deletes all of the player's invitations and applications.</summary>
    public void Join(string guild, string player, PlayerGuildRank rank = PlayerGuildRank.Member)
    {
        StoreIfSimulated(guild);
        server.Data.Run(
            "INSERT INTO member (player, guild, rank, joined) VALUES ($1, $2, $3, $4)", player, guild, (int)rank, server.Clock.UtcNow.Stored());
        server.Data.Run("DELETE FROM invitation WHERE player = $1", player);
        server.Data.Run("DELETE FROM application WHERE player = $1", player);
        if (rank == PlayerGuildRank.Master)
            return;
        string name = server.Profiles.NameOf(player);
        Log(guild, $"{name} joined the guild.");
        Tell(guild, PacketType.GuildPlayerJoin, new GuildPlayerJoinData { Player = server.Profiles.Summary(server.Profiles.Find(player)!) }, except: player);
        Joined?.Invoke(guild, player);
    }

    /// <summary>
    /// Ends a membership. If the master has left, another member replaces them. A guild without real members is deleted from the database.
    /// Doesn't notify the removed player.
    /// </summary>
    public void Remove(Member member, GuildLeaveReason reason)
    {
        server.Data.Run("DELETE FROM member WHERE player = $1", member.Player);
        var remaining = MembersOf(member.Guild);
        if (!remaining.Any(other => IsReal(other.Player)))
        {
            Drop(member.Guild);
            return;
        }
        Log(member.Guild, $"{server.Profiles.NameOf(member.Player)} {(reason == GuildLeaveReason.Kicked ? "was removed from" : "left")} the guild.");
        Tell(member.Guild, PacketType.GuildPlayerLeave, new GuildPlayerLeaveData { PlayerId = member.Player, Reason = reason });
        if (member.IsMaster)
            ChooseMaster(remaining);
    }

    /// <summary>
    /// Deletes a guild from the database. Its contributions, bounties and raids are kept for some days. Otherwise players could repeat them
    /// on the same day.
    /// </summary>
    public void Drop(string guild)
    {
        server.Data.Run("DELETE FROM guild WHERE id = $1", guild);
        server.Data.Run("DELETE FROM application WHERE guild = $1", guild);
        server.Data.Run("DELETE FROM invitation WHERE guild = $1", guild);
        server.Data.Run("DELETE FROM invited WHERE guild = $1", guild);
        server.Data.Run("DELETE FROM score WHERE id = $1", guild);
    }

    public void SetRank(Member member, PlayerGuildRank rank)
    {
        server.Data.Run("UPDATE member SET rank = $2 WHERE player = $1", member.Player, (int)rank);
        string name = server.Profiles.NameOf(member.Player);
        Log(member.Guild, rank switch
        {
            PlayerGuildRank.Master => $"{name} now leads the guild.",
            PlayerGuildRank.Officer => $"{name} was promoted to officer.",
            _ => $"{name} is no longer an officer.",
        });
        Tell(member.Guild, PacketType.UpdateGuildMemberRank, new UpdateGuildMemberRankData { PlayerId = member.Player, NewRank = rank });
    }

    /// <summary>Returns the experience that a guild gains: twice the amount while it is boosted.</summary>
    public uint Boosted(Guild guild, uint xp) => guild.IsBoosted(server.Clock.UtcNow) ? 2 * xp : xp;

    /// <summary>Adds experience to a guild and notifies its members. Apply <see cref="Boosted"/> to the amount first.</summary>
    public void Grow(string id, uint gained)
    {
        var before = Find(id)!;
        var after = before.Grown(gained);
        server.Data.Run("UPDATE guild SET level = $2, xp = $3 WHERE id = $1", id, after.Level, after.Xp);
        bool isLevelUp = after.Level > before.Level;
        if (isLevelUp)
            Log(id, $"The guild reached level {after.Level}.");
        Tell(id, PacketType.GuildProgressUpdate, new GuildProgressUpdateData { Progress = after.Progress, LevelUp = isLevelUp });
        if (isLevelUp)
            LevelReached?.Invoke(id);
    }

    public void Log(string guild, string text)
    {
        server.Data.Run("INSERT INTO history (guild, text, happened) VALUES ($1, $2, $3)", guild, text, server.Clock.UtcNow.Stored());
        server.Data.Run(
            $"DELETE FROM history WHERE guild = $1 AND id <= (SELECT id FROM history WHERE guild = $1 ORDER BY id DESC LIMIT 1 OFFSET {MaxHistory})", guild);
    }

    /// <summary>Returns the guild's data for its own members.</summary>
    public GuildData Full(Guild guild)
    {
        var members = People(guild);
        return WithFace(new GuildData
        {
            GuildId = guild.Id,
            GuildMasterId = members.Find(member => member.Guild!.GuildRank == PlayerGuildRank.Master)?.PlayerId ?? "",
            GuildProgress = guild.Progress,
            GuildDescription = guild.Description,
            GuildCreatedAt = guild.Created,
            GuildMembers = members,
            GuildLastChatMessages = server.Chat.Last(guild.Id),
            GuildPendingJoinRequestCount =
                server.Data.First("SELECT count(*) FROM application WHERE guild = $1", row => row.Count(0), guild.Id),
        }, guild, members);
    }

    /// <summary>Returns the guild's public data, with all members.</summary>
    public PublicGuildData Public(Guild guild)
    {
        var members = People(guild);
        return WithFace(new PublicGuildData
        {
            GuildMembers = members,
            GuildDescription = guild.Description,
            GuildProgress = guild.Progress,
        }, guild, members);
    }

    /// <summary>Returns a public summary of the guild.</summary>
    public PublicGuildDataSmall Summary(Guild guild)
    {
        var members = People(guild);
        return WithFace(new PublicGuildDataSmall
        {
            GuildId = guild.Id,
            GuildMaster = members.Find(member => member.Guild!.GuildRank == PlayerGuildRank.Master) ?? new(),
            GuildLevel = guild.Level,
            GuildMemberCount = (uint)members.Count,
        }, guild, members);
    }

    private static T WithFace<T>(T record, Guild guild, List<PublicPlayerDataSmall> members) where T : GuildFace
    {
        record.GuildName = guild.Name;
        record.GuildAbbreviation = guild.Tag;
        record.GuildIconIndex = guild.Icon;
        record.GuildEmblemIndex = guild.Emblem;
        record.GuildTotalAttackPower = members.Sum(member => (long)member.MaxAttackPower);
        record.GuildLanguage = guild.Language;
        record.GuildMaxMemberCount = guild.MaxMembers;
        record.GuildBoostEndDate = guild.BoostEnd;
        record.GuildHighestCompletedRaidLevel = guild.HighestRaid;
        record.GuildMinimumAttackPowerToApply = guild.MinimumPower;
        return record;
    }

    /// <summary>Returns the sum of the members' highest power.</summary>
    public long PowerOf(string guild) => MembersOf(guild).Sum(member => (long)(server.Profiles.Find(member.Player)?.MaxPower ?? 0));

    public static bool IsReal(string player) => !Population.IsSimulated(player);

    private static Guild Read(SqliteDataReader row) => new()
    {
        Id = row.GetString(0),
        Name = row.GetString(1),
        Tag = row.GetString(2),
        Description = row.GetString(3),
        Icon = row.Count(4),
        Emblem = row.Count(5),
        Language = (IngameLanguage)row.GetInt32(6),
        Created = row.Date(7),
        Level = row.Count(8),
        Xp = row.Count(9),
        BoostEnd = row.DateOrNull(10),
        HighestRaid = row.Count(11),
        MinimumPower = row.Count(12),
    };

    private static Member ReadMember(SqliteDataReader row) =>
        new(row.GetString(0), row.GetString(1), (PlayerGuildRank)row.GetInt32(2), row.Date(3), row.Count(4));

    /// <summary>Removes members who have since joined a stored guild.</summary>
    private List<Member> WithoutMembersOfStoredGuilds(List<Member> members)
    {
        members.RemoveAll(member => server.Data.First("SELECT 1 FROM member WHERE player = $1", _ => true, member.Player));
        return members;
    }

    private Guild? FindStored(string id) => server.Data.First($"SELECT {Columns} FROM guild WHERE id = $1", Read, id);

    public bool IsStored(string id) => server.Data.First("SELECT 1 FROM guild WHERE id = $1", _ => true, id);

    private List<PublicPlayerDataSmall> People(Guild guild) =>
    [
        .. MembersOf(guild.Id)
            .Select(member => server.Profiles.Find(member.Player) is { } person ? server.Profiles.Summary(person, (guild, member)) : null)
            .OfType<PublicPlayerDataSmall>(),
    ];

    /// <summary>Stores a simulated guild in the database, so that a real player can join it. Does nothing for other guilds.</summary>
    private void StoreIfSimulated(string id)
    {
        if (IsStored(id) || server.Population.GuildNumberOf(id) is not { } number)
            return;
        Add(server.Population.Guild(number));
        foreach (var member in server.Population.MembersOf(number))
            server.Data.Run(
                "INSERT OR IGNORE INTO member (player, guild, rank, joined, contributed) VALUES ($1, $2, $3, $4, $5)",
                member.Player,
                id,
                (int)member.Rank,
                member.Joined.Stored(),
                member.Contributed);
        if (server.Population.Guild(number).HighestRaid is > 0 and var level)
            server.Leaderboards.StoreScore(LeaderboardId.GuildRaidLevel, id, level);
    }

    /// <summary>
    /// Chooses a new master, if possible a real player. Officers come first, in the order they joined, then the member who has contributed
    /// most.
    /// </summary>
    private void ChooseMaster(List<Member> members)
    {
        var successor = members
            .OrderByDescending(member => IsReal(member.Player))
            .ThenByDescending(member => member.Rank)
            .ThenByDescending(member => member.Rank == PlayerGuildRank.Officer ? 0 : member.Contributed)
            .First();
        SetRank(successor, PlayerGuildRank.Master);

        // No other packet tells the game who the new master is.
        foreach (var member in members)
            server.Sessions.SendStatus(member.Player);
    }
}
