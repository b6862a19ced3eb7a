using System.Text.Json;

namespace Server.Tests;

/// <summary>Tests the simulated players and guilds.</summary>
public sealed class PopulationTests : IDisposable
{
    private readonly TestWorld world = new(isAlone: false);

    public void Dispose() => world.Dispose();

    private Population Population => world.Server.Population;

    [Fact]
    public void Search_lists_players_without_guild_first()
    {
        // Don't search for a certain name, because the names differ between worlds.
        var found = world.LogIn("Ann", 10).Get<SearchPlayerResultsData>(PacketType.SearchPlayer, new SearchPlayerData { PlayerName = "" }).Players;
        Assert.Equal((Profiles.MaxFound, true), (found.Count, found.Take(Profiles.MaxFound / 2).All(player => player.Guild is null)));
        Assert.Contains(found, player => player.Guild is not null);
        Assert.Distinct(found.Select(player => player.PlayerId));
    }

    /// <summary>The simulated guilds must follow the same rules as real ones, and all items of simulated players must exist.</summary>
    [Fact]
    public void Content_of_population_is_valid()
    {
        var rules = world.Server.Content.Population.Value;
        var alone = new TestWorld();
        var game = alone.LogIn("Ann", 10);
        foreach (var guild in rules.Guilds)
        {
            Assert.Null(game.Refusal(
                PacketType.CreateGuild, new CreateGuildData { GuildName = guild.Name, GuildAbbreviation = guild.Tag, GuildDescription = guild.Description }));
            game = alone.LogIn("Ann", 10);
        }

        var items = Directory.GetFiles(Path.Combine(ServerContent.Locate(), "..", "data", "items"))
            .Select(file => JsonDocument.Parse(File.ReadAllText(file)).RootElement.GetProperty("id").GetUInt32()).ToHashSet();
        Assert.Empty(rules.Gear.SelectMany(set => set.Items).Concat(rules.Weapons.Values.SelectMany(weapons => weapons)).Except(items));
        Assert.Equal(Enum.GetValues<LeaderboardSpec>(), rules.Weapons.Keys.Order());
        Assert.True(rules.NameStarts.Length * rules.NameEnds.Length >= 600);
        Assert.True(rules.Ladder.Zip(rules.Ladder.Skip(1)).All(steps => steps.First.Level <= steps.Second.Level && steps.First.Power <= steps.Second.Power));
        alone.Dispose();
    }

    [Fact]
    public void Simulated_players_stay_the_same_but_differ_between_worlds()
    {
        using var lasting = new TestWorld(onDisk: true, isAlone: false);
        string before = AllNames();

        lasting.Restart();

        Assert.Equal(before, AllNames());
        using var other = new TestWorld(isAlone: false);
        Assert.NotEqual(Population.Person(1), other.Server.Population.Person(1));
        Assert.Equal(360, Enumerable.Range(1, Population.Count).Select(number => Population.Person(number).Name).Distinct().Count());

        string AllNames() => string.Join(
            '\n',
            Enumerable.Range(1, 360).Select(number => $"{lasting.Server.Population.Person(number)}")
                .Concat(Enumerable.Range(1, 24).Select(number => $"{lasting.Server.Population.Guild(number)}")));
    }

    /// <summary>Checks each hour of a week, and each month of two years.</summary>
    [Theory]
    [InlineData(true, 1, 168)]
    [InlineData(false, 24 * 30, 24)]
    public void Scores_of_simulated_players_rise_within_limits(bool isWeekly, int hours, int steps)
    {
        var monday = new DateTime(2026, 1, 5, 0, 0, 0, DateTimeKind.Utc);
        foreach (var (board, cap) in new[]
        {
            (LeaderboardId.PlayerEternalRiftLevel, 10_000), (LeaderboardId.PlayerBossTowerScore, 17_000), (LeaderboardId.PlayerHeroPower, 10_000_000)
        })
            for (int number = 1; number <= 50; number++)
            {
                long last = 0;
                for (int step = 0; step < steps; step++)
                {
                    long score = Population.ScoreOf(number, board, isWeekly, monday.AddHours(hours * step));
                    Assert.InRange(score, last, cap);
                    last = score;
                }
            }
    }

    [Fact]
    public void Weekly_leaderboard_fills_in_the_course_of_the_week()
    {
        var monday = ServerClock.StartOfWeek(world.Server.Clock.Week + 1);
        Assert.InRange(CountAt(monday.AddMinutes(5)), 0, 5);
        Assert.InRange(CountAt(monday.AddDays(1)), 20, 120);
        Assert.InRange(CountAt(monday.AddDays(3)), 140, 260);

        int CountAt(DateTime time) => Enumerable.Range(1, 360)
            .Count(player => Population.ScoreOf(player, LeaderboardId.PlayerHeroPower, isWeekly: true, time) > 0);
    }

    [Fact]
    public void Simulated_guild_accepts_new_player_and_is_active()
    {
        var ann = world.LogIn("Ann", 100);
        var guilds = ann.Get<SearchGuildResultsData>(PacketType.SearchGuild, new SearchGuildData { OnlyGuildsWithEmptySlots = true }).Guilds;
        Assert.Equal(24, guilds.Count);
        var guild = guilds.First(guild => guild.GuildMinimumAttackPowerToApply <= 100);
        Assert.NotNull(ann.Refusal(
            PacketType.SendGuildJoinRequest, new GuildJoinRequestData { GuildId = guilds.MaxBy(guild => guild.GuildMinimumAttackPowerToApply)!.GuildId }));

        Assert.Null(ann.Refusal(PacketType.SendGuildJoinRequest, new GuildJoinRequestData { GuildId = guild.GuildId }));
        world.Pass(TimeSpan.FromSeconds(19), TimeSpan.FromSeconds(1));
        Assert.Empty(ann.ReceiveAll());
        world.Pass(TimeSpan.FromSeconds(72), TimeSpan.FromSeconds(1));

        var own = ann.ReceiveAll()[0].Record<GuildData>();
        Assert.Equal((guild.GuildId, (int)guild.GuildMemberCount + 1, guild.GuildLevel), (own.GuildId, own.GuildMembers.Count, own.GuildProgress.Level));

        // In three days, the members chat, contribute and start raids, all within the rules.
        var received = PassHours(ann, hours: 72);
        int chats = received.Count(packet => packet.Type == PacketType.GuildChatMessageRelay);
        Assert.InRange(chats, 25, 150);
        Assert.InRange(received.Count(packet => packet.Type == PacketType.GuildRaidStarted), 3, 4);
        Assert.InRange(received.Count(packet => packet.Type == PacketType.GuildContributionUpdate), 100, own.GuildMembers.Count * 25 * 3);
        Assert.InRange(world.Server.Guilds.Find(own.GuildId)!.Level, own.GuildProgress.Level, own.GuildProgress.Level + 5);
        Assert.InRange(received.Count(packet => packet.Type is PacketType.GuildPlayerOnline or PacketType.GuildPlayerOffline), 30, 72 * 60);
        Assert.Empty(world.Log);

        // The guild then returns to what it would have been if the player had never joined.
        ann.Ask(PacketType.LeaveGuild);
        Assert.Equal(
            (int)guild.GuildMemberCount,
            ann.Get<GuildInspectData>(PacketType.GetGuildInspect, new GetGuildInspectData { GuildId = guild.GuildId }).Guild.GuildMembers.Count);
        Assert.Equal(0, world.Server.Data.First("SELECT count(*) FROM member", row => row.GetInt32(0)));
    }

    [Fact]
    public void Power_of_simulated_players_includes_their_guild()
    {
        string[] members = [.. Enumerable.Range(1, Population.Count)
            .Select(Population.PlayerId)
            .Where(player => world.Server.Guilds.MemberOf(player) is not null)];
        Assert.NotEmpty(members);
        Assert.All(members, player =>
        {
            var profile = world.Server.Profiles.Details(player)!;
            Assert.InRange(profile.GuildPower, 1u, profile.Guild!.GuildLevel * 160);
            long sum = profile.GuildPower + profile.ItemPower + profile.MasteryPower + profile.PathOfAscensionPower + profile.BuildingPower + profile.MountPower
                + profile.JewelGlobalsPower + profile.ProfessionPower;
            Assert.InRange(sum, profile.AttackPower - 7L, profile.AttackPower);
        });
    }

    /// <summary>A victory in the tower gives up to 100 points for its level, and 100 for each level below. Stored levels start from 0.</summary>
    [Fact]
    public void Tower_levels_of_simulated_players_match_their_scores() => Assert.All(Enumerable.Range(1, Population.Count), player => Assert.Equal(
        (Population.ScoreOf(player, LeaderboardId.PlayerBossTowerScore, isWeekly: false, world.Server.Clock.UtcNow) + 99) / 100,
        Population.Details(player).HighestTowerLevel + 1));

    [Fact]
    public void New_guild_gets_applications_and_most_invited_players_join()
    {
        var ann = world.LogIn("Ann", 100);
        ann.Ask(PacketType.CreateGuild, GuildWorld.NewGuild());
        string[] free = [.. Enumerable.Range(1, Population.Count).Select(Population.PlayerId)
            .Where(player => world.Server.Guilds.MemberOf(player) is null).Take(20)];
        foreach (string player in free)
        {
            Assert.Null(ann.Refusal(PacketType.SendGuildInvite, new SendGuildInviteData { PlayerId = player }));
            world.Time.Advance(TimeSpan.FromSeconds(0.1));
        }

        var received = PassHours(ann, hours: 1);
        int joined = received.Count(packet => packet.Type == PacketType.GuildPlayerJoin);
        Assert.InRange(joined, 7, 20);
        Assert.Equal(1, received.Count(packet => packet.Type == PacketType.NewGuildJoinRequest));
        PassHours(ann, hours: 25);
        Assert.Empty(ann.Get<GuildInvitesData>(PacketType.ViewGuildInvites).Invites);
        Assert.InRange(ann.Get<GuildJoinRequestsData>(PacketType.ViewGuildJoinRequests).Requests.Count, 1, 5);
        Assert.Empty(world.Log);
    }

    [Fact]
    public void Only_players_who_have_unlocked_guilds_apply()
    {
        var ann = world.LogIn("Ann", 100);
        ann.Ask(PacketType.CreateGuild, GuildWorld.NewGuild());
        for (int i = 0; i < 20; i++)
        {
            world.Server.Clock.Advance(TimeSpan.FromHours(6));
            world.Pass(TimeSpan.FromMinutes(1));
            var applicant = Assert.Single(ann.Get<GuildJoinRequestsData>(PacketType.ViewGuildJoinRequests).Requests);
            Assert.InRange(applicant.PlayerLevel, 50u, 200u);
            ann.Ask(PacketType.RejectGuildJoinRequest, new RejectGuildJoinRequestData { PlayerId = applicant.PlayerId });
        }
    }

    [Fact]
    public void New_member_does_not_welcome_themselves()
    {
        var ann = world.LogIn("Ann", 100);
        ann.Ask(PacketType.CreateGuild, GuildWorld.NewGuild());
        int number = Enumerable.Range(1, Population.Count).First(number => world.Server.Guilds.MemberOf(Population.PlayerId(number)) is null);
        Population.Act(number, world.Server.Clock.UtcNow);
        world.Server.Data.Transaction(() => world.Server.Guilds.Join(world.Server.Guilds.MemberOf(ann.Player)!.Guild, Population.PlayerId(number)));
        world.Pass(TimeSpan.FromMinutes(1), TimeSpan.FromSeconds(5));
        Assert.DoesNotContain(ann.ReceiveAll(), packet => packet.Type == PacketType.GuildChatMessageRelay);
    }

    [Fact]
    public void Members_of_a_large_guild_leave_the_player_some_contributions()
    {
        var ann = world.LogIn("Ann", 100);
        ann.Ask(PacketType.CreateGuild, GuildWorld.NewGuild());
        string guild = world.Server.Guilds.MemberOf(ann.Player)!.Guild;
        foreach (string player in Enumerable.Range(1, Population.Count).Select(Population.PlayerId)
            .Where(player => world.Server.Guilds.MemberOf(player) is null).Take(29).ToList())
            world.Server.Data.Transaction(() => world.Server.Guilds.Join(guild, player));
        PassHours(ann, hours: 47 - world.Time.GetUtcNow().Hour);
        Assert.All(
            ann.Get<GuildContributionsData>(PacketType.ViewGuildContributions).Contributions,
            offer => Assert.InRange(offer.GuildContributionCount, 20u, offer.GuildLimit - offer.PlayerLimit));
        Assert.Empty(world.Log);
    }

    [Fact]
    public void Experienced_player_without_guild_gets_one_invitation()
    {
        var ann = world.LogIn("Ann", 100, level: 60);
        PassHours(ann, hours: 2);
        Assert.Single(ann.Get<InboxMenuData>(PacketType.ViewInbox).Messages, letter => letter.MessageType == "GuildInvite");
        Assert.Empty(world.Log);
    }

    /// <summary>The simulated members deal constant damage for a minute, move around the boss and then leave.</summary>
    [Fact]
    public void Simulated_members_fight_in_raid_of_player()
    {
        var ann = world.LogIn("Ann", 100);
        string id = Population.GuildId(1);
        world.Server.Data.Transaction(() => world.Server.GuildRequests.Admit(id, ann.Player));
        world.Server.Data.Run("UPDATE member SET rank = 1 WHERE player = $1", ann.Player);
        world.Server.Guilds.Set(id, "highest_raid", 11);
        var raid = ann.Get<StartGuildRaidSuccessData>(PacketType.StartGuildRaid, new StartGuildRaidData { RaidLevel = 12 }).RaidStatus;

        ann.Ask(PacketType.JoinGuildRaid, new JoinGuildRaidData { RaidId = raid.Id, MaxHp = 100 });
        world.Pass(TimeSpan.FromSeconds(30), TimeSpan.FromSeconds(0.2));
        var middle = ann.ReceiveAll().Last(packet => packet.Type == PacketType.GuildRaidTick).Record<GuildRaidTickData>();
        world.Pass(TimeSpan.FromSeconds(35), TimeSpan.FromSeconds(0.2));
        var after = ann.ReceiveAll();

        Assert.Equal(4, middle.ActivePlayers.Count);
        var ally = middle.ActivePlayers[1];
        Assert.InRange(ally.TotalDamage, 1, raid.Boss.MaxHp);
        Assert.InRange(Math.Sqrt(Math.Pow(ally.Position.X + 3.4, 2) + Math.Pow(ally.Position.Z - 4.2, 2)), 4.9, 5.1);
        long dealt = world.Server.Data.First("SELECT damage FROM raider WHERE player = $1", row => row.GetInt64(0), ally.Id);
        Assert.InRange((double)ally.TotalDamage / dealt, 0.4, 0.55);
        Assert.Equal(raid.Boss.MaxHp - world.Server.Data.First("SELECT sum(damage) FROM raider", row => row.GetInt64(0)), world.Server.Raids.Today(id)!.Hp);
        Assert.Equal(3, after.Count(packet => packet.Type == PacketType.PlayerLeftGuildRaid));
    }

    /// <summary>The simulated members leave the boss alive until the player joins the raid. Then they defeat it, even if the player deals no damage.</summary>
    [Fact]
    public void Simulated_members_win_raid_only_with_real_player()
    {
        var ann = LogInToBestGuild();
        PassHours(ann, hours: 3);
        var raid = ann.Get<GuildRaidInfoData>(PacketType.ViewGuildRaidInfo).RaidStatus!;
        Assert.InRange(raid.Boss.Hp, 1, raid.Boss.MaxHp);

        // The other members could defeat a stronger boss, but the leader chooses a level that the new player can survive.
        Assert.Equal(1u, raid.Level);

        ann.Ask(PacketType.JoinGuildRaid, new JoinGuildRaidData { RaidId = raid.Id, MaxHp = 100 });
        world.Pass(TimeSpan.FromSeconds(40), TimeSpan.FromSeconds(0.2));
        var fight = ann.ReceiveAll();
        Assert.DoesNotContain(fight, packet => packet.Type == PacketType.GuildRaidCompleted);
        // All members are far too strong for this boss, but their damage must still differ.
        var tick = fight.Last(packet => packet.Type == PacketType.GuildRaidTick).Record<GuildRaidTickData>();
        Assert.Distinct(tick.ActivePlayers.Select(raider => raider.TotalDamage));
        world.Pass(TimeSpan.FromSeconds(20), TimeSpan.FromSeconds(0.2));

        Assert.Contains(ann.ReceiveAll(), packet => packet.Type == PacketType.GuildRaidCompleted);
        Assert.Single(ann.Get<InboxMenuData>(PacketType.ViewInbox).Messages, letter => letter.Title == "Raid won");
    }

    /// <summary>The other members couldn't win this raid. The player can do so alone.</summary>
    [Fact]
    public void Simulated_leader_starts_raids_for_strong_player()
    {
        var ann = LogInToBestGuild(power: 60_000);
        world.Server.Guilds.Set(world.Server.Guilds.MemberOf(ann.Player)!.Guild, "highest_raid", 15);
        world.Pass(TimeSpan.FromMinutes(2), TimeSpan.FromSeconds(30));
        Assert.Equal(16u, ann.Get<GuildRaidInfoData>(PacketType.ViewGuildRaidInfo).RaidStatus!.Level);
    }

    /// <summary>The player leaves shortly after the raid has started. The other members still win it, and the player gets the reward by mail.</summary>
    [Fact]
    public void Simulated_members_finish_raid_after_real_player_has_left()
    {
        var ann = LogInToBestGuild();
        world.Server.Clock.Set(world.Server.Clock.UtcNow.Date.AddDays(1));
        world.Pass(TimeSpan.FromMinutes(2), TimeSpan.FromSeconds(30));
        var raid = ann.Get<GuildRaidInfoData>(PacketType.ViewGuildRaidInfo).RaidStatus!;
        ann.Ask(PacketType.JoinGuildRaid, new JoinGuildRaidData { RaidId = raid.Id, MaxHp = 100 });
        ann.Ask(PacketType.ExitGuildRaid);
        world.Server.Data.Run("UPDATE raid SET hp = max_hp");
        Assert.DoesNotContain(ann.Get<InboxMenuData>(PacketType.ViewInbox).Messages, letter => letter.Title == "Raid won");

        world.Server.Clock.Advance(TimeSpan.FromDays(2));

        Assert.Single(ann.Get<InboxMenuData>(PacketType.ViewInbox).Messages, letter => letter.Title == "Raid won");
        Assert.Empty(world.Log);
    }

    /// <summary>When the last real player leaves a simulated guild during a raid, its other members must leave the raid without errors.</summary>
    [Fact]
    public void Simulated_members_leave_raid_with_last_real_player()
    {
        var ann = world.LogIn("Ann", 100);
        world.Server.Data.Transaction(() => world.Server.GuildRequests.Admit(Population.GuildId(1), ann.Player));
        world.Server.Data.Run("UPDATE member SET rank = 1 WHERE player = $1", ann.Player);
        var raid = ann.Get<StartGuildRaidSuccessData>(PacketType.StartGuildRaid, new StartGuildRaidData { RaidLevel = 1 }).RaidStatus;
        ann.Ask(PacketType.JoinGuildRaid, new JoinGuildRaidData { RaidId = raid.Id, MaxHp = 100 });
        ann.Send(PacketJson.Write(PacketType.UpdatePlayerGuildRaidStatus, new UpdatePlayerGuildRaidStatusData { DamageDone = 1_000 }));
        world.Pass(TimeSpan.FromSeconds(10), TimeSpan.FromSeconds(0.2));

        ann.Ask(PacketType.LeaveGuild);
        world.Pass(TimeSpan.FromSeconds(2), TimeSpan.FromSeconds(0.2));

        Assert.Empty(ann.ReceiveAll());
        Assert.Empty(world.Log);

        // If a real member returns on the same day, it is still the same raid.
        world.Server.Data.Transaction(() => world.Server.GuildRequests.Admit(Population.GuildId(1), ann.Player));
        Assert.Equal(
            "You've already fought in today's raid.", ann.Refusal(PacketType.JoinGuildRaid, new JoinGuildRaidData { RaidId = raid.Id, MaxHp = 100 }));
    }

    /// <summary>Logs in a player who is a member of the best simulated guild.</summary>
    private TestGame LogInToBestGuild(uint power = 100)
    {
        var ann = world.LogIn("Ann", power);
        string id = world.Server.Guilds.All().MaxBy(guild => guild.HighestRaid)!.Id;
        world.Server.Data.Transaction(() => world.Server.GuildRequests.Admit(id, ann.Player));
        return ann;
    }

    /// <summary>Lets a number of hours pass and returns all messages that the game receives in that time.</summary>
    private List<Packet> PassHours(TestGame game, int hours)
    {
        var received = new List<Packet>();
        for (int minute = 0; minute < hours * 60; minute++)
        {
            world.Pass(TimeSpan.FromMinutes(1), TimeSpan.FromSeconds(20));
            received.AddRange(game.ReceiveAll());
        }
        return received;
    }
}
