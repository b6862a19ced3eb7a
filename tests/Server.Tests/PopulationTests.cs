using System.Text.Json;

namespace Server.Tests;

/// <summary>The invented players and guilds that keep a lonely player company.</summary>
public sealed class PopulationTests : IDisposable
{
    private readonly TestWorld world = new(isAlone: false);

    public void Dispose() => world.Dispose();

    private Population Population => world.Server.Population;

    [Fact]
    public void Who_looks_for_members_finds_some_first()
    {
        // By any name: how many have a certain letter in theirs is another number in each world.
        var found = world.Enter("Ann", 10).Get<SearchPlayerResultsData>(PacketType.SearchPlayer, new SearchPlayerData { PlayerName = "" }).Players;
        Assert.Equal((Profiles.MostFound, true), (found.Count, found.Take(Profiles.MostFound / 2).All(player => player.Guild is null)));
        Assert.Contains(found, player => player.Guild is not null);
        Assert.Distinct(found.Select(player => player.PlayerId));
    }

    /// <summary>What is authored must keep the rules that real guilds keep, and name only items that exist.</summary>
    [Fact]
    public void The_authored_population_is_sound()
    {
        var rules = world.Server.Content.Population.Value;
        var alone = new TestWorld();
        var game = alone.Enter("Ann", 10);
        foreach (var guild in rules.Guilds)
        {
            Assert.Null(game.Refusal(
                PacketType.CreateGuild, new CreateGuildData { GuildName = guild.Name, GuildAbbreviation = guild.Tag, GuildDescription = guild.Description }));
            game = alone.Enter("Ann", 10);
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
    public void They_are_the_same_after_a_restart_and_others_in_another_world()
    {
        using var lasting = new TestWorld(onDisk: true, isAlone: false);
        string before = Everybody();

        lasting.Restart();

        Assert.Equal(before, Everybody());
        using var other = new TestWorld(isAlone: false);
        Assert.NotEqual(Population.Person(1), other.Server.Population.Person(1));
        Assert.Equal(360, Enumerable.Range(1, Population.Count).Select(number => Population.Person(number).Name).Distinct().Count());

        string Everybody() => string.Join(
            '\n',
            Enumerable.Range(1, 360).Select(number => $"{lasting.Server.Population.Person(number)}")
                .Concat(Enumerable.Range(1, 24).Select(number => $"{lasting.Server.Population.Guild(number)}")));
    }

    /// <summary>Hour by hour through a week, and month by month through two years.</summary>
    [Theory]
    [InlineData(true, 1, 168)]
    [InlineData(false, 24 * 30, 24)]
    public void Their_scores_rise_and_stay_possible(bool isWeekly, int hours, int steps)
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
    public void A_newcomer_finds_a_guild_is_taken_in_and_lives_with_it()
    {
        var ann = world.Enter("Ann", 100);
        var guilds = ann.Get<SearchGuildResultsData>(PacketType.SearchGuild, new SearchGuildData { OnlyGuildsWithEmptySlots = true }).Guilds;
        Assert.Equal(24, guilds.Count);
        var wanted = guilds.First(guild => guild.GuildMinimumAttackPowerToApply <= 100);
        Assert.NotNull(ann.Refusal(
            PacketType.SendGuildJoinRequest, new GuildJoinRequestData { GuildId = guilds.MaxBy(guild => guild.GuildMinimumAttackPowerToApply)!.GuildId }));

        Assert.Null(ann.Refusal(PacketType.SendGuildJoinRequest, new GuildJoinRequestData { GuildId = wanted.GuildId }));
        world.Pass(TimeSpan.FromSeconds(19), TimeSpan.FromSeconds(1));
        Assert.Empty(ann.HearAll());
        world.Pass(TimeSpan.FromSeconds(72), TimeSpan.FromSeconds(1));

        var own = ann.HearAll()[0].Record<GuildData>();
        Assert.Equal((wanted.GuildId, (int)wanted.GuildMemberCount + 1, wanted.GuildLevel), (own.GuildId, own.GuildMembers.Count, own.GuildProgress.Level));

        // Three days together: talk, gifts, raids, and all within the rules.
        var heard = Live(ann, hours: 72);
        int chats = heard.Count(packet => packet.Type == PacketType.GuildChatMessageRelay);
        Assert.InRange(chats, 25, 150);
        Assert.InRange(heard.Count(packet => packet.Type == PacketType.GuildRaidStarted), 3, 4);
        Assert.InRange(heard.Count(packet => packet.Type == PacketType.GuildContributionUpdate), 100, own.GuildMembers.Count * 25 * 3);
        Assert.InRange(world.Server.Guilds.Find(own.GuildId)!.Level, own.GuildProgress.Level, own.GuildProgress.Level + 5);
        Assert.InRange(heard.Count(packet => packet.Type is PacketType.GuildPlayerOnline or PacketType.GuildPlayerOffline), 30, 72 * 60);
        Assert.Empty(world.Log);

        // Alone again, the guild is what it would have been.
        ann.Ask(PacketType.LeaveGuild);
        Assert.Equal(
            (int)wanted.GuildMemberCount,
            ann.Get<GuildInspectData>(PacketType.GetGuildInspect, new GetGuildInspectData { GuildId = wanted.GuildId }).Guild.GuildMembers.Count);
        Assert.Equal(0, world.Server.Data.First("SELECT count(*) FROM member", row => row.GetInt32(0)));
    }

    [Fact]
    public void A_guild_is_part_of_its_members_power()
    {
        string[] members = [.. Enumerable.Range(1, Population.Count)
            .Select(Population.PlayerId)
            .Where(player => world.Server.Guilds.MemberOf(player) is not null)];
        Assert.NotEmpty(members);
        Assert.All(members, player =>
        {
            var seen = world.Server.Profiles.Details(player)!;
            Assert.InRange(seen.GuildPower, 1u, seen.Guild!.GuildLevel * 160);
            long sum = seen.GuildPower + seen.ItemPower + seen.MasteryPower + seen.PathOfAscensionPower + seen.BuildingPower + seen.MountPower
                + seen.JewelGlobalsPower + seen.ProfessionPower;
            Assert.InRange(sum, seen.AttackPower - 7L, seen.AttackPower);
        });
    }

    [Fact]
    public void A_founder_gets_applicants_and_most_whom_he_asks_come()
    {
        var ann = world.Enter("Ann", 100);
        ann.Ask(PacketType.CreateGuild, GuildWorld.Wanted());
        string[] free = [.. Enumerable.Range(1, Population.Count).Select(Population.PlayerId)
            .Where(player => world.Server.Guilds.MemberOf(player) is null).Take(20)];
        foreach (string player in free)
        {
            Assert.Null(ann.Refusal(PacketType.SendGuildInvite, new SendGuildInviteData { PlayerId = player }));
            world.Time.Advance(TimeSpan.FromSeconds(0.1));
        }

        var heard = Live(ann, hours: 1);
        int came = heard.Count(packet => packet.Type == PacketType.GuildPlayerJoin);
        Assert.InRange(came, 7, 20);
        Assert.Equal(1, heard.Count(packet => packet.Type == PacketType.NewGuildJoinRequest));
        Live(ann, hours: 25);
        Assert.Empty(ann.Get<GuildInvitesData>(PacketType.ViewGuildInvites).Invites);
        Assert.InRange(ann.Get<GuildJoinRequestsData>(PacketType.ViewGuildJoinRequests).Requests.Count, 1, 5);
        Assert.Empty(world.Log);
    }

    [Fact]
    public void An_experienced_player_without_a_guild_finds_one_invitation()
    {
        var ann = world.Enter("Ann", 100, level: 60);
        Live(ann, hours: 2);
        Assert.Single(ann.Get<InboxMenuData>(PacketType.ViewInbox).Messages, letter => letter.MessageType == "GuildInvite");
        Assert.Empty(world.Log);
    }

    /// <summary>Companions hit evenly for a minute, walk around the boss and go.</summary>
    [Fact]
    public void Nobody_fights_the_raid_alone()
    {
        var ann = world.Enter("Ann", 100);
        string id = Population.GuildId(1);
        world.Server.Data.Transaction(() => world.Server.Membership.Admit(id, ann.Player));
        world.Server.Data.Run("UPDATE member SET rank = 1 WHERE player = $1", ann.Player);
        world.Server.Guilds.Set(id, "highest_raid", 11);
        var raid = ann.Get<StartGuildRaidSuccessData>(PacketType.StartGuildRaid, new StartGuildRaidData { RaidLevel = 12 }).RaidStatus;

        ann.Ask(PacketType.JoinGuildRaid, new JoinGuildRaidData { RaidId = raid.Id, MaxHp = 100 });
        world.Pass(TimeSpan.FromSeconds(30), TimeSpan.FromSeconds(0.2));
        var middle = ann.HearAll().Last(packet => packet.Type == PacketType.GuildRaidTick).Record<GuildRaidTickData>();
        world.Pass(TimeSpan.FromSeconds(35), TimeSpan.FromSeconds(0.2));
        var after = ann.HearAll();

        Assert.Equal(4, middle.ActivePlayers.Count);
        var companion = middle.ActivePlayers[1];
        Assert.InRange(companion.TotalDamage, 1, raid.Boss.MaxHp);
        Assert.InRange(Math.Sqrt(Math.Pow(companion.Position.X + 3.4, 2) + Math.Pow(companion.Position.Z - 4.2, 2)), 4.9, 5.1);
        long dealt = world.Server.Data.First("SELECT damage FROM raider WHERE player = $1", row => row.GetInt64(0), companion.Id);
        Assert.InRange((double)companion.TotalDamage / dealt, 0.4, 0.55);
        Assert.Equal(raid.Boss.MaxHp - world.Server.Data.First("SELECT sum(damage) FROM raider", row => row.GetInt64(0)), world.Server.Raids.Today(id)!.Hp);
        Assert.Equal(3, after.Count(packet => packet.Type == PacketType.PlayerLeftGuildRaid));
    }

    /// <summary>The boss waits for him, and his companions finish it with him, whatever he can do himself.</summary>
    [Fact]
    public void A_raid_of_invented_members_is_won_with_the_real_one()
    {
        var ann = Newcomer();
        Live(ann, hours: 3);
        var raid = ann.Get<GuildRaidInfoData>(PacketType.ViewGuildRaidInfo).RaidStatus!;
        Assert.InRange(raid.Boss.Hp, 1, raid.Boss.MaxHp);

        // The others could do more, but the leader chooses what the newcomer survives.
        Assert.Equal(1u, raid.Level);

        ann.Ask(PacketType.JoinGuildRaid, new JoinGuildRaidData { RaidId = raid.Id, MaxHp = 100 });
        world.Pass(TimeSpan.FromSeconds(40), TimeSpan.FromSeconds(0.2));
        var fight = ann.HearAll();
        Assert.DoesNotContain(fight, packet => packet.Type == PacketType.GuildRaidCompleted);
        // All are far too strong for this boss, and yet no two deal the same.
        var tick = fight.Last(packet => packet.Type == PacketType.GuildRaidTick).Record<GuildRaidTickData>();
        Assert.Distinct(tick.ActivePlayers.Select(raider => raider.TotalDamage));
        world.Pass(TimeSpan.FromSeconds(20), TimeSpan.FromSeconds(0.2));

        Assert.Contains(ann.HearAll(), packet => packet.Type == PacketType.GuildRaidCompleted);
        Assert.Single(ann.Get<InboxMenuData>(PacketType.ViewInbox).Messages, letter => letter.Title == "Raid won");
    }

    /// <summary>He fights in the first minutes and is gone: the others do their part all the same, and his letter waits for him.</summary>
    [Fact]
    public void A_raid_goes_on_when_nobody_is_there()
    {
        var ann = Newcomer();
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

    /// <summary>The guild, its raid and all that fight in it are computed again as soon as the last real member is gone.</summary>
    [Fact]
    public void Companions_go_with_the_one_for_whom_they_came()
    {
        var ann = world.Enter("Ann", 100);
        world.Server.Data.Transaction(() => world.Server.Membership.Admit(Population.GuildId(1), ann.Player));
        world.Server.Data.Run("UPDATE member SET rank = 1 WHERE player = $1", ann.Player);
        var raid = ann.Get<StartGuildRaidSuccessData>(PacketType.StartGuildRaid, new StartGuildRaidData { RaidLevel = 1 }).RaidStatus;
        ann.Ask(PacketType.JoinGuildRaid, new JoinGuildRaidData { RaidId = raid.Id, MaxHp = 100 });
        ann.Send(PacketJson.Write(PacketType.UpdatePlayerGuildRaidStatus, new UpdatePlayerGuildRaidStatusData { DamageDone = 1_000 }));
        world.Pass(TimeSpan.FromSeconds(10), TimeSpan.FromSeconds(0.2));

        ann.Ask(PacketType.LeaveGuild);
        world.Pass(TimeSpan.FromSeconds(2), TimeSpan.FromSeconds(0.2));

        Assert.Empty(ann.HearAll());
        Assert.Empty(world.Log);

        // The day's raid is still the same when a real member comes back.
        world.Server.Data.Transaction(() => world.Server.Membership.Admit(Population.GuildId(1), ann.Player));
        Assert.Equal(
            "You have already taken part in today's raid.", ann.Refusal(PacketType.JoinGuildRaid, new JoinGuildRaidData { RaidId = raid.Id, MaxHp = 100 }));
    }

    /// <summary>A real player in the best of the invented guilds.</summary>
    private TestGame Newcomer()
    {
        var ann = world.Enter("Ann", 100);
        string id = world.Server.Guilds.All().MaxBy(guild => guild.HighestRaid)!.Id;
        world.Server.Data.Transaction(() => world.Server.Membership.Admit(id, ann.Player));
        return ann;
    }

    /// <summary>Everything that a connected game hears while time goes by.</summary>
    private List<Packet> Live(TestGame game, int hours)
    {
        var heard = new List<Packet>();
        for (int minute = 0; minute < hours * 60; minute++)
        {
            world.Pass(TimeSpan.FromMinutes(1), TimeSpan.FromSeconds(20));
            heard.AddRange(game.HearAll());
        }
        return heard;
    }
}
