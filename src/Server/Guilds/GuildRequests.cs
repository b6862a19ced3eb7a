using static Protocol.CreateGuildData;
using static Server.Refusal;

namespace Server;

/// <summary>Handles requests to create, find, join, manage and leave guilds. The player's rights are read from the database for every request.</summary>
internal sealed class GuildRequests
{
    private const uint MaxPictureIndex = 999;
    private const int MaxApplications = 10;
    private const int MaxResults = 50;

    /// <summary>
    /// Maximum number of invitations per day from one player to another, and of applications from one player to the same guild. Creating or
    /// leaving guilds doesn't reset it.
    /// </summary>
    private const int MaxPerDay = 3;

    private readonly GameServer server;
    private readonly DailyLimit invitationLimit, applicationLimit;

    public GuildRequests(GameServer server)
    {
        this.server = server;
        (invitationLimit, applicationLimit) = (new(server.Clock, MaxPerDay), new(server.Clock, MaxPerDay));
        var requests = server.Requests;
        requests.Add(PacketType.CreateGuild, ErrorPacketCode.GuildCreateError, Create);
        requests.Add(PacketType.ViewGuildMenu, ErrorPacketCode.GuildMenuError, request =>
            request.Answer(PacketType.GuildMenu, Guilds.Full(Guilds.Find(MemberOf(request).Guild)!)));
        requests.Add(PacketType.LeaveGuild, ErrorPacketCode.LeaveGuildError, Leave);
        requests.Add(PacketType.DisbandGuild, ErrorPacketCode.DisbandGuildError, Disband);
        requests.Add(PacketType.KickGuildMember, ErrorPacketCode.KickGuildMemberError, Kick);
        requests.Add(PacketType.UpdateGuildMemberRank, ErrorPacketCode.UpdateGuildMemberRankError, ChangeRank);

        server.Calendar.DayBegins += () => server.Data.Run("DELETE FROM invited");
        requests.Add(PacketType.SendGuildInvite, ErrorPacketCode.GuildInviteError, Invite);
        requests.Add(PacketType.CancelGuildInvite, ErrorPacketCode.CancelGuildInviteError, CancelInvitation);
        requests.Add(PacketType.AcceptGuildInvite, ErrorPacketCode.JoinGuildError, AcceptInvitation);
        requests.Add(PacketType.ViewGuildInvites, ErrorPacketCode.ViewGuildInvitesError, ViewInvitations);
        requests.Add(PacketType.SendGuildJoinRequest, ErrorPacketCode.SendGuildJoinRequestError, Apply);
        requests.Add(PacketType.RejectGuildJoinRequest, ErrorPacketCode.RejectGuildJoinRequestError, RejectApplication);
        requests.Add(PacketType.ViewGuildJoinRequests, ErrorPacketCode.ViewGuildJoinRequestsError, ViewApplications);

        AddSetting<RenameGuildAbbreviationData>(
            PacketType.RenameGuildAbbreviation, ErrorPacketCode.RenameGuildAbbreviationError, PacketType.RenameGuildAbbreviationSuccess, (guild, data) =>
            {
                CheckTag(data.NewAbbreviation, guild);
                Guilds.Set(guild, "tag", data.NewAbbreviation);
                Guilds.Set(guild, "folded_tag", PlayerText.Folded(data.NewAbbreviation));
            });
        AddSetting<EditGuildDescriptionData>(
            PacketType.EditGuildDescription, ErrorPacketCode.EditGuildDescriptionError, PacketType.EditGuildDescriptionSuccess, (guild, data) =>
            {
                CheckDescription(data.NewDescription);
                Guilds.Set(guild, "description", data.NewDescription);
            });
        AddSetting<EditGuildEmblemData>(
            PacketType.EditGuildEmblem, ErrorPacketCode.EditGuildEmblemError, PacketType.EditGuildEmblemSuccess, (guild, data) =>
            {
                CheckPicture(data.NewEmblemIndex);
                Guilds.Set(guild, "emblem", data.NewEmblemIndex);
            });
        AddSetting<EditGuildIconData>(
            PacketType.EditGuildIcon, ErrorPacketCode.EditGuildIconError, PacketType.EditGuildIconSuccess, (guild, data) =>
            {
                CheckPicture(data.NewIconIndex);
                Guilds.Set(guild, "icon", data.NewIconIndex);
            });
        AddSetting<EditGuildLanguageData>(
            PacketType.EditGuildLanguage, ErrorPacketCode.EditGuildLanguageError, PacketType.EditGuildLanguageSuccess, (guild, data) =>
            {
                CheckLanguage(data.NewLanguage);
                Guilds.Set(guild, "language", (int)data.NewLanguage);
            });
        AddSetting<UpdateGuildMinimumAttackPowerData>(
            PacketType.UpdateGuildMinimumAttackPower,
            ErrorPacketCode.UpdateGuildMinimumAttackPowerError,
            PacketType.UpdateGuildMinimumAttackPowerSuccess,
            (guild, data) =>
            {
                Require(data.MinimumAttackPower <= Profiles.MaxPower, "The required power is too high.");
                Guilds.Set(guild, "minimum_power", data.MinimumAttackPower);
            });

        requests.Add(PacketType.SearchGuild, ErrorPacketCode.SearchGuildError, Search);
        requests.Add(PacketType.GetGuildInspect, ErrorPacketCode.GetGuildInspectError, request =>
            request.Answer(PacketType.GuildInspect, new GuildInspectData
            {
                Guild = Guilds.Public(Guilds.Find(request.Read<GetGuildInspectData>().GuildId) ?? throw new Refusal("This guild no longer exists.")),
            }));
        requests.Add(PacketType.ViewGuildHistory, ErrorPacketCode.FailedToHandlePacketError, ViewHistory);

        server.Sessions.Arrived += player => TellOthers(player, PacketType.GuildPlayerOnline, new GuildPlayerOnlineData { PlayerId = player });
        server.Sessions.Left += player => TellOthers(player, PacketType.GuildPlayerOffline, new GuildPlayerOfflineData { PlayerId = player });
    }

    private Guilds Guilds => server.Guilds;

    /// <summary>Returns the guild membership of the player who sent the request. Throws a <see cref="Refusal"/> if there is none.</summary>
    public Member MemberOf(Request request) => Guilds.MemberOf(request.Player) ?? throw new Refusal("You aren't in a guild.");

    private Member Master(Request request) =>
        MemberOf(request) is { IsMaster: true } member ? member : throw new Refusal("Only the guild's leader can do this.");

    public Member Officer(Request request) =>
        MemberOf(request) is { MayInvite: true } member ? member : throw new Refusal("Only the guild's leader and officers can do this.");

    /// <summary>Removes a player from their guild, the raids and the leaderboards. Called when the account is deleted.</summary>
    public void Forget(string player)
    {
        if (Guilds.MemberOf(player) is { } member)
        {
            server.Raids.Remove(player, GuildRaidRemoveReason.PlayerLeftGuild);
            Guilds.Remove(member, GuildLeaveReason.PlayerLeft);
        }
        foreach (string table in new[] { "invitation", "application", "contribution", "raider" })
            server.Data.Run($"DELETE FROM {table} WHERE player = $1", player);
        server.Data.Run("DELETE FROM score WHERE id = $1", player);
    }

    /// <summary>Returns why a player can't join the guild, or null if they can.</summary>
    public string? ObstacleToJoin(Guild guild, string player) =>
        Guilds.MemberOf(player) is not null ? "This player is already in a guild."
        : Guilds.MembersOf(guild.Id).Count >= guild.MaxMembers ? "The guild is full."
        : null;

    private void RequireCanJoin(Guild guild, string player)
    {
        if (ObstacleToJoin(guild, player) is { } obstacle)
            throw new Refusal(obstacle);
    }

    /// <summary>Makes a player a member and notifies them. Call this only if both the guild and the player have agreed.</summary>
    public void Admit(string guild, string player)
    {
        Guilds.Join(guild, player);
        server.Sessions.Send(player, PacketType.JoinGuildSuccess, Guilds.Full(Guilds.Find(guild)!));
    }

    private static void CheckPicture(uint index) => Require(index <= MaxPictureIndex, "This image doesn't exist.");

    private static void CheckLanguage(IngameLanguage language) => Require(Enum.IsDefined(language), "This language isn't available.");

    private static void CheckDescription(string? description) =>
        Require(description is { Length: <= MaxDescriptionLength }, $"The description can have at most {MaxDescriptionLength} characters.");

    private void CheckTag(string? tag, string? own = null)
    {
        Require(
            tag is { Length: >= MinTagLength and <= MaxTagLength } && tag.All(char.IsLetterOrDigit),
            $"The tag must have {MinTagLength} to {MaxTagLength} letters or digits.");
        Require(!Guilds.IsTagTaken(tag!, own), "This tag is already taken.");
    }

    private void AddSetting<T>(PacketType type, ErrorPacketCode code, PacketType success, Action<string, T> change) =>
        server.Requests.Add(type, code, request =>
        {
            change(Master(request).Guild, request.Read<T>());
            request.Answer(success);
        });

    private void TellOthers(string player, PacketType type, PacketRecord record)
    {
        if (Guilds.MemberOf(player) is { } member)
            Guilds.Tell(member.Guild, type, record, except: player);
    }

    private void Create(Request request)
    {
        var data = request.Read<CreateGuildData>();
        Require(Guilds.MemberOf(request.Player) is null, "You're already in a guild.");
        Require(
            data.GuildName is { Length: >= MinNameLength and <= MaxNameLength } name
                && name.All(character => char.IsLetterOrDigit(character) || character == ' ') && !PlayerText.IsBlank(name),
            $"The name must have {MinNameLength} to {MaxNameLength} letters, digits or spaces.");
        Require(!Guilds.IsNameTaken(data.GuildName), "This name is already taken.");
        CheckTag(data.GuildAbbreviation);
        CheckDescription(data.GuildDescription);
        CheckPicture(data.GuildIconIndex);
        CheckPicture(data.GuildEmblemIndex);
        CheckLanguage(data.GuildLanguage);

        var guild = new Guild
        {
            Id = Secrets.Text(12),
            Name = data.GuildName,
            Tag = data.GuildAbbreviation,
            Description = data.GuildDescription,
            Icon = data.GuildIconIndex,
            Emblem = data.GuildEmblemIndex,
            Language = data.GuildLanguage,
            Created = server.Clock.UtcNow,
        };
        Guilds.Add(guild);
        Guilds.Join(guild.Id, request.Player, PlayerGuildRank.Master);
        Guilds.Log(guild.Id, $"{server.Profiles.NameOf(request.Player)} created the guild.");
        request.Answer(PacketType.GuildCreateSuccess, new GuildCreateSuccessData { Guild = Guilds.Full(guild) });
    }

    private void Leave(Request request)
    {
        var member = MemberOf(request);
        server.Raids.Remove(member.Player, GuildRaidRemoveReason.PlayerLeftGuild);
        request.Answer(PacketType.LeaveGuild);
        Guilds.Remove(member, GuildLeaveReason.PlayerLeft);
    }

    private void Disband(Request request)
    {
        var master = Master(request);
        var members = Guilds.MembersOf(master.Guild);
        foreach (var member in members)
            server.Raids.Remove(member.Player, GuildRaidRemoveReason.GuildDisbanded);
        Guilds.Drop(master.Guild);
        request.Answer(PacketType.DisbandGuild);
        server.Sessions.Send([.. members.Where(member => member != master).Select(member => member.Player)], PacketType.DisbandGuild);
    }

    private void Kick(Request request)
    {
        var officer = Officer(request);
        var target = OtherMember(officer, request.Read<KickGuildMemberData>().PlayerId);
        Require(officer.IsMaster || target.Rank == PlayerGuildRank.Member, "Only the guild's leader can remove officers.");
        server.Raids.Remove(target.Player, GuildRaidRemoveReason.PlayerLeftGuild);
        request.Answer(PacketType.KickGuildMemberSuccess);
        server.Sessions.Send(target.Player, PacketType.LeaveGuild);
        Guilds.Remove(target, GuildLeaveReason.Kicked);
    }

    private void ChangeRank(Request request)
    {
        var master = Master(request);
        var data = request.Read<UpdateGuildMemberRankData>();
        var target = OtherMember(master, data.PlayerId);
        Require(data.NewRank is PlayerGuildRank.Member or PlayerGuildRank.Officer, "A guild can have only one leader.");
        if (target.Rank != data.NewRank)
            Guilds.SetRank(target, data.NewRank);
        request.Answer(PacketType.UpdateGuildMemberRankSuccess);
    }

    /// <summary>Returns another member of the same guild. Throws a <see cref="Refusal"/> if the player isn't one.</summary>
    private Member OtherMember(Member member, string player) =>
        player != member.Player && Guilds.MemberOf(player) is { } fellow && fellow.Guild == member.Guild
            ? fellow
            : throw new Refusal("This player isn't in your guild.");

    private void Invite(Request request)
    {
        var officer = Officer(request);
        string target = request.Read<SendGuildInviteData>().PlayerId;
        var guild = Guilds.Find(officer.Guild)!;
        Require(server.Profiles.Find(target) is { IsDisabled: false }, "This player doesn't exist.");
        RequireCanJoin(guild, target);
        if (server.Data.First("SELECT 1 FROM application WHERE guild = $1 AND player = $2", _ => true, guild.Id, target))
        {
            Admit(guild.Id, target);
        }
        else
        {
            Require(!IsInvited(guild.Id, target), "This player has already been invited.");
            SendInvitation(guild, request.Player, target);
        }
        request.Answer(PacketType.GuildInviteSuccess);
    }

    public void SendInvitation(Guild guild, string from, string target)
    {
        long? mail = Server.Guilds.IsReal(target) ? SendInvitationMessage(guild, from, target) : null;
        server.Data.Run(
            "INSERT INTO invitation (guild, player, sent, mail) VALUES ($1, $2, $3, $4)", guild.Id, target, server.Clock.UtcNow.Stored(), mail);
    }

    /// <summary>
    /// Sends the message for an invitation and returns its id. A guild sends a player only one such message per day, so canceling and
    /// repeating the invitation can't fill the inbox. A player who has deleted the message gets a new one.
    /// </summary>
    private long SendInvitationMessage(Guild guild, string from, string target)
    {
        if (server.Data.First(
            "SELECT mail.id FROM invited JOIN mail ON mail.id = invited.mail WHERE invited.guild = $1 AND invited.player = $2",
            row => (long?)row.GetInt64(0),
            guild.Id,
            target) is { } sent)
            return sent;
        Require(!Server.Guilds.IsReal(from) || invitationLimit.Take($"{from} {target}"), "You can't invite this player again today.");
        long mail = server.Mailbox.Send(target, "invitation", [server.Profiles.NameOf(from), guild.Name], letter =>
        {
            letter.MessageType = "GuildInvite";
            letter.SenderId = from;
            letter.GuildId = guild.Id;
        });
        server.Data.Run("INSERT OR REPLACE INTO invited (guild, player, mail) VALUES ($1, $2, $3)", guild.Id, target, mail);
        return mail;
    }

    private bool IsInvited(string guild, string player) =>
        server.Data.First("SELECT 1 FROM invitation WHERE guild = $1 AND player = $2", _ => true, guild, player);

    private void CancelInvitation(Request request)
    {
        var officer = Officer(request);
        int ended = server.Data.Run(
            "DELETE FROM invitation WHERE guild = $1 AND player = $2", officer.Guild, request.Read<CancelGuildInviteData>().PlayerId);
        Require(ended > 0, "This invitation is no longer valid.");
        request.Answer(PacketType.CancelGuildInviteSuccess);
    }

    private void AcceptInvitation(Request request)
    {
        string id = request.Read<AcceptGuildInviteData>().GuildId;
        Require(Guilds.MemberOf(request.Player) is null, "You're already in a guild.");
        Require(IsInvited(id, request.Player), "This invitation is no longer valid.");
        RequireCanJoin(Guilds.Find(id)!, request.Player);
        Guilds.Join(id, request.Player);
        request.Answer(PacketType.JoinGuildSuccess, Guilds.Full(Guilds.Find(id)!));
    }

    private void ViewInvitations(Request request) => request.Answer(PacketType.GuildInvites, new GuildInvitesData
    {
        Invites =
        [
            .. server.Data.All(
                """
                SELECT player, mail IS NOT NULL AND NOT EXISTS (SELECT 1 FROM mail WHERE mail.id = invitation.mail AND NOT is_read)
                FROM invitation WHERE guild = $1 ORDER BY sent
                """,
                row => (Player: row.GetString(0), IsRead: row.GetBoolean(1)),
                Officer(request).Guild)
                .Select(invited => new GuildInviteData { Player = SummaryOf(invited.Player), IsRead = invited.IsRead }),
        ],
    });

    private PublicPlayerDataSmall SummaryOf(string player) =>
        server.Profiles.Find(player) is { } person ? server.Profiles.Summary(person) : new PublicPlayerDataSmall { PlayerId = player };

    private void Apply(Request request)
    {
        string id = request.Read<GuildJoinRequestData>().GuildId;
        var guild = Guilds.Find(id) ?? throw new Refusal("This guild no longer exists.");
        Require(Guilds.MemberOf(request.Player) is null, "You're already in a guild.");
        RequireCanJoin(guild, request.Player);
        Require(server.Profiles.PowerOf(request.Player) >= guild.MinimumPower, $"This guild requires a hero power of {guild.MinimumPower}.");
        var open = server.Data.All("SELECT guild FROM application WHERE player = $1", row => row.GetString(0), request.Player);
        // If the application is still open, only confirm it again.
        if (!open.Contains(id))
        {
            Require(open.Count < MaxApplications, $"You already have {MaxApplications} open applications. Please wait for an answer.");
            Require(applicationLimit.Take($"{request.Player} {id}"), "You can't apply to this guild again today.");
            AddApplication(id, request.Player);
        }
        request.Answer(PacketType.GuildJoinRequestSuccess);
    }

    public void AddApplication(string guild, string player)
    {
        server.Data.Run("INSERT INTO application (guild, player, sent) VALUES ($1, $2, $3)", guild, player, server.Clock.UtcNow.Stored());
        Guilds.Tell(guild, PacketType.NewGuildJoinRequest, onlyOfficers: true);
        Applied?.Invoke(guild, player);
    }

    /// <summary>Raised when a player has applied to join a guild. Arguments: the ids of the guild and of the player.</summary>
    public event Action<string, string>? Applied;

    private void RejectApplication(Request request)
    {
        var officer = Officer(request);
        int ended = server.Data.Run(
            "DELETE FROM application WHERE guild = $1 AND player = $2", officer.Guild, request.Read<RejectGuildJoinRequestData>().PlayerId);
        Require(ended > 0, "This application no longer exists.");
        request.Answer(PacketType.RejectGuildJoinRequestSuccess);
    }

    private void ViewApplications(Request request) => request.Answer(PacketType.GuildJoinRequests, new GuildJoinRequestsData
    {
        Requests =
        [
            .. server.Data.All("SELECT player FROM application WHERE guild = $1 ORDER BY sent", row => row.GetString(0), Officer(request).Guild)
                .Select(SummaryOf),
        ],
    });

    private void Search(Request request)
    {
        var data = request.Read<SearchGuildData>();
        double own = server.Profiles.PowerOf(request.Player);
        var found = Guilds.All()
            .Where(guild => data.GuildName is null || guild.Name.Contains(data.GuildName.Trim(), StringComparison.OrdinalIgnoreCase))
            .Where(guild => data.GuildLanguage is null || guild.Language == data.GuildLanguage)
            .Select(Guilds.Summary)
            .Where(guild => !data.OnlyGuildsWithEmptySlots || guild.GuildMemberCount < guild.GuildMaxMemberCount)
            .Where(guild => !data.OnlyGuildsWithCloseAttackPower || IsClose((double)guild.GuildTotalAttackPower / guild.GuildMemberCount, own))
            // Guilds that would accept the player come first.
            .OrderByDescending(guild => guild.GuildMinimumAttackPowerToApply <= own)
            // Guilds founded by players come next. Otherwise they would be hidden behind all the older and stronger ones.
            .ThenByDescending(guild => server.Population.GuildNumberOf(guild.GuildId) is null)
            .ThenByDescending(guild => guild.GuildTotalAttackPower)
            .Take(MaxResults);
        request.Answer(PacketType.SearchGuildResults, new SearchGuildResultsData { Guilds = [.. found] });
    }

    /// <summary>Returns whether the average power of a guild's members is between half and twice the player's own.</summary>
    private static bool IsClose(double average, double own) => average >= own / 2 && average <= own * 2;

    private void ViewHistory(Request request) => request.Answer(PacketType.GuildHistory, new GuildHistoryData
    {
        Logs = server.Data.All(
            "SELECT text, happened FROM history WHERE guild = $1 ORDER BY id DESC",
            row => new GuildHistoryLogMessage { Text = row.GetString(0), Date = row.Date(1) },
            MemberOf(request).Guild),
    });
}
