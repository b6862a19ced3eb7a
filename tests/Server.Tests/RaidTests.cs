namespace Server.Tests;

public sealed class RaidTests : IDisposable
{
    private readonly GuildWorld world = new(onDisk: true);

    public void Dispose() => world.Dispose();

    private GameServer Server => world.World.Server;

    [Fact]
    public void Guild_is_notified_when_raid_starts_and_when_member_joins()
    {
        var answers = world.Officer.Ask(PacketType.StartGuildRaid, new StartGuildRaidData { RaidLevel = 1 });
        Assert.Equal([PacketType.StartGuildRaidSuccess, PacketType.GuildRaidStarted], Types(answers));
        var raid = answers[0].Record<StartGuildRaidSuccessData>().RaidStatus;

        // Half of the damage that the members would deal if each fought once. Their powers are 400, 300 and 200, and the weaker ones count for less.
        Assert.Equal((9_000_000L * 60 * 29 / 16 / 2, Server.Clock.Day), (raid.Boss.MaxHp, raid.DailyPeriod));
        Assert.Equal("Today's raid has already started.", world.Master.Refusal(PacketType.StartGuildRaid, new StartGuildRaidData { RaidLevel = 1 }));
        world.DiscardMessages();

        var joined = world.Member.Ask(PacketType.JoinGuildRaid, JoinData(raid.Id));
        Assert.Equal([PacketType.JoinGuildRaidSuccess, PacketType.PlayerJoinedGuildRaid], Types(joined));
        var status = joined[0].Record<JoinGuildRaidSuccessData>().RaidStatus;
        Assert.Equal([world.Member.Player], status.ActivePlayers);
        Assert.Equal((500u, 8f), (status.PlayerStats[world.Member.Player].MaxHp, status.PlayerStats[world.Member.Player].Position.X));
        Assert.Equal([PacketType.PlayerJoinedGuildRaid], Types(world.Master.ReceiveAll()));
        Assert.Equal("You've already fought in today's raid.", world.Member.Refusal(PacketType.JoinGuildRaid, JoinData(raid.Id)));
        Assert.Equal("You aren't in a guild.", world.Stranger.Refusal(PacketType.JoinGuildRaid, JoinData(raid.Id)));
        Assert.Equal("This raid is over.", world.Master.Refusal(PacketType.JoinGuildRaid, JoinData("another")));
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(3, true)]
    [InlineData(4, false)]
    [InlineData(4_000_000_000, false)]
    public void Raid_level_can_be_at_most_one_above_highest_won(uint level, bool starts)
    {
        Server.Guilds.Set(world.Id, "highest_raid", 2);

        Assert.Equal(starts, world.Master.Refusal(PacketType.StartGuildRaid, new StartGuildRaidData { RaidLevel = level }) is null);
    }

    /// <summary>Simulated leaders choose the level by this. If it were too low, the guild would defeat the same weak boss every day.</summary>
    [Fact]
    public void Weaker_members_do_not_reduce_the_level_that_a_guild_can_win()
    {
        var rules = Server.Content.Raids.Value;
        Assert.True(rules.HighestWon([20_000, 5_000, 5_000]) >= rules.HighestWon([20_000]));
    }

    [Fact]
    public void Hits_of_all_members_count_and_are_kept_if_server_is_killed()
    {
        var raid = StartRaid(world.Member, world.Master);
        long maxDamage = raid.Boss.MaxHp / 20;
        Hit(world.Member, 1_000);
        Hit(world.Member, 500, hp: 400);
        Hit(world.Master, 2_000);
        Hit(world.Stranger, 5_000);
        Hit(world.Master, -7_000);
        world.World.Pass(TimeSpan.FromSeconds(0.2));

        var tick = world.Member.ReceiveAll().Last(packet => packet.Type == PacketType.GuildRaidTick).Record<GuildRaidTickData>();
        Assert.Equal(raid.Boss.MaxHp - 3_500, tick.BossHp);
        Assert.Equal([(1_500L, 400u), (2_000L, 500u)], tick.ActivePlayers.Select(player => (player.TotalDamage, player.Hp)));
        Assert.Empty(world.Officer.ReceiveAll());

        // The limit for damage depends on the elapsed time, so it doesn't help to report huge hits again and again.
        world.World.Pass(TimeSpan.FromSeconds(0.05));
        for (int i = 0; i < 20; i++)
            Hit(world.Member, long.MaxValue);
        world.World.Pass(TimeSpan.FromSeconds(0.2));

        world.Kill();

        var after = world.Officer.Get<GuildRaidInfoData>(PacketType.ViewGuildRaidInfo).RaidStatus!;
        Assert.Equal((raid.Boss.MaxHp - 2_000 - 3 * maxDamage, 3 * maxDamage), (after.Boss.Hp, after.PlayerStats[world.Member.Player].TotalDamage));
        Assert.Empty(after.ActivePlayers);
    }

    /// <summary>A member can't return to the raid on the same day if they have hit the boss and then died or run out of time.</summary>
    [Theory]
    [InlineData(0, 0, false, 0u)]
    [InlineData(0, 30, true, 0u)]
    [InlineData(1_000, 20, false, 20u)]
    [InlineData(1_000, 20, true, null)]
    [InlineData(1_000, 61, false, null)]
    public void Member_returns_to_raid_with_remaining_time(long damage, int seconds, bool isDead, uint? spent)
    {
        var raid = StartRaid(world.Member);
        if (damage > 0)
            Hit(world.Member, damage);
        world.World.Pass(TimeSpan.FromSeconds(seconds), TimeSpan.FromSeconds(1));
        if (isDead)
            world.Member.Send(PacketJson.Write(PacketType.ExitGuildRaid, record: null));
        world.Kill();

        if (spent is null)
        {
            Assert.Equal("You've already fought in today's raid.", world.Member.Refusal(PacketType.JoinGuildRaid, JoinData(raid.Id)));
            return;
        }
        var joined = world.Member.Get<JoinGuildRaidSuccessData>(PacketType.JoinGuildRaid, JoinData(raid.Id)).RaidStatus.PlayerStats[world.Member.Player];
        Assert.Equal((damage, spent, 500u), (joined.TotalDamage, joined.SecondsSpentInside, joined.Hp));
        Hit(world.Member, 500);
        world.World.Pass(TimeSpan.FromSeconds(65 - (int)spent), TimeSpan.FromSeconds(1));
        Assert.Contains(world.Member.ReceiveAll(), packet => packet.Type == PacketType.RemovedFromGuildRaid);
        Assert.Equal(damage + 500, Server.Data.First("SELECT damage FROM raider", row => row.GetInt64(0)));
    }

    /// <summary>The game needs this order: it reads the player's damage at the first message and removes the player at the second one.</summary>
    [Theory]
    [InlineData("exit", GuildRaidRemoveReason.Exit, null)]
    [InlineData("never arrives", GuildRaidRemoveReason.Exit, null)]
    [InlineData("time", GuildRaidRemoveReason.Timeout, null)]
    [InlineData("leave", GuildRaidRemoveReason.PlayerLeftGuild, PacketType.LeaveGuild)]
    [InlineData("kick", GuildRaidRemoveReason.PlayerLeftGuild, PacketType.LeaveGuild)]
    [InlineData("disband", GuildRaidRemoveReason.GuildDisbanded, PacketType.DisbandGuild)]
    [InlineData("midnight", GuildRaidRemoveReason.PeriodExpired, null)]
    [InlineData("clock set back", GuildRaidRemoveReason.PeriodExpired, null)]
    public void Leaving_member_is_notified_before_guild(string how, GuildRaidRemoveReason reason, PacketType? then)
    {
        StartRaid(world.Member);
        if (how != "never arrives")
            Hit(world.Member, 1_000);
        switch (how)
        {
            case "exit":
                world.Member.Send(PacketJson.Write(PacketType.ExitGuildRaid, record: null));
                break;
            case "never arrives":
                world.World.Pass(TimeSpan.FromSeconds(90), TimeSpan.FromSeconds(1));
                break;
            case "time":
                world.World.Pass(TimeSpan.FromSeconds(65), TimeSpan.FromSeconds(1));
                break;
            case "leave":
                world.Member.Send(PacketJson.Write(PacketType.LeaveGuild, record: null));
                break;
            case "kick":
                world.Master.Ask(PacketType.KickGuildMember, new KickGuildMemberData { PlayerId = world.Member.Player });
                break;
            case "disband":
                world.Master.Ask(PacketType.DisbandGuild);
                break;
            case "midnight":
                Server.Clock.Advance(TimeSpan.FromHours(12));
                break;
            case "clock set back":
                Server.Clock.Advance(TimeSpan.FromDays(-1));
                break;
        }

        var received = world.Member.ReceiveAll().Where(packet => packet.Type is not (PacketType.GuildRaidTick or PacketType.ServerTime)).ToList();
        Assert.Equal(reason, received[0].Record<RemovedFromGuildRaidData>().Reason);
        PacketType?[] expected = how is "midnight" or "clock set back" ? []
            : then is null ? [PacketType.PlayerLeftGuildRaid]
            : [PacketType.PlayerLeftGuildRaid, then];
        Assert.Equal(expected, received.Skip(1).Select(packet => (PacketType?)packet.Type));
        if (how is not ("disband" or "clock set back"))
            Assert.Equal(how == "never arrives" ? 0 : 1_000, Server.Data.First("SELECT damage FROM raider", row => row.GetInt64(0)));
        world.World.Pass(TimeSpan.FromMinutes(2), TimeSpan.FromSeconds(1));
        Assert.Empty(world.Member.ReceiveAll());
        Assert.Empty(world.World.Log);
    }

    [Fact]
    public void Won_raid_ends_in_order_and_gives_reward_once()
    {
        var raid = StartRaid(world.Member, world.Officer);
        Server.Data.Run("UPDATE raid SET hp = 1500");
        Hit(world.Member, 1_000);
        Hit(world.Officer, 1_000);
        world.World.Pass(TimeSpan.FromSeconds(0.2));

        var received = world.Member.ReceiveAll();
        Assert.Equal(
            [PacketType.GuildRaidTick, PacketType.GuildRaidCompleted, PacketType.RemovedFromGuildRaid, PacketType.GuildProgressUpdate, PacketType.InboxMessage],
            Types(received));
        var end = received[0].Record<GuildRaidTickData>();
        // The last hit counts only for the boss's remaining health.
        Assert.Equal((0, 1_500), (end.BossHp, end.ActivePlayers.Sum(static player => player.TotalDamage)));
        Assert.Equal(GuildRaidRemoveReason.RaidCompleted, received[2].Record<RemovedFromGuildRaidData>().Reason);
        Assert.Equal((500u, 63u, 250u), (
            received[3].Record<GuildProgressUpdateData>().Progress.Xp,
            received[4].Record<InboxMessageData>().Loot!.Currencies[0].CurrencyType,
            received[4].Record<InboxMessageData>().Loot!.Currencies[0].CurrencyAmount));
        Assert.Equal([PacketType.GuildRaidCompleted, PacketType.GuildProgressUpdate], Types(world.Master.ReceiveAll()));

        Hit(world.Member, 1_000);
        world.World.Pass(TimeSpan.FromSeconds(70), TimeSpan.FromSeconds(1));
        Assert.Empty(world.Member.ReceiveAll());
        Assert.Equal("The boss has already been defeated.", world.Master.Refusal(PacketType.JoinGuildRaid, JoinData(raid.Id)));
        Assert.Equal((1u, 500u), (world.Guild.HighestRaid, world.Guild.Xp));
    }

    /// <summary>The connection is lost during a fight. When the same session logs in again, it learns that the player is no longer in the raid.</summary>
    [Theory]
    [InlineData(false, GuildRaidRemoveReason.Exit)]
    [InlineData(true, GuildRaidRemoveReason.RaidCompleted)]
    public void Member_with_lost_connection_leaves_raid_and_is_notified_later(bool isWonMeanwhile, GuildRaidRemoveReason reason)
    {
        StartRaid(world.Member);
        Hit(world.Member, 1_000);
        string reconnectToken = world.Member.ReconnectToken!;
        world.DiscardMessages();
        world.Member.Disconnect();
        world.World.Pass(TimeSpan.FromSeconds(15), TimeSpan.FromSeconds(1));
        Assert.Equal([PacketType.PlayerLeftGuildRaid, PacketType.GuildPlayerOffline], Types(world.Master.ReceiveAll()).Order().Reverse());
        if (isWonMeanwhile)
            Server.Data.Transaction(() => Server.Raids.Strike(Server.Raids.Today(world.Guild.Id)!, world.Master.Player, 100, 1e12));

        var back = world.World.Connect();
        back.LogIn(world.World.TokenOf(world.Member.Player), null, reconnectToken);

        Assert.Equal(reason, Assert.Single(back.ReceiveAll()).Record<RemovedFromGuildRaidData>().Reason);
    }

    /// <summary>The game is paused without a connection. But nobody gains more than 30 seconds by disconnecting, even if they restart the game.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Fight_does_not_get_shorter_while_the_connection_is_lost(bool isRestarted)
    {
        var raid = StartRaid(world.Member);
        Hit(world.Member, 1_000);
        world.World.Pass(TimeSpan.FromSeconds(50), TimeSpan.FromSeconds(1));
        var game = world.Member;
        foreach (long seconds in (ReadOnlySpan<long>)[50, 50, 50, 60, 0])
        {
            string reconnectToken = game.ReconnectToken!;
            Hit(game, 1_000);
            game.Disconnect();
            world.World.Pass(TimeSpan.FromSeconds(10), TimeSpan.FromSeconds(1));
            game = world.World.Connect();
            game.LogIn(world.World.TokenOf(world.Member.Player), null, reconnectToken);
            world.World.Pass(TimeSpan.FromSeconds(0.2));
            if (seconds == 0)
            {
                Assert.Equal(PacketType.PlayerLeftGuildRaid, game.ReceiveAll()[^1].Type);
                break;
            }
            Assert.Equal(seconds, Server.Data.First("SELECT seconds FROM raider", row => row.GetInt64(0)));
            if (!isRestarted)
                continue;
            game = world.World.LogIn(world.Member.Player);
            if (seconds == 60)
                break;
            game.Get<JoinGuildRaidSuccessData>(PacketType.JoinGuildRaid, JoinData(raid.Id));
        }
    }

    [Fact]
    public void Raid_continues_after_server_was_killed()
    {
        var raid = StartRaid(world.Member);
        Hit(world.Member, 1_000);
        world.World.Pass(TimeSpan.FromSeconds(10), TimeSpan.FromSeconds(1));
        string reconnectToken = world.Member.ReconnectToken!;

        world.World.Kill();
        var back = world.World.Connect();
        back.LogIn(world.World.TokenOf(world.Member.Player), null, reconnectToken);
        Hit(back, 500);
        world.World.Pass(TimeSpan.FromSeconds(1), TimeSpan.FromSeconds(0.2));

        var tick = back.ReceiveAll()[^1].Record<GuildRaidTickData>();
        Assert.Equal((raid.Boss.MaxHp - 1_500, 1_500, 11u), (tick.BossHp, tick.ActivePlayers[0].TotalDamage, tick.ActivePlayers[0].SecondsSpentInside));
        world.World.Pass(TimeSpan.FromSeconds(54), TimeSpan.FromSeconds(1));
        Assert.Contains(back.ReceiveAll(), packet => packet.Type == PacketType.RemovedFromGuildRaid);
    }

    /// <summary>The database fails during an update of the raid. The next update must then include the same hits.</summary>
    [Fact]
    public void Hit_counts_exactly_once_if_writing_fails()
    {
        var raid = StartRaid(world.Member);
        Hit(world.Member, 1_000);
        Server.Data.Run("ALTER TABLE raid RENAME TO away");
        world.World.Pass(TimeSpan.FromSeconds(0.2));
        Server.Data.Run("ALTER TABLE away RENAME TO raid");
        Assert.NotEmpty(world.World.Log);
        Hit(world.Member, 500);
        world.World.Pass(TimeSpan.FromSeconds(1), TimeSpan.FromSeconds(0.2));

        Assert.Equal(raid.Boss.MaxHp - 1_500, Server.Raids.Today(world.Id)!.Hp);
    }

    [Theory]
    [InlineData(1, 9_000_000, 4_700, 250, 500)]
    [InlineData(20, 10_000_000_000, 25_200, 1200, 2400)]
    [InlineData(21, 10_650_000_000, 25_600, 1250, 2500)]
    [InlineData(200, 8.371e14, 374_800, 10_200, 20_400)]
    public void Raid_level_info_contains_boss_health_and_rewards(uint level, double damage, uint power, uint bonds, uint xp)
    {
        var info = world.Member.Get<GuildRaidLevelInfoData>(PacketType.ViewGuildRaidLevelInfo, new ViewGuildRaidLevelInfoData { RaidLevel = level });

        Assert.Equal(1, info.BossMaxHp / (damage * 60 * 29 / 16 / 2), 0.001);
        // Includes the 160 hero power that members get from a guild of level 1.
        Assert.Equal((power + 160, bonds, xp, 63L), (info.SuggestedPower, info.GuildBondsReward, info.GuildXpReward, info.Duration));
        Assert.NotNull(world.Member.Refusal(PacketType.ViewGuildRaidLevelInfo, new ViewGuildRaidLevelInfoData { RaidLevel = 201 }));
    }

    private static JoinGuildRaidData JoinData(string raid) => new() { RaidId = raid, MaxHp = 500, Position = new PlayerPosition { X = 8, Z = -10 } };

    private static void Hit(TestGame game, long damage, uint hp = 500) => game.Send(PacketJson.Write(
        PacketType.UpdatePlayerGuildRaidStatus, new UpdatePlayerGuildRaidStatusData { DamageDone = damage, Hp = hp, Position = new PlayerPosition { X = 1 } }));

    private static IEnumerable<PacketType> Types(List<Packet> packets) => packets.Select(packet => packet.Type);

    /// <summary>Starts a raid of level 1, which these players join.</summary>
    private GuildRaidStatus StartRaid(params TestGame[] raiders)
    {
        var raid = world.Master.Get<StartGuildRaidSuccessData>(PacketType.StartGuildRaid, new StartGuildRaidData { RaidLevel = 1 }).RaidStatus;
        foreach (var raider in raiders)
            raider.Ask(PacketType.JoinGuildRaid, JoinData(raid.Id));
        world.DiscardMessages();
        return raid;
    }
}
