namespace Server.Tests;

public sealed class GuildEconomyTests : IDisposable
{
    private static readonly SendGuildContributionData gold = new() { ContributionCurrency = CurrencyType.Gold };

    private readonly GuildWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void Contribution_is_counted_until_daily_limit()
    {
        var answers = world.Member.Ask(PacketType.SendGuildContribution, gold);
        Assert.Equal(
            [PacketType.GuildContributionSuccess, PacketType.GuildContributionUpdate, PacketType.GuildProgressUpdate], answers.Select(packet => packet.Type));
        var data = answers[0].Record<GuildContributionSuccessData>();
        Assert.Equal((25_000u, 15u, 1u, 1u), (data.ContributionCost, data.GuildBondsReward, data.PlayerContributionCount, data.GuildContributionCount));
        Assert.Equal(10u, answers[1].Record<GuildContributionUpdateData>().GuildContributedXp);
        Assert.Equal((1u, 10u, 1000u), (answers[2].Record<GuildProgressUpdateData>().Progress.Level, answers[2].Record<GuildProgressUpdateData>().Progress.Xp,
            answers[2].Record<GuildProgressUpdateData>().Progress.XpLimit));

        for (int i = 0; i < 4; i++)
            Assert.Null(world.Member.Refusal(PacketType.SendGuildContribution, gold));
        Assert.Equal("You've reached your daily limit for this contribution.", world.Member.Refusal(PacketType.SendGuildContribution, gold));
        Assert.Equal(
            "The guild doesn't accept this contribution.",
            world.Member.Refusal(PacketType.SendGuildContribution, new SendGuildContributionData { ContributionCurrency = CurrencyType.SoulGem }));

        var offer = world.Master.Get<GuildContributionsData>(PacketType.ViewGuildContributions).Contributions[0];
        Assert.Equal((CurrencyType.Gold, 0u, 5u), (offer.ContributionCurrency, offer.PlayerContributionCount, offer.GuildContributionCount));
        var members = world.Master.Get<GuildDailyContributionsMembersData>(PacketType.ViewGuildDailyContributionsMembers);
        Assert.Equal(5u, members.Members.Find(member => member.PlayerId == world.Member.Player)!.Contributions![CurrencyType.Gold].ContributionCount);
        Assert.Null(members.Members.Find(member => member.PlayerId == world.Master.Player)!.Contributions);
        Assert.Equal(50u, world.Master.Get<GuildData>(PacketType.ViewGuildMenu).GuildMembers
            .Find(member => member.PlayerId == world.Member.Player)!.Guild!.GuildContributedXp);

        world.World.Server.Clock.Advance(TimeSpan.FromDays(1));
        Assert.Null(world.Member.Refusal(PacketType.SendGuildContribution, gold));
        world.World.Server.Clock.Advance(TimeSpan.FromDays(-1));
        Assert.Equal("You've reached your daily limit for this contribution.", world.Member.Refusal(PacketType.SendGuildContribution, gold));
    }

    /// <summary>Everything that the server has confirmed must count exactly once.</summary>
    [Fact]
    public void Confirmed_changes_are_kept_if_server_is_killed()
    {
        using var lasting = new GuildWorld(onDisk: true);
        SetBounty(lasting, "SpendGems", 1000);
        string mail = lasting.Member.Get<InboxMenuData>(PacketType.ViewInbox).Messages[^1].Id;
        for (int round = 1; round <= 5; round++)
        {
            lasting.Member.Ask(PacketType.SpendGems, new SpendGemsData { Amount = 10 });
            lasting.Member.Ask(PacketType.GuildChatMessage, new GuildChatMessageData { Message = $"{round}" });
            Assert.Equal((uint)round, lasting.Member.Get<GuildContributionSuccessData>(PacketType.SendGuildContribution, gold).GuildContributionCount);
            Assert.Equal(round == 1, lasting.Member.Refusal(PacketType.PickupInboxLoot, new PickupInboxLootData { MessageId = mail }) is null);
            lasting.Member.Save(
                $$$"""{"playerProgressData":{"sessionCount":{{{1 + round}}}},"playerWorldData":{},"playerAccountData":{"takenLetters":["{{{mail}}}"]}}""");

            lasting.Kill();

            Assert.Equal(10u * (uint)round, lasting.Guild.Xp);
            Assert.Equal(10u * (uint)round, lasting.Member.Get<GuildBountiesData>(PacketType.ViewGuildBounties).Bounties[0].QuestProgress);
            Assert.Equal($"{round}", lasting.Member.Get<GuildData>(PacketType.ViewGuildMenu).GuildLastChatMessages[^1].Message);
        }
        Assert.Equal("You've reached your daily limit for this contribution.", lasting.Member.Refusal(PacketType.SendGuildContribution, gold));
    }

    /// <summary>A player who founds another guild can't contribute or fight in a raid again on the same day.</summary>
    [Fact]
    public void Daily_limits_still_apply_in_another_guild()
    {
        var raid = new StartGuildRaidData { RaidLevel = 1 };
        string first = world.Master.Get<StartGuildRaidSuccessData>(PacketType.StartGuildRaid, raid).RaidStatus.Id;
        world.Master.Ask(PacketType.JoinGuildRaid, new JoinGuildRaidData { RaidId = first, MaxHp = 100 });
        for (int i = 0; i < 5; i++)
            Assert.Null(world.Master.Refusal(PacketType.SendGuildContribution, gold));

        world.Master.Ask(PacketType.DisbandGuild);
        world.Master.Ask(PacketType.CreateGuild, GuildWorld.NewGuild());

        Assert.Equal("You've reached your daily limit for this contribution.", world.Master.Refusal(PacketType.SendGuildContribution, gold));
        var offer = world.Master.Get<GuildContributionsData>(PacketType.ViewGuildContributions).Contributions[0];
        Assert.Equal((5u, 0u), (offer.PlayerContributionCount, offer.GuildContributionCount));
        string second = world.Master.Get<StartGuildRaidSuccessData>(PacketType.StartGuildRaid, raid).RaidStatus.Id;
        Assert.Equal(
            "You've already fought in today's raid.",
            world.Master.Refusal(PacketType.JoinGuildRaid, new JoinGuildRaidData { RaidId = second, MaxHp = 100 }));
        world.World.Server.Clock.Advance(TimeSpan.FromDays(1));
        Assert.Null(world.Master.Refusal(PacketType.SendGuildContribution, gold));
    }

    /// <summary>The guild accepts only one more contribution today, and two members try to make it.</summary>
    [Fact]
    public void Guild_accepts_limited_number_of_contributions_per_day()
    {
        world.World.Server.Data.Run(
            "INSERT INTO contribution (guild, day, player, currency, count) VALUES ($1, $2, 'others', 1, 59)", world.Id, world.World.Server.Clock.Day);

        Assert.Null(world.Member.Refusal(PacketType.SendGuildContribution, gold));
        Assert.Equal("The guild has reached its daily limit for this contribution.", world.Officer.Refusal(PacketType.SendGuildContribution, gold));
    }

    [Theory]
    [InlineData(1, 0, 999, 1, 999, 1000)]
    [InlineData(1, 0, 1000, 2, 0, 1100)]
    [InlineData(1, 0, 18_533, 12, 0, 2853)]
    [InlineData(1, 500, 98_000, 26, 154, 10_835)]
    [InlineData(49, 0, 2_000_000, 50, 0, 9_999_999)]
    [InlineData(50, 0, uint.MaxValue, 50, 0, 9_999_999)]
    public void Guild_can_gain_several_levels_at_once(uint level, uint xp, uint gained, uint after, uint left, uint limit)
    {
        var grown = new Guild { Id = "", Name = "", Tag = "", Level = level, Xp = xp }.Grown(gained);

        Assert.Equal((after, left, limit), (grown.Level, grown.Xp, grown.Progress.XpLimit));
    }

    [Fact]
    public void Boost_doubles_experience_and_can_be_extended()
    {
        var weekly = new AddGuildBoostData { GuildBoostPeriod = GuildBoostPeriod.Weekly };
        var monthly = new AddGuildBoostData { GuildBoostPeriod = GuildBoostPeriod.Monthly };
        GuildWorld.UseVoucher(world.Member, GuildBoostPeriod.Weekly, "a");
        Assert.Equal("You don't have a voucher for this boost.", world.Member.Refusal(PacketType.AddGuildBoost, monthly));
        // If the answer was lost, the game sends the same request again.
        world.Member.Ask(PacketType.AddGuildBoost, weekly);
        var first = world.Member.Get<GuildBoostSuccessData>(PacketType.AddGuildBoost, weekly);
        Assert.Equal(new DateTime(2026, 1, 8, 12, 0, 0), first.GuildBoostEndDate);
        GuildWorld.UseVoucher(world.Officer, GuildBoostPeriod.Monthly, "b");
        var second = world.Officer.Get<GuildBoostSuccessData>(PacketType.AddGuildBoost, monthly);
        Assert.Equal(new DateTime(2026, 2, 7, 12, 0, 0), second.GuildBoostEndDate);
        Assert.Equal(20u, world.Member.Get<GuildContributionsData>(PacketType.ViewGuildContributions).Contributions[0].GuildXpReward);
        world.Member.Ask(PacketType.SendGuildContribution, gold);
        Assert.Equal(20u, world.Guild.Xp);

        world.World.Server.Clock.Advance(TimeSpan.FromDays(37));
        world.DiscardMessages();
        Assert.Equal(10u, world.Member.Get<GuildContributionsData>(PacketType.ViewGuildContributions).Contributions[0].GuildXpReward);
        for (int i = 0; i < 20; i++)
        {
            GuildWorld.UseVoucher(world.Member, GuildBoostPeriod.Monthly, $"c{i}");
            world.Member.Ask(PacketType.AddGuildBoost, monthly);
        }
        Assert.True(world.Guild.BoostEnd < world.World.Server.Clock.UtcNow.AddDays(367));
    }

    /// <param name="data">What the game reports.</param>
    /// <param name="kind">Kind of the bounty. The parameters after it are its other conditions.</param>
    /// <param name="progress">Expected progress of the bounty.</param>
    [Theory]
    [InlineData(
        PacketType.EnemiesKilled, """{"regions":{"Gloomwood":{"enemy_kill_count":{"Wolf":30,"Spider":5}},"Other":{"enemy_kill_count":{"Wolf":7}}}}""",
        "DefeatMonsters", null, null, null, 42)]
    [InlineData(
        PacketType.EnemiesKilled, """{"regions":{"Gloomwood":{"enemy_kill_count":{"Wolf":30,"Spider":5}},"Other":{"enemy_kill_count":{"Wolf":7}}}}""",
        "DefeatMonsters", "Wolf", null, null, 37)]
    [InlineData(
        PacketType.EnemiesKilled, """{"regions":{"Gloomwood":{"enemy_kill_count":{"Wolf":30,"Spider":5}},"Other":{"enemy_kill_count":{"Wolf":7}}}}""",
        "DefeatMonsters", null, "Gloomwood", null, 35)]
    [InlineData(
        PacketType.EnemiesKilled, """{"regions":{"Gloomwood":{"enemy_kill_count":{"Wolf":4000000000,"Spider":4000000000}}}}""",
        "DefeatMonsters", null, null, null, 2000)]
    [InlineData(PacketType.EnemiesKilled, """{"regions":{"Gloomwood":null,"Other":{"enemy_kill_count":null}}}""", "DefeatMonsters", null, null, null, 0)]
    [InlineData(PacketType.OpenWorldTreasureChest, """{"region_id":"Gloomwood"}""", "OpenWorldChests", null, "Gloomwood", null, 1)]
    [InlineData(PacketType.OpenWorldTreasureChest, """{"region_id":"Other"}""", "OpenWorldChests", null, "Gloomwood", null, 0)]
    [InlineData(PacketType.ProfessionsPerformed, """{"professions":{"Mining":3,"Fishing":2}}""", "PerformProfession", null, null, "Fishing", 2)]
    [InlineData(PacketType.SpendGems, """{"amount":1200}""", "SpendGems", null, null, null, 1200)]
    [InlineData(PacketType.SpendGems, """{"amount":-5}""", "SpendGems", null, null, null, 0)]
    [InlineData(PacketType.ItemsUpgraded, """{"amount":5000}""", "ItemUpgrade", null, null, null, 1000)]
    [InlineData(PacketType.BossKilled, "null", "DefeatBosses", null, null, null, 1)]
    [InlineData(PacketType.BossKilled, "null", "CompleteLabyrinth", null, null, null, 0)]
    public void Report_advances_only_matching_bounties(
        PacketType type, string data, string kind, string? enemy, string? region, string? profession, int progress)
    {
        SetBounty(world, kind, 5000, enemy, region, profession);

        world.Member.Send($$"""{"type":"{{type}}","data":{{data}}}""");

        Assert.Null(world.Member.Receive());
        Assert.Equal((uint)progress, world.Member.Get<GuildBountiesData>(PacketType.ViewGuildBounties).Bounties[0].QuestProgress);
        Assert.Empty(world.World.Log);
    }

    [Fact]
    public void Completed_bounty_gives_experience_once()
    {
        SetBounty(world, "SpendGems", 1000);
        world.Member.Ask(PacketType.SpendGems, new SpendGemsData { Amount = 999 });
        Assert.Empty(world.Master.ReceiveAll());

        world.Officer.Ask(PacketType.SpendGems, new SpendGemsData { Amount = 999 });
        world.Officer.Ask(PacketType.SpendGems, new SpendGemsData { Amount = 999 });

        var messages = world.Master.ReceiveAll();
        Assert.Equal([PacketType.GuildBountiesCompleted, PacketType.GuildProgressUpdate], messages.Select(packet => packet.Type));
        Assert.Equal((1000u, true), (messages[0].Record<GuildBountiesCompletedData>().CompletedQuests[0].QuestProgress,
            messages[0].Record<GuildBountiesCompletedData>().CompletedQuests[0].IsCompleted));
        Assert.Equal(300u, world.Guild.Xp);
    }

    [Fact]
    public void Guild_gets_three_new_bounties_each_day()
    {
        for (int day = 0; day < 40; day++)
        {
            var bounties = world.Member.Get<GuildBountiesData>(PacketType.ViewGuildBounties);
            Assert.Equal(world.World.Server.Clock.Day, bounties.BountyPeriod);
            Assert.Equal([300u, 600u, 900u], bounties.Bounties.Select(bounty => bounty.QuestReward));
            Assert.All(bounties.Bounties, bounty =>
            {
                Assert.Equal((0u, 0u), (bounty.QuestProgress, bounty.QuestTarget % 3));
                Assert.Equal(bounty.QuestType == BountyQuestType.PerformProfession, bounty.ProfessionType is not null);
                Assert.NotEqual(ProfessionType.Prospecting, bounty.ProfessionType);
            });
            world.World.Server.Clock.Advance(TimeSpan.FromDays(1));
        }
    }

    private static void SetBounty(GuildWorld world, string kind, int target, string? enemy = null, string? region = null, string? profession = null)
    {
        world.Member.Ask(PacketType.ViewGuildBounties);
        world.World.Server.Data.Run("DELETE FROM bounty WHERE number > 0");
        world.World.Server.Data.Run(
            "UPDATE bounty SET kind = $1, target = $2, enemy = $3, region = $4, profession = $5",
            (int)Enum.Parse<BountyQuestType>(kind),
            target,
            enemy is null ? null : (int)Enum.Parse<EnemyType>(enemy),
            region is null ? null : (int)Enum.Parse<RegionId>(region),
            profession is null ? null : (int)Enum.Parse<ProfessionType>(profession));
    }
}
