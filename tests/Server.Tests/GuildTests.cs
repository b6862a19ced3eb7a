namespace Server.Tests;

public sealed class GuildTests : IDisposable
{
    private readonly GuildWorld world = new();

    public void Dispose() => world.Dispose();

    /// <summary>All other players get an error, and nothing changes.</summary>
    /// <param name="allowed">Who can send the request.</param>
    [Theory]
    [InlineData(PacketType.ViewGuildMenu, "master officer member")]
    [InlineData(PacketType.ViewGuildHistory, "master officer member")]
    [InlineData(PacketType.ViewGuildInvites, "master officer")]
    [InlineData(PacketType.ViewGuildJoinRequests, "master officer")]
    [InlineData(PacketType.SendGuildInvite, "master officer")]
    [InlineData(PacketType.CancelGuildInvite, "master officer")]
    [InlineData(PacketType.RejectGuildJoinRequest, "master officer")]
    [InlineData(PacketType.KickGuildMember, "master officer")]
    [InlineData(PacketType.UpdateGuildMemberRank, "master")]
    [InlineData(PacketType.RenameGuildAbbreviation, "master")]
    [InlineData(PacketType.EditGuildDescription, "master")]
    [InlineData(PacketType.EditGuildEmblem, "master")]
    [InlineData(PacketType.EditGuildIcon, "master")]
    [InlineData(PacketType.EditGuildLanguage, "master")]
    [InlineData(PacketType.UpdateGuildMinimumAttackPower, "master")]
    [InlineData(PacketType.DisbandGuild, "master")]
    [InlineData(PacketType.LeaveGuild, "master officer member")]
    [InlineData(PacketType.SendGuildContribution, "master officer member")]
    [InlineData(PacketType.ViewGuildContributions, "master officer member")]
    [InlineData(PacketType.ViewGuildDailyContributionsMembers, "master officer member")]
    [InlineData(PacketType.ViewGuildBounties, "master officer member")]
    [InlineData(PacketType.AddGuildBoost, "master officer member")]
    [InlineData(PacketType.GuildChatMessage, "master officer member")]
    [InlineData(PacketType.ViewGuildRaidInfo, "master officer member")]
    [InlineData(PacketType.ViewGuildRaidLevelInfo, "master officer member")]
    [InlineData(PacketType.StartGuildRaid, "master officer")]
    public void Guild_requests_require_certain_ranks(PacketType type, string allowed)
    {
        foreach (string who in new[] { "stranger", "member", "officer", "master" })
        {
            using var fresh = new GuildWorld();
            var target = fresh.World.LogIn("Tom", 100);
            var applicant = fresh.World.LogIn("Ann", 100);
            if (type is PacketType.KickGuildMember or PacketType.UpdateGuildMemberRank)
                fresh.Join(target);
            if (type == PacketType.CancelGuildInvite)
                fresh.Master.Ask(PacketType.SendGuildInvite, new SendGuildInviteData { PlayerId = target.Player });
            applicant.Ask(PacketType.SendGuildJoinRequest, new GuildJoinRequestData { GuildId = fresh.Id });
            GuildWorld.UseVoucher(fresh.Of(who), GuildBoostPeriod.Monthly, "a");
            fresh.DiscardMessages();
            var before = State(fresh);

            string? refusal = fresh.Of(who).Refusal(type, RequestData(type, target.Player, applicant.Player));

            bool isAllowed = allowed.Split(' ').Contains(who);
            Assert.True(refusal is null == isAllowed, $"{who}: {refusal}");
            if (!isAllowed)
                Assert.Equal(before, State(fresh));
            Assert.Empty(fresh.World.Log);
        }
    }

    private static PacketRecord? RequestData(PacketType type, string target, string applicant) => type switch
    {
        PacketType.SendGuildInvite => new SendGuildInviteData { PlayerId = target },
        PacketType.CancelGuildInvite => new CancelGuildInviteData { PlayerId = target },
        PacketType.RejectGuildJoinRequest => new RejectGuildJoinRequestData { PlayerId = applicant },
        PacketType.KickGuildMember => new KickGuildMemberData { PlayerId = target },
        PacketType.UpdateGuildMemberRank => new UpdateGuildMemberRankData { PlayerId = target, NewRank = PlayerGuildRank.Officer },
        PacketType.RenameGuildAbbreviation => new RenameGuildAbbreviationData { NewAbbreviation = "OW2" },
        PacketType.EditGuildDescription => new EditGuildDescriptionData { NewDescription = "<b>New</b>" },
        PacketType.EditGuildEmblem => new EditGuildEmblemData { NewEmblemIndex = 3 },
        PacketType.EditGuildIcon => new EditGuildIconData { NewIconIndex = 4 },
        PacketType.EditGuildLanguage => new EditGuildLanguageData { NewLanguage = IngameLanguage.German },
        PacketType.UpdateGuildMinimumAttackPower => new UpdateGuildMinimumAttackPowerData { MinimumAttackPower = 50 },
        PacketType.SendGuildContribution => new SendGuildContributionData { ContributionCurrency = CurrencyType.Gold },
        PacketType.AddGuildBoost => new AddGuildBoostData { GuildBoostPeriod = GuildBoostPeriod.Monthly },
        PacketType.GuildChatMessage => new GuildChatMessageData { Message = "Hello" },
        PacketType.ViewGuildRaidLevelInfo => new ViewGuildRaidLevelInfoData { RaidLevel = 1 },
        PacketType.StartGuildRaid => new StartGuildRaidData { RaidLevel = 1 },
        _ => null,
    };

    /// <summary>Sends each kind of packet with data that is empty, has a wrong type, or contains null, invalid numbers or unknown names.</summary>
    [Theory]
    [InlineData("null")]
    [InlineData("{}")]
    [InlineData("[]")]
    [InlineData("7")]
    [InlineData("null fields")]
    [InlineData("-1 fields")]
    [InlineData("1e300 fields")]
    [InlineData("\"nothing\" fields")]
    [InlineData("[null] fields")]
    [InlineData("{\"Other\":null} fields")]
    public void Invalid_data_causes_no_internal_errors(string data)
    {
        if (data.EndsWith(" fields"))
        {
            var naming = new Newtonsoft.Json.Serialization.SnakeCaseNamingStrategy();
            var fields = typeof(PacketRecord).Assembly.GetTypes()
                .Where(record => record.IsSubclassOf(typeof(PacketRecord))).SelectMany(record => record.GetProperties())
                .Select(field => naming.GetPropertyName(field.Name, false));
            data = $"{{{string.Join(',', fields.Distinct().Select(field => $"\"{field}\":{data[..^7]}"))}}}";
        }
        foreach (var type in Enum.GetValues<PacketType>())
        {
            world.World.Time.Advance(TimeSpan.FromSeconds(1));
            world.Officer.Send($$"""{"type":"{{type}}","data":{{data}}}""");
            world.DiscardMessages();
        }
        Assert.Empty(world.World.Log);
    }

    /// <summary>Returns the content of all tables that concern guilds.</summary>
    private static string State(GuildWorld world) => string.Join(
        '\n',
        new[] { "guild", "member", "invitation", "application", "chat", "history", "contribution", "bounty", "raid", "mail" }.SelectMany(table =>
            world.World.Server.Data.All($"SELECT * FROM {table}", row => string.Join('|', Enumerable.Range(0, row.FieldCount).Select(row.GetValue)))));

    [Theory]
    [InlineData("Owl", "AAA", "Hoo", "The name must have 5 to 20 letters, digits or spaces.")]
    [InlineData("      ", "AAA", "Hoo", "The name must have 5 to 20 letters, digits or spaces.")]
    [InlineData("<b>Bold</b>", "AAA", "Hoo", "The name must have 5 to 20 letters, digits or spaces.")]
    [InlineData("Twenty one characters", "AAA", "Hoo", "The name must have 5 to 20 letters, digits or spaces.")]
    [InlineData("night OWLS", "AAA", "Hoo", "This name is already taken.")]
    [InlineData("Early Birds", "A", "Hoo", "The tag must have 2 to 4 letters or digits.")]
    [InlineData("Early Birds", "A B", "Hoo", "The tag must have 2 to 4 letters or digits.")]
    [InlineData("Early Birds", "owl", "Hoo", "This tag is already taken.")]
    [InlineData("Early Birds", "AAA", null, null)]
    [InlineData("Éveillés 24", "ÉV", "Hoo", null)]
    public void Guild_needs_valid_and_unique_name_and_tag(string name, string tag, string? description, string? refusal)
    {
        var data = GuildWorld.NewGuild(name, tag);
        data.GuildDescription = description!;

        Assert.Equal(refusal, world.Stranger.Refusal(PacketType.CreateGuild, data));
        Assert.Equal(refusal is null, world.World.Server.Guilds.MemberOf(world.Stranger.Player) is { IsMaster: true });
    }

    /// <summary>The second request gets an error that explains why it failed.</summary>
    [Fact]
    public void First_of_two_conflicting_requests_succeeds()
    {
        var rival = world.World.LogIn("Rita", 100);
        Assert.Null(rival.Refusal(PacketType.CreateGuild, GuildWorld.NewGuild("Early Birds", "EB")));
        Assert.Equal("This name is already taken.", world.Stranger.Refusal(PacketType.CreateGuild, GuildWorld.NewGuild("Early Birds", "EC")));

        var sam = new SendGuildInviteData { PlayerId = world.Stranger.Player };
        Assert.Null(world.Officer.Refusal(PacketType.SendGuildInvite, sam));
        Assert.Equal("This player has already been invited.", world.Master.Refusal(PacketType.SendGuildInvite, sam));
        Assert.Null(rival.Refusal(PacketType.SendGuildInvite, sam));

        string rivals = world.World.Server.Guilds.MemberOf(rival.Player)!.Guild;
        Assert.Null(world.Stranger.Refusal(PacketType.AcceptGuildInvite, new AcceptGuildInviteData { GuildId = rivals }));
        Assert.Equal("You're already in a guild.", world.Stranger.Refusal(PacketType.AcceptGuildInvite, new AcceptGuildInviteData { GuildId = world.Id }));
        Assert.Equal("This player is already in a guild.", world.Master.Refusal(PacketType.SendGuildInvite, sam));

        var ben = new KickGuildMemberData { PlayerId = world.Member.Player };
        Assert.Null(world.Officer.Refusal(PacketType.KickGuildMember, ben));
        Assert.Equal("This player isn't in your guild.", world.Master.Refusal(PacketType.KickGuildMember, ben));
    }

    [Fact]
    public void Full_guild_accepts_no_members()
    {
        for (int i = 0; i < 16; i++)
            world.Join(world.World.LogIn($"Extra{i}", 1));
        var other = world.World.LogIn("Olga", 100);
        foreach (var game in new[] { world.Stranger, other })
            Assert.Null(world.Master.Refusal(PacketType.SendGuildInvite, new SendGuildInviteData { PlayerId = game.Player }));

        Assert.Null(other.Refusal(PacketType.AcceptGuildInvite, new AcceptGuildInviteData { GuildId = world.Id }));
        Assert.Equal("The guild is full.", world.Stranger.Refusal(PacketType.AcceptGuildInvite, new AcceptGuildInviteData { GuildId = world.Id }));
        Assert.Equal("The guild is full.", world.Stranger.Refusal(PacketType.SendGuildJoinRequest, new GuildJoinRequestData { GuildId = world.Id }));
    }

    [Fact]
    public void Application_ends_when_accepted_or_rejected()
    {
        var apply = new GuildJoinRequestData { GuildId = world.Id };
        Assert.Equal([PacketType.GuildJoinRequestSuccess], Types(world.Stranger.Ask(PacketType.SendGuildJoinRequest, apply)));
        Assert.Equal([PacketType.NewGuildJoinRequest], Types(world.Officer.ReceiveAll()));
        Assert.Empty(world.Member.ReceiveAll());
        Assert.Equal([PacketType.GuildJoinRequestSuccess], Types(world.Stranger.Ask(PacketType.SendGuildJoinRequest, apply)));
        Assert.Empty(world.Officer.ReceiveAll());
        Assert.Equal("Sam", Assert.Single(world.Master.Get<GuildJoinRequestsData>(PacketType.ViewGuildJoinRequests).Requests).PlayerName);

        Assert.Null(world.Officer.Refusal(PacketType.RejectGuildJoinRequest, new RejectGuildJoinRequestData { PlayerId = world.Stranger.Player }));
        Assert.Null(world.Stranger.Refusal(PacketType.SendGuildJoinRequest, apply));
        world.DiscardMessages();
        Assert.Equal([PacketType.GuildPlayerJoin, PacketType.GuildInviteSuccess], Types(world.Officer.Ask(
            PacketType.SendGuildInvite, new SendGuildInviteData { PlayerId = world.Stranger.Player })));

        var joined = Assert.Single(world.Stranger.ReceiveAll());
        Assert.Equal(
            (PacketType.JoinGuildSuccess, 4, 0u),
            (joined.Type, joined.Record<GuildData>().GuildMembers.Count, joined.Record<GuildData>().GuildPendingJoinRequestCount));
        Assert.Equal("Sam", Assert.Single(world.Member.ReceiveAll()).Record<GuildPlayerJoinData>().Player.PlayerName);
    }

    [Fact]
    public void Application_requires_minimum_hero_power()
    {
        world.Master.Ask(PacketType.UpdateGuildMinimumAttackPower, new UpdateGuildMinimumAttackPowerData { MinimumAttackPower = 150 });
        var apply = new GuildJoinRequestData { GuildId = world.Id };

        Assert.Equal("This guild requires a hero power of 150.", world.Stranger.Refusal(PacketType.SendGuildJoinRequest, apply));
        world.Stranger.Ask(PacketType.AddLeaderboardScore, new LeaderBoardUpdateData { LeaderboardId = "PlayerHeroPower", Score = 150 });
        Assert.Null(world.Stranger.Refusal(PacketType.SendGuildJoinRequest, apply));
    }

    [Fact]
    public void Invitation_is_sent_by_mail_and_guild_sees_if_it_was_read()
    {
        world.Master.Ask(PacketType.SendGuildInvite, new SendGuildInviteData { PlayerId = world.Stranger.Player });
        var mail = Assert.Single(world.Stranger.ReceiveAll()).Record<InboxMessageData>();
        Assert.Equal(("GuildInvite", world.Id, "Mia"), (mail.MessageType, mail.GuildId, mail.SenderName));

        Assert.False(world.Master.Get<GuildInvitesData>(PacketType.ViewGuildInvites).Invites.Single().IsRead);
        world.Stranger.Ask(PacketType.ReadInboxMessage, new ReadInboxMessageData { MessageId = mail.Id });
        Assert.True(world.Master.Get<GuildInvitesData>(PacketType.ViewGuildInvites).Invites.Single().IsRead);

        Assert.Null(world.Officer.Refusal(PacketType.CancelGuildInvite, new CancelGuildInviteData { PlayerId = world.Stranger.Player }));
        Assert.Equal(
            "This invitation is no longer valid.", world.Stranger.Refusal(PacketType.AcceptGuildInvite, new AcceptGuildInviteData { GuildId = world.Id }));

        // If the player is invited again, the old letter becomes valid again, so that a guild can't flood their mailbox.
        Assert.Null(world.Officer.Refusal(PacketType.SendGuildInvite, new SendGuildInviteData { PlayerId = world.Stranger.Player }));
        Assert.Empty(world.Stranger.ReceiveAll());
        Assert.Null(world.Stranger.Refusal(PacketType.AcceptGuildInvite, new AcceptGuildInviteData { GuildId = world.Id }));

        // If the player has deleted the letter and left the guild, they get a new letter.
        world.Stranger.Ask(PacketType.DeleteInboxMessage, new DeleteInboxMessageData { MessageId = mail.Id });
        world.Stranger.Ask(PacketType.LeaveGuild);
        world.Stranger.ReceiveAll();
        Assert.Null(world.Officer.Refusal(PacketType.SendGuildInvite, new SendGuildInviteData { PlayerId = world.Stranger.Player }));
        Assert.Equal([PacketType.InboxMessage], Types(world.Stranger.ReceiveAll()));
    }

    [Fact]
    public void Officer_can_remove_members_but_not_officers_or_leader()
    {
        Assert.Equal(
            "Only the guild's leader can remove officers.",
            world.Officer.Refusal(PacketType.KickGuildMember, new KickGuildMemberData { PlayerId = world.Master.Player }));
        Assert.Equal(
            "This player isn't in your guild.",
            world.Officer.Refusal(PacketType.KickGuildMember, new KickGuildMemberData { PlayerId = world.Officer.Player }));
        Assert.Equal("A guild can have only one leader.", world.Master.Refusal(
            PacketType.UpdateGuildMemberRank, new UpdateGuildMemberRankData { PlayerId = world.Member.Player, NewRank = PlayerGuildRank.Master }));

        world.Officer.Ask(PacketType.KickGuildMember, new KickGuildMemberData { PlayerId = world.Member.Player });

        Assert.Equal([PacketType.LeaveGuild], Types(world.Member.ReceiveAll()));
        Assert.Equal(GuildLeaveReason.Kicked, Assert.Single(world.Master.ReceiveAll()).Record<GuildPlayerLeaveData>().Reason);
    }

    [Fact]
    public void Officer_replaces_leader_and_guild_ends_with_last_member()
    {
        Assert.Equal([PacketType.LeaveGuild], Types(world.Master.Ask(PacketType.LeaveGuild)));
        Assert.Equal([PacketType.GuildPlayerLeave, PacketType.UpdateGuildMemberRank, PacketType.PlayerStatus], Types(world.Member.ReceiveAll()));
        Assert.Equal(world.Officer.Player, world.Member.Get<GuildData>(PacketType.ViewGuildMenu).GuildMasterId);

        world.Officer.Ask(PacketType.LeaveGuild);
        Assert.True(world.World.Server.Guilds.MemberOf(world.Member.Player)!.IsMaster);
        world.Member.Ask(PacketType.LeaveGuild);

        Assert.Equal("This guild no longer exists.", world.Stranger.Refusal(PacketType.GetGuildInspect, new GetGuildInspectData { GuildId = world.Id }));
        Assert.Null(world.Stranger.Refusal(PacketType.CreateGuild, GuildWorld.NewGuild()));
    }

    [Fact]
    public async Task Deleting_account_removes_player_from_guild()
    {
        var question = new Newtonsoft.Json.Linq.JObject { ["token"] = world.World.TokenOf(world.Master.Player) };

        await world.World.Server.AskService("account/delete", question, peer: null);

        Assert.Equal([PacketType.GuildPlayerLeave, PacketType.UpdateGuildMemberRank, PacketType.PlayerStatus], Types(world.Member.ReceiveAll()));
        Assert.Equal(["Otto", "Ben"], world.Stranger.Get<GuildInspectData>(
            PacketType.GetGuildInspect, new GetGuildInspectData { GuildId = world.Id }).Guild.GuildMembers.Select(member => member.PlayerName));
    }

    [Fact]
    public void All_members_are_notified_when_guild_is_disbanded()
    {
        Assert.Equal([PacketType.DisbandGuild], Types(world.Master.Ask(PacketType.DisbandGuild)));
        Assert.Equal([PacketType.DisbandGuild], Types(world.Member.ReceiveAll()));
        Assert.Null(world.Member.Get<PlayerStatusData>(PacketType.GetPlayerStatus).Guild);
    }

    [Fact]
    public void Chat_messages_are_unchanged_and_links_contain_only_the_item()
    {
        world.Member.Ask(PacketType.GuildChatMessage, new GuildChatMessageData { Message = "<size=400>Hi</size>" });
        var received = Assert.Single(world.Master.ReceiveAll()).Record<GuildChatMessageRelayData>();
        Assert.Equal(("<size=400>Hi</size>", world.Member.Player), (received.Message, received.SenderId));
        Assert.Empty(world.Stranger.ReceiveAll());

        world.Member.Ask(PacketType.GuildChatMessage, new GuildChatMessageData { Message = "  " });
        Assert.Equal("  ", Assert.Single(world.Master.ReceiveAll()).Record<GuildChatMessageRelayData>().Message);

        var item = new ItemData { ItemId = 75, ItemGrade = ItemRank.Epic, RankRoll = 1.5f, Name = "<b>", IsTest = true, ItemXp = 5 };
        world.Member.Ask(PacketType.GuildChatMessage, new GuildChatMessageData { Message = "both", Items = [item] });
        received = Assert.Single(world.Master.ReceiveAll()).Record<GuildChatMessageRelayData>();
        Assert.Null(received.Message);
        Assert.Equal(
            (75u, ItemRank.Epic, 1.5f, null, false, null),
            (received.Items![0].ItemId, received.Items[0].ItemGrade, received.Items[0].RankRoll, received.Items[0].Name, received.Items[0].IsTest,
                received.Items[0].ItemXp));

        foreach (var refused in new GuildChatMessageData[]
        {
            new() { Message = "" },
            new() { Message = new string('x', 501) },
            new() { Message = "line\nbreak" },
            new() { Items = [.. Enumerable.Repeat(item, 16)] },
            new() { Items = [null!] },
            new() { Items = [new ItemData { ItemGrade = (ItemRank)99 }] },
            new() { Items = [new ItemData { RankRoll = float.NaN }] },
        })
        {
            world.World.Time.Advance(TimeSpan.FromSeconds(1));
            Assert.NotNull(world.Member.Refusal(PacketType.GuildChatMessage, refused));
        }
        Assert.Empty(world.Master.ReceiveAll());
        Assert.Empty(world.World.Log);
    }

    [Fact]
    public void Last_50_messages_and_100_events_are_kept()
    {
        for (int i = 0; i < 60; i++)
        {
            world.World.Server.Chat.Say(world.Id, world.Member.Player, $"{i}");
            world.World.Server.Guilds.Log(world.Id, $"{i}");
            world.World.Server.Guilds.Log(world.Id, $"{i} again");
        }
        world.DiscardMessages();

        var chat = world.Master.Get<GuildData>(PacketType.ViewGuildMenu).GuildLastChatMessages;
        Assert.Equal((50, "10", "59"), (chat.Count, chat[0].Message, chat[^1].Message));
        var history = world.Master.Get<GuildHistoryData>(PacketType.ViewGuildHistory).Logs;
        Assert.Equal((100, "59 again"), (history.Count, history[0].Text));
    }

    [Fact]
    public void Guilds_can_be_found_by_name_language_free_places_and_power()
    {
        world.World.LogIn("Karl", 1000).Ask(
            PacketType.CreateGuild, new CreateGuildData { GuildName = "Starke Eulen", GuildAbbreviation = "SE", GuildLanguage = IngameLanguage.German });

        string Found(SearchGuildData data) =>
            string.Join(", ", world.Stranger.Get<SearchGuildResultsData>(PacketType.SearchGuild, data).Guilds.Select(guild => guild.GuildName));

        Assert.Equal("Starke Eulen, Night Owls", Found(new()));
        Assert.Equal("Night Owls", Found(new() { GuildName = "OWL" }));
        Assert.Equal("Starke Eulen", Found(new() { GuildLanguage = IngameLanguage.German }));
        Assert.Equal("Starke Eulen, Night Owls", Found(new() { OnlyGuildsWithEmptySlots = true }));
        world.Stranger.Ask(PacketType.AddLeaderboardScore, new LeaderBoardUpdateData { LeaderboardId = "PlayerHeroPower", Score = 150 });
        Assert.Equal("Night Owls", Found(new() { OnlyGuildsWithCloseAttackPower = true }));
    }

    [Fact]
    public void Members_are_notified_when_others_go_offline_but_not_of_short_interruptions()
    {
        world.Member.Disconnect();
        world.World.Pass(TimeSpan.FromSeconds(14));
        Assert.Empty(world.Master.ReceiveAll());
        var back = world.World.Connect();
        back.LogIn(world.World.TokenOf(world.Member.Player), null, world.Member.ReconnectToken);
        world.World.Pass(TimeSpan.FromSeconds(5));
        Assert.Empty(world.Master.ReceiveAll());

        back.Disconnect();
        world.World.Pass(TimeSpan.FromSeconds(15));
        Assert.Equal([PacketType.GuildPlayerOffline], Types(world.Master.ReceiveAll()));
        world.World.LogIn(world.Member.Player);
        Assert.Equal([PacketType.GuildPlayerOnline], Types(world.Master.ReceiveAll()));
    }

    /// <summary>Each guild can invite a player once a day. There must also be a limit for a player who founds one guild after another.</summary>
    [Fact]
    public void Mailbox_cannot_be_flooded_with_invitations_from_new_guilds()
    {
        var (target, refusals) = (world.World.LogIn("Ida", 100), new List<string?>());
        for (int i = 0; i < 6; i++)
        {
            if (i == 5)
                world.World.Server.Clock.Advance(TimeSpan.FromDays(1));
            world.Stranger.Ask(PacketType.CreateGuild, GuildWorld.NewGuild($"Flood {i}", $"F{i}"));
            refusals.Add(world.Stranger.Refusal(PacketType.SendGuildInvite, new SendGuildInviteData { PlayerId = target.Player }));
            world.Stranger.Ask(PacketType.DisbandGuild);
        }
        const string limitReached = "You can't invite this player again today.";
        Assert.Equal([null, null, null, limitReached, limitReached, null], refusals);
    }

    private static IEnumerable<PacketType> Types(List<Packet> packets) => packets.Select(packet => packet.Type);
}
