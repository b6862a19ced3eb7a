namespace Game.Tests;

/// <summary>Tests the game's guild data against the real server.</summary>
public sealed class GuildControllerTests
{
    [Fact]
    public void Guild_grants_bonuses_from_its_founding_until_the_hero_leaves()
    {
        using var fixture = new GuildFixture(isFounded: false);
        var guild = fixture.Guild;
        var stats = fixture.Hub.player.stats;
        float damage = stats.GetUnCappedStat(Stat.AllDamage);
        int updates = 0;
        guild.OnGuildDataUpdate += () => updates++;
        Assert.Equal(
            (false, null, false, 0), (guild.IsPlayerInGuild(), guild.GetPlayerGuildId(), guild.IsGuildLeader(), guild.GetTotalClanHeroPowerContribution()));

        fixture.Server.SendCreateGuild("Night Owls", "OWL", "", 1, 2, IngameLanguage.English);
        fixture.Online.RunUntil(guild.IsPlayerInGuild);
        fixture.Online.Run(0.1);

        Assert.Equal((true, true, false, 1, 160), (
            guild.IsPlayerInGuild(), guild.IsGuildLeader(), guild.IsGuildOfficer(), guild.GetGuildMemberCount(), guild.GetTotalClanHeroPowerContribution()));
        Assert.Equal(damage + 2, stats.GetUnCappedStat(Stat.AllDamage));
        Assert.Equal(3, guild.personalBountyQuests!.personalBountyQuests!.Count);

        guild.Leave();
        fixture.Online.RunUntil(() => !guild.IsPlayerInGuild());
        fixture.Online.Run(0.1);

        Assert.Equal((false, 0, 2), (guild.IsPlayerInGuild(), guild.GetGuildMemberCount(), updates));
        Assert.Equal(damage, stats.GetUnCappedStat(Stat.AllDamage));
        Assert.Contains("You have left the guild.", fixture.Feed);
    }

    [Fact]
    public void Removed_member_is_notified()
    {
        using var fixture = new GuildFixture();
        fixture.Online.RunServerCommand("fail server error LeaveGuild");
        fixture.Guild.Leave();
        fixture.Online.Run(0.5);
        fixture.ChangeOnServer(() => fixture.Online.Server.Sessions.Send(fixture.PlayerId, PacketType.LeaveGuild));
        Assert.Contains("You were removed from the guild.", fixture.Feed);
    }

    /// <summary>The bonus of a guild level requires a hero of three times that level. Several updates in one frame must apply it only once.</summary>
    [Theory]
    [InlineData(10, 29, 4)]
    [InlineData(10, 30, 4)]
    [InlineData(11, 33, 6)]
    [InlineData(50, 29, 4)]
    [InlineData(60, 200, 20)]
    public void Growth_bonus_depends_on_guild_level_and_hero_level(uint guildLevel, int heroLevel, float damage)
    {
        using var fixture = new GuildFixture();
        fixture.Guild.RemovePathOfGrowthBuffs();
        float before = fixture.Hub.player.stats.GetUnCappedStat(Stat.AllDamage);
        fixture.Hub.playerLevelController.playerLevel = heroLevel;

        for (int i = 0; i < 2; i++)
            fixture.Server.HandlePacket(PacketJson.Read(PacketJson.Write(
                PacketType.GuildProgressUpdate, new GuildProgressUpdateData { Progress = new() { Level = guildLevel, Xp = 5, XpLimit = 9 }, LevelUp = true })));
        fixture.Online.Run(0.1);

        Assert.Equal(damage, fixture.Hub.player.stats.GetUnCappedStat(Stat.AllDamage) - before);
        var progress = fixture.Guild.GetPlayerGuildData()!.GuildProgress;
        Assert.Equal(guildLevel > 50 ? (50u, 0u, 9_999_999u) : (guildLevel, 5u, 9u), (progress.Level, progress.Xp, progress.XpLimit));
    }

    [Fact]
    public void Members_can_join_chat_be_promoted_and_be_removed()
    {
        using var fixture = new GuildFixture();
        var received = new List<string?>();
        fixture.Guild.OnNewGuildMessage += message => received.Add(message.Message);
        string ben = fixture.AddPlayer("Ben");
        Assert.Equal(("Ben", 2), (fixture.Guild.GetGuildMemberData(ben)!.PlayerName, fixture.Guild.GetGuildMemberCount()));
        Assert.Contains("Ben has joined the guild.", fixture.Feed);

        fixture.ChangeOnServer(() => fixture.Online.Server.Chat.Say(fixture.GuildId, ben, "<size=400>Boo</size>"));
        Assert.Contains("[Ben]: " + RichText.Literal("<size=400>Boo</size>"), fixture.Feed);
        fixture.Guild.inChatMenu = true;
        fixture.ChangeOnServer(() => fixture.Online.Server.Chat.Say(fixture.GuildId, ben, "Quiet"));
        Assert.DoesNotContain("Quiet", fixture.Feed);
        Assert.Equal(["<size=400>Boo</size>", "Quiet"], received);

        fixture.Server.SendGuildChangeMemberRank(ben, PlayerGuildRank.Officer);
        fixture.Online.RunUntil(() => fixture.Feed.Contains("Ben is now an officer."));
        Assert.Equal(PlayerGuildRank.Officer, fixture.Guild.GetPlayerGuildData()!.GuildMembers.Find(member => member.PlayerId == ben)!.Guild!.GuildRank);

        // Loading the guild window doesn't replace the chat messages received so far.
        var before = fixture.Guild.GetPlayerGuildData();
        fixture.Server.SendGuildMenu();
        fixture.Online.RunUntil(() => fixture.Guild.GetPlayerGuildData() != before);
        Assert.Equal(2, fixture.Guild.GetPlayerGuildData()!.GuildLastChatMessages.Count);
        fixture.Server.SendKickGuildMember(ben);
        fixture.Online.RunUntil(() => !fixture.Guild.IsMemberExists(ben));

        // A boost reloads the members. The member who was removed must not return.
        string cleo = fixture.AddPlayer("Cleo");
        var end = ZavikTimeManager.ServerTime.AddDays(7);
        fixture.ChangeOnServer(() =>
            fixture.Online.Server.Guilds.Tell(fixture.GuildId, PacketType.GuildBoosted, new GuildBoostedData { GuildBoostEndDate = end }));
        Assert.True(fixture.Guild.IsGuildBoostActive());
        Assert.Equal((true, false), (fixture.Guild.IsMemberExists(cleo), fixture.Guild.IsMemberExists(ben)));
    }

    /// <summary>After a lost connection, only the next status update contains the changes that the game has missed.</summary>
    [Fact]
    public void Status_update_reloads_members_and_reports_a_lost_guild()
    {
        using var fixture = new GuildFixture();
        string ben = fixture.AddPlayer("Ben");
        fixture.Guild.RemoveGuildMemberData(ben);
        fixture.ChangeOnServer(() => fixture.Online.Server.Sessions.SendStatus(fixture.PlayerId));
        Assert.Same(fixture.Guild.GetGuildMemberData(ben), fixture.Guild.GetPlayerGuildData()!.GuildMembers[1]);
        float damage = fixture.Hub.player.stats.GetUnCappedStat(Stat.AllDamage);

        // The guild has also reached a higher level.
        fixture.ChangeOnServer(() =>
        {
            fixture.Online.Server.Guilds.Set(fixture.GuildId, "level", 11);
            fixture.Online.Server.Sessions.SendStatus(fixture.PlayerId);
        });
        Assert.Equal(damage + 4, fixture.Hub.player.stats.GetUnCappedStat(Stat.AllDamage));

        fixture.ChangeOnServer(() =>
        {
            fixture.Online.Server.Data.Run("DELETE FROM member WHERE player = $1", fixture.PlayerId);
            fixture.Online.Server.Sessions.SendStatus(fixture.PlayerId);
        });

        Assert.Equal(
            (false, 0, damage - 2),
            (fixture.Guild.IsPlayerInGuild(), fixture.Guild.GetGuildMemberCount(), fixture.Hub.player.stats.GetUnCappedStat(Stat.AllDamage)));
    }

    /// <summary>After the answer is lost, the player waits, tries again with the same or another name, or reconnects.</summary>
    [Theory]
    [InlineData("waits")]
    [InlineData("Night Owls")]
    [InlineData("Day Larks")]
    [InlineData("reconnects")]
    public void New_guild_appears_and_is_paid_once_even_if_the_answer_was_lost(string reaction)
    {
        using var fixture = new GuildFixture(isFounded: false);
        var faults = fixture.Online.Server.Faults;
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 65_000, triggerEvent: true);
        faults.Set("server", "mute", "CreateGuild");
        FoundGuild("Night Owls");
        fixture.Online.RunUntil(() => fixture.Online.Server.Guilds.MemberOf(fixture.PlayerId) is not null);
        fixture.Online.Run(1);
        Assert.Equal((false, 65_000L), (fixture.Guild.IsPlayerInGuild(), ST.CurrencyManager.GetAmount(CurrencyType.Gem)));
        faults.Clear();
        if (reaction == "reconnects")
            fixture.Server.GetWebSocket()!.Abort();
        else if (reaction != "waits")
            FoundGuild(reaction);

        fixture.Online.RunUntil(fixture.Guild.IsPlayerInGuild);
        fixture.Online.Run(12);
        Assert.Equal((true, "Night Owls", 45_000L), (
            fixture.Guild.IsGuildLeader(), fixture.Guild.GetPlayerGuildData()!.GuildName, ST.CurrencyManager.GetAmount(CurrencyType.Gem)));

        void FoundGuild(string name) => fixture.Guild.FoundGuild(name, "OWL", "", 0, 0, IngameLanguage.English);
    }

    /// <summary>On a slow server, an earlier attempt may be refused while the next one is still waiting.</summary>
    [Fact]
    public void New_guild_is_paid_even_if_an_earlier_attempt_is_refused_late()
    {
        using var fixture = new GuildFixture(isFounded: false);
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 65_000, triggerEvent: true);
        fixture.Guild.FoundGuild("Night Owls", "OWL", "", 0, 0, IngameLanguage.English);
        fixture.Server.HandlePacket(PacketJson.Read(PacketJson.Write(PacketType.Error, new ErrorData { Code = ErrorPacketCode.GuildCreateError })));

        fixture.Online.RunUntil(fixture.Guild.IsPlayerInGuild);
        fixture.Online.Run(1);
        Assert.Equal(45_000, ST.CurrencyManager.GetAmount(CurrencyType.Gem));
    }

    [Fact]
    public void Contribution_is_paid_when_the_server_confirms_it()
    {
        using var fixture = new GuildFixture();
        var currencies = ST.CurrencyManager;
        currencies.AddAmount(CurrencyType.Gold, 25_000);
        (long gold, long bonds) = (currencies.GetAmount(CurrencyType.Gold), currencies.GetAmount(CurrencyType.ClanBond));

        int answers = 0;
        fixture.Server.OnSendGuildContributionSuccess += _ => answers++;
        fixture.Server.OnError += _ => answers++;

        for (int i = 1; i <= 6; i++)
        {
            fixture.Server.SendGuildContribution(CurrencyType.Gold);
            fixture.Online.RunUntil(() => answers == i);
            currencies.AddAmount(CurrencyType.Gold, 25_000);
        }
        fixture.Online.Run(0.1);

        Assert.Equal(bonds + 5 * 15, currencies.GetAmount(CurrencyType.ClanBond));
        Assert.Equal(gold + 25_000, currencies.GetAmount(CurrencyType.Gold));
        Assert.Equal(
            (50u, 50u), (fixture.Guild.GetPlayerGuildData()!.GuildProgress.Xp, fixture.Guild.GetGuildMemberData(fixture.PlayerId)!.Guild!.GuildContributedXp));
    }

    /// <summary>The game was closed or offline when the answer came, but the server has counted the contribution.</summary>
    [Fact]
    public void Contribution_is_paid_later_if_the_answer_was_lost()
    {
        using var fixture = new GuildFixture();
        var currencies = ST.CurrencyManager;
        currencies.AddAmount(CurrencyType.Gold, 60_000);
        Read();
        Assert.Equal((60_000, 0), (currencies.GetAmount(CurrencyType.Gold), currencies.GetAmount(CurrencyType.ClanBond)));

        // The player can afford only two of the three contributions.
        for (int i = 0; i < 3; i++)
            fixture.ChangeOnServer(() => fixture.Online.Server.Economy.Contribute(fixture.Online.Server.Guilds.MemberOf(fixture.PlayerId)!, CurrencyType.Gold));
        Read();
        Read();
        Assert.Equal((10_000, 30), (currencies.GetAmount(CurrencyType.Gold), currencies.GetAmount(CurrencyType.ClanBond)));
        currencies.AddAmount(CurrencyType.Gold, 45_000);
        Read();
        Read();
        Assert.Equal((30_000, 45), (currencies.GetAmount(CurrencyType.Gold), currencies.GetAmount(CurrencyType.ClanBond)));

        void Read()
        {
            bool isRead = false;
            fixture.Server.OnViewGuildContribution += _ => isRead = true;
            fixture.Server.SendViewGuildContribution();
            fixture.Online.RunUntil(() => isRead);
        }
    }

    [Fact]
    public void Kills_are_sent_to_the_guild_bounty_in_batches()
    {
        using var fixture = new GuildFixture();
        SetGuildBounty(fixture, BountyQuestType.DefeatMonsters, 100);
        int Progress() => fixture.Online.Server.Data.First("SELECT progress FROM bounty", row => row.GetInt32(0));

        foreach (var (kind, isSummon) in new[]
        {
            (EnemyGenericType.NormalMob, false), (EnemyGenericType.EliteMob, false), (EnemyGenericType.NormalMob, true), (EnemyGenericType.Crate, false)
        })
        {
            var enemy = TestGame.AddEnemy(new(5, 0, 5), kind: kind);
            enemy.type = EnemyType.Wolf;
            enemy.isSummon = isSummon;
            enemy.DieInstantly();
        }
        fixture.Online.Run(4.5);
        Assert.Equal(0, Progress());
        fixture.Online.Run(1);
        fixture.Online.RunUntil(() => Progress() == 2);

        // No current bounty counts spent gems.
        fixture.Guild.TryProgressGuildBounty(BountyQuestType.SpendGems, 500, regionIdString: null);
        fixture.Online.Run(3);
        Assert.Equal(2, Progress());
    }

    /// <summary>The first bounties are created as soon as the hero has a guild, even if the player hasn't looked at them.</summary>
    [Fact]
    public void New_day_brings_new_bounties()
    {
        using var fixture = new GuildFixture();
        fixture.Online.RunUntil(() => fixture.Guild.GetGuildBounties() is not null);
        uint day = fixture.Guild.GetGuildBounties()!.BountyPeriod;
        var own = fixture.Guild.personalBountyQuests;
        fixture.Guild.CheckForPersonalBounties();
        Assert.Same(own, fixture.Guild.personalBountyQuests);

        fixture.Online.RunServerCommand("time add 1.00:00:00");
        fixture.Online.RunUntil(() => fixture.Guild.GetGuildBounties()?.BountyPeriod == day + 1);
        // Killing an enemy is enough. The player doesn't have to look at the new bounties first.
        TestGame.AddEnemy(new(5, 0, 5)).DieInstantly();

        Assert.NotSame(own, fixture.Guild.personalBountyQuests);
    }

    [Fact]
    public void Player_who_changes_guilds_after_midnight_gets_new_bounties()
    {
        using var fixture = new GuildFixture();
        uint day = fixture.Online.Server.Clock.Day;
        fixture.Online.RunServerCommand("time add 1.00:00:00");
        fixture.Online.RunUntil(() => fixture.Guild.GetGuildBounties()?.BountyPeriod == day + 1);

        fixture.Server.SendGuildDisband();
        fixture.Online.RunUntil(() => !fixture.Guild.IsPlayerInGuild());
        fixture.Server.SendCreateGuild("Larks", "LRK", "", 1, 2, IngameLanguage.English);
        fixture.Online.RunUntil(fixture.Guild.IsPlayerInGuild);

        Assert.NotEmpty(fixture.Guild.personalBountyQuests!.personalBountyQuests!);
    }

    [Theory]
    [InlineData(9, 3)]
    [InlineData(10, 4)]
    [InlineData(20, 5)]
    public void Higher_guild_levels_give_more_personal_bounties(uint level, int count)
    {
        using var fixture = new GuildFixture();
        for (int i = 0; i < 20; i++)
        {
            fixture.Guild.GetPlayerGuildData()!.GuildProgress.Level = level;
            fixture.Guild.personalBountyQuests = null;
            fixture.Guild.CheckForPersonalBounties();
            var quests = fixture.Guild.personalBountyQuests!.personalBountyQuests!;
            Assert.Equal(count, quests.Select(quest => quest.BountyQuestType).Distinct().Count());
            Assert.Equal(count, quests.Count);
            Assert.All(quests, quest => Assert.DoesNotContain("_desc", GuildController.GetBountyDescription(
                quest.BountyQuestType, quest.BountyQuestTarget, quest.SpecificRegionId, quest.SpecificEnemyType, quest.SpecificProfessionType)));
        }
    }

    /// <summary>Details like the enemy type must match if both the event and the bounty specify them.</summary>
    [Fact]
    public void Personal_bounty_counts_matching_events_and_notifies_once()
    {
        using var fixture = new GuildFixture();
        GuildController.GuildPersonalBountyQuestData Quest(BountyQuestType type, uint target, EnemyType? enemy = null, string? region = null) =>
            new() { BountyQuestType = type, BountyQuestTarget = target, SpecificEnemyType = enemy, SpecificRegionId = region };
        var (gems, wolves, elsewhere, any) = (
            Quest(BountyQuestType.SpendGems, 500), Quest(BountyQuestType.DefeatMonsters, 5, EnemyType.Wolf),
            Quest(BountyQuestType.DefeatMonsters, 5, region: "elsewhere"), Quest(BountyQuestType.DefeatMonsters, 5));
        fixture.Guild.personalBountyQuests!.personalBountyQuests = [gems, wolves, elsewhere, any];

        ST.CurrencyManager.AddAmount(CurrencyType.Gem, 5000);
        ST.CurrencyManager.RemoveAmount(CurrencyType.Gem, 2400);
        ST.CurrencyManager.RemoveAmount(CurrencyType.Gem, 100);
        foreach (var type in new[] { EnemyType.Wolf, EnemyType.Bud })
        {
            var enemy = TestGame.AddEnemy(new(5, 0, 5));
            enemy.type = type;
            enemy.DieInstantly();
        }
        fixture.Online.Run(1.5);

        Assert.Equal([500u, 1u, 0u, 2u], new[] { gems, wolves, elsewhere, any }.Select(quest => quest.BountyQuestProgress));
        Assert.Equal(1, fixture.Feed.Split("Bounty completed: Spend 500 gems").Length - 1);
    }

    private static void SetGuildBounty(GuildFixture fixture, BountyQuestType type, int target)
    {
        fixture.Online.Server.Economy.BountiesOf(fixture.GuildId);
        fixture.Online.Server.Data.Run("DELETE FROM bounty WHERE number > 0");
        fixture.Online.Server.Data.Run("UPDATE bounty SET kind = $1, target = $2, enemy = NULL, region = NULL, profession = NULL", (int)type, target);
        fixture.Server.SendViewGuildBounties();
        fixture.Online.RunUntil(() => fixture.Guild.GetGuildBounties()?.Bounties.Count == 1);
    }
}
