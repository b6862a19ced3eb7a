namespace Game.Tests;

/// <summary>Tests the game's guild data against the real server.</summary>
public sealed class GuildControllerTests
{
    [Fact]
    public void Guild_grants_bonuses_from_its_founding_until_the_hero_leaves()
    {
        using var stage = new GuildStage(isFounded: false);
        var guild = stage.Guild;
        var stats = stage.Hub.player.stats;
        float damage = stats.GetUnCappedStat(Stat.AllDamage);
        int updates = 0;
        guild.OnGuildDataUpdate += () => updates++;
        Assert.Equal(
            (false, null, false, 0), (guild.IsPlayerInGuild(), guild.GetPlayerGuildId(), guild.IsGuildLeader(), guild.GetTotalClanHeroPowerContribution()));

        stage.Server.SendCreateGuild("Night Owls", "OWL", "", 1, 2, IngameLanguage.English);
        stage.World.Until(guild.IsPlayerInGuild);
        stage.World.Pass(0.1);

        Assert.Equal((true, true, false, 1, 160), (
            guild.IsPlayerInGuild(), guild.IsGuildLeader(), guild.IsGuildOfficer(), guild.GetGuildMemberCount(), guild.GetTotalClanHeroPowerContribution()));
        Assert.Equal(damage + 2, stats.GetUnCappedStat(Stat.AllDamage));
        Assert.Equal(3, guild.personalBountyQuests!.personalBountyQuests!.Count);

        guild.Leave();
        stage.World.Until(() => !guild.IsPlayerInGuild());
        stage.World.Pass(0.1);

        Assert.Equal((false, 0, 2), (guild.IsPlayerInGuild(), guild.GetGuildMemberCount(), updates));
        Assert.Equal(damage, stats.GetUnCappedStat(Stat.AllDamage));
        Assert.Contains("You have left the guild.", stage.Feed);
    }

    [Fact]
    public void Removed_member_is_notified()
    {
        using var stage = new GuildStage();
        stage.Do(() => stage.World.Server.Sessions.Send(stage.OwnId, PacketType.LeaveGuild));
        Assert.Contains("You were removed from the guild.", stage.Feed);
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
        using var stage = new GuildStage();
        stage.Guild.RemovePathOfGrowthBuffs();
        float before = stage.Hub.player.stats.GetUnCappedStat(Stat.AllDamage);
        stage.Hub.playerLevelController.playerLevel = heroLevel;

        for (int i = 0; i < 2; i++)
            stage.Server.HandlePacket(PacketJson.Read(PacketJson.Write(
                PacketType.GuildProgressUpdate, new GuildProgressUpdateData { Progress = new() { Level = guildLevel, Xp = 5, XpLimit = 9 }, LevelUp = true })));
        stage.World.Pass(0.1);

        Assert.Equal(damage, stage.Hub.player.stats.GetUnCappedStat(Stat.AllDamage) - before);
        var progress = stage.Guild.GetPlayerGuildData()!.GuildProgress;
        Assert.Equal(guildLevel > 50 ? (50u, 0u, 9_999_999u) : (guildLevel, 5u, 9u), (progress.Level, progress.Xp, progress.XpLimit));
    }

    [Fact]
    public void Members_can_join_chat_be_promoted_and_be_removed()
    {
        using var stage = new GuildStage();
        var received = new List<string?>();
        stage.Guild.OnNewGuildMessage += message => received.Add(message.Message);
        string ben = stage.AddPlayer("Ben");
        Assert.Equal(("Ben", 2), (stage.Guild.GetGuildMemberData(ben)!.PlayerName, stage.Guild.GetGuildMemberCount()));
        Assert.Contains("Ben has joined the guild.", stage.Feed);

        stage.Do(() => stage.World.Server.Chat.Say(stage.Id, ben, "<size=400>Boo</size>"));
        Assert.Contains("[Ben]: " + RichText.Literal("<size=400>Boo</size>"), stage.Feed);
        stage.Guild.inChatMenu = true;
        stage.Do(() => stage.World.Server.Chat.Say(stage.Id, ben, "Quiet"));
        Assert.DoesNotContain("Quiet", stage.Feed);
        Assert.Equal(["<size=400>Boo</size>", "Quiet"], received);

        stage.Server.SendGuildChangeMemberRank(ben, PlayerGuildRank.Officer);
        stage.World.Until(() => stage.Feed.Contains("Ben is now an officer."));
        Assert.Equal(PlayerGuildRank.Officer, stage.Guild.GetPlayerGuildData()!.GuildMembers.Find(member => member.PlayerId == ben)!.Guild!.GuildRank);

        // Loading the guild window doesn't replace the chat messages received so far.
        var before = stage.Guild.GetPlayerGuildData();
        stage.Server.SendGuildMenu();
        stage.World.Until(() => stage.Guild.GetPlayerGuildData() != before);
        Assert.Equal(2, stage.Guild.GetPlayerGuildData()!.GuildLastChatMessages.Count);
        stage.Server.SendKickGuildMember(ben);
        stage.World.Until(() => !stage.Guild.IsMemberExists(ben));

        // A boost reloads the members. The member who was removed must not return.
        string cleo = stage.AddPlayer("Cleo");
        var end = ZavikTimeManager.ServerTime.AddDays(7);
        stage.Do(() => stage.World.Server.Guilds.Tell(stage.Id, PacketType.GuildBoosted, new GuildBoostedData { GuildBoostEndDate = end }));
        Assert.True(stage.Guild.IsGuildBoostActive());
        Assert.Equal((true, false), (stage.Guild.IsMemberExists(cleo), stage.Guild.IsMemberExists(ben)));
    }

    /// <summary>After a lost connection, only the next status update contains the changes that the game has missed.</summary>
    [Fact]
    public void Status_update_reloads_members_and_reports_a_lost_guild()
    {
        using var stage = new GuildStage();
        string ben = stage.AddPlayer("Ben");
        stage.Guild.RemoveGuildMemberData(ben);
        stage.Do(() => stage.World.Server.Sessions.SendStatus(stage.OwnId));
        Assert.Same(stage.Guild.GetGuildMemberData(ben), stage.Guild.GetPlayerGuildData()!.GuildMembers[1]);
        float damage = stage.Hub.player.stats.GetUnCappedStat(Stat.AllDamage);

        // The guild has also reached a higher level.
        stage.Do(() =>
        {
            stage.World.Server.Guilds.Set(stage.Id, "level", 11);
            stage.World.Server.Sessions.SendStatus(stage.OwnId);
        });
        Assert.Equal(damage + 4, stage.Hub.player.stats.GetUnCappedStat(Stat.AllDamage));

        stage.Do(() =>
        {
            stage.World.Server.Data.Run("DELETE FROM member WHERE player = $1", stage.OwnId);
            stage.World.Server.Sessions.SendStatus(stage.OwnId);
        });

        Assert.Equal(
            (false, 0, damage - 2), (stage.Guild.IsPlayerInGuild(), stage.Guild.GetGuildMemberCount(), stage.Hub.player.stats.GetUnCappedStat(Stat.AllDamage)));
    }

    /// <summary>After the answer is lost, the player waits, tries again with the same or another name, or reconnects.</summary>
    [Theory]
    [InlineData("waits")]
    [InlineData("Night Owls")]
    [InlineData("Day Larks")]
    [InlineData("reconnects")]
    public void New_guild_appears_and_is_paid_once_even_if_the_answer_was_lost(string reaction)
    {
        using var stage = new GuildStage(isFounded: false);
        var faults = stage.World.Server.Faults;
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 65_000, true);
        faults.Set("server", "mute", "CreateGuild");
        FoundGuild("Night Owls");
        stage.World.Until(() => stage.World.Server.Guilds.MemberOf(stage.OwnId) is not null);
        stage.World.Pass(1);
        Assert.Equal((false, 65_000L), (stage.Guild.IsPlayerInGuild(), ST.CurrencyManager.GetAmount(CurrencyType.Gem)));
        faults.Clear();
        if (reaction == "reconnects")
            stage.Server.GetWebSocket()!.Abort();
        else if (reaction != "waits")
            FoundGuild(reaction);

        stage.World.Until(stage.Guild.IsPlayerInGuild);
        stage.World.Pass(12);
        Assert.Equal((true, "Night Owls", 45_000L), (
            stage.Guild.IsGuildLeader(), stage.Guild.GetPlayerGuildData()!.GuildName, ST.CurrencyManager.GetAmount(CurrencyType.Gem)));

        void FoundGuild(string name) => stage.Guild.FoundGuild(name, "OWL", "", 0, 0, IngameLanguage.English);
    }

    [Fact]
    public void Contribution_is_paid_when_the_server_confirms_it()
    {
        using var stage = new GuildStage();
        var currencies = ST.CurrencyManager;
        currencies.AddAmount(CurrencyType.Gold, 25_000);
        (long gold, long bonds) = (currencies.GetAmount(CurrencyType.Gold), currencies.GetAmount(CurrencyType.ClanBond));

        int answers = 0;
        stage.Server.OnSendGuildContributionSuccess += _ => answers++;
        stage.Server.OnError += _ => answers++;

        for (int i = 1; i <= 6; i++)
        {
            stage.Server.SendGuildContribution(CurrencyType.Gold);
            stage.World.Until(() => answers == i);
            currencies.AddAmount(CurrencyType.Gold, 25_000);
        }
        stage.World.Pass(0.1);

        Assert.Equal(bonds + 5 * 15, currencies.GetAmount(CurrencyType.ClanBond));
        Assert.Equal(gold + 25_000, currencies.GetAmount(CurrencyType.Gold));
        Assert.Equal((50u, 50u), (stage.Guild.GetPlayerGuildData()!.GuildProgress.Xp, stage.Guild.GetGuildMemberData(stage.OwnId)!.Guild!.GuildContributedXp));
    }

    /// <summary>The game was closed or offline when the answer came, but the server has counted the contribution.</summary>
    [Fact]
    public void Contribution_is_paid_later_if_the_answer_was_lost()
    {
        using var stage = new GuildStage();
        var currencies = ST.CurrencyManager;
        currencies.AddAmount(CurrencyType.Gold, 60_000);
        Read();
        Assert.Equal((60_000, 0), (currencies.GetAmount(CurrencyType.Gold), currencies.GetAmount(CurrencyType.ClanBond)));

        // The player can afford only two of the three contributions.
        for (int i = 0; i < 3; i++)
            stage.Do(() => stage.World.Server.Economy.Contribute(stage.World.Server.Guilds.MemberOf(stage.OwnId)!, CurrencyType.Gold));
        Read();
        Read();
        Assert.Equal((10_000, 30), (currencies.GetAmount(CurrencyType.Gold), currencies.GetAmount(CurrencyType.ClanBond)));
        currencies.AddAmount(CurrencyType.Gold, 20_000);
        Read();
        Read();
        Assert.Equal((5_000, 45), (currencies.GetAmount(CurrencyType.Gold), currencies.GetAmount(CurrencyType.ClanBond)));

        void Read()
        {
            bool isRead = false;
            stage.Server.OnViewGuildContribution += _ => isRead = true;
            stage.Server.SendViewGuildContribution();
            stage.World.Until(() => isRead);
        }
    }

    [Fact]
    public void Kills_are_sent_to_the_guild_bounty_in_batches()
    {
        using var stage = new GuildStage();
        SetGuildBounty(stage, BountyQuestType.DefeatMonsters, 100);
        int Progress() => stage.World.Server.Data.First("SELECT progress FROM bounty", row => row.GetInt32(0));

        foreach (var (kind, isSummon) in new[]
        {
            (EnemyGenericType.NormalMob, false), (EnemyGenericType.EliteMob, false), (EnemyGenericType.NormalMob, true), (EnemyGenericType.Crate, false)
        })
        {
            var enemy = Playing.AddEnemy(new(5, 0, 5), kind: kind);
            (enemy.type, enemy.isSummon) = (EnemyType.Wolf, isSummon);
            enemy.DieInstantly();
        }
        stage.World.Pass(4.5);
        Assert.Equal(0, Progress());
        stage.World.Pass(1);
        stage.World.Until(() => Progress() == 2);

        // No current bounty counts spent gems.
        stage.Guild.TryProgressGuildBounty(BountyQuestType.SpendGems, 500, null);
        stage.World.Pass(3);
        Assert.Equal(2, Progress());
    }

    /// <summary>The first bounties are created as soon as the hero has a guild, even if the player hasn't looked at them.</summary>
    [Fact]
    public void New_day_brings_new_bounties()
    {
        using var stage = new GuildStage();
        stage.World.Until(() => stage.Guild.GetGuildBounties() is not null);
        uint day = stage.Guild.GetGuildBounties()!.BountyPeriod;
        var own = stage.Guild.personalBountyQuests;
        stage.Guild.CheckForPersonalBounties();
        Assert.Same(own, stage.Guild.personalBountyQuests);

        stage.World.Say("time add 1.00:00:00");
        stage.World.Until(() => stage.Guild.GetGuildBounties()?.BountyPeriod == day + 1);
        // Killing an enemy is enough. The player doesn't have to look at the new bounties first.
        Playing.AddEnemy(new(5, 0, 5)).DieInstantly();

        Assert.NotSame(own, stage.Guild.personalBountyQuests);
    }

    [Fact]
    public void Player_who_changes_guilds_after_midnight_gets_new_bounties()
    {
        using var stage = new GuildStage();
        uint day = stage.World.Server.Clock.Day;
        stage.World.Say("time add 1.00:00:00");
        stage.World.Until(() => stage.Guild.GetGuildBounties()?.BountyPeriod == day + 1);

        stage.Server.SendGuildDisband();
        stage.World.Until(() => !stage.Guild.IsPlayerInGuild());
        stage.Server.SendCreateGuild("Larks", "LRK", "", 1, 2, IngameLanguage.English);
        stage.World.Until(stage.Guild.IsPlayerInGuild);

        Assert.NotEmpty(stage.Guild.personalBountyQuests!.personalBountyQuests!);
    }

    [Theory]
    [InlineData(9, 3)]
    [InlineData(10, 4)]
    [InlineData(20, 5)]
    public void Higher_guild_levels_give_more_personal_bounties(uint level, int count)
    {
        using var stage = new GuildStage();
        for (int i = 0; i < 20; i++)
        {
            stage.Guild.GetPlayerGuildData()!.GuildProgress.Level = level;
            stage.Guild.personalBountyQuests = null;
            stage.Guild.CheckForPersonalBounties();
            var quests = stage.Guild.personalBountyQuests!.personalBountyQuests!;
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
        using var stage = new GuildStage();
        GuildController.GuildPersonalBountyQuestData Quest(BountyQuestType type, uint target, EnemyType? enemy = null, string? region = null) =>
            new() { BountyQuestType = type, BountyQuestTarget = target, SpecificEnemyType = enemy, SpecificRegionId = region };
        var (gems, wolves, elsewhere, any) = (
            Quest(BountyQuestType.SpendGems, 500), Quest(BountyQuestType.DefeatMonsters, 5, EnemyType.Wolf),
            Quest(BountyQuestType.DefeatMonsters, 5, region: "elsewhere"), Quest(BountyQuestType.DefeatMonsters, 5));
        stage.Guild.personalBountyQuests!.personalBountyQuests = [gems, wolves, elsewhere, any];

        ST.CurrencyManager.AddAmount(CurrencyType.Gem, 5000);
        ST.CurrencyManager.RemoveAmount(CurrencyType.Gem, 2400);
        ST.CurrencyManager.RemoveAmount(CurrencyType.Gem, 100);
        foreach (var type in new[] { EnemyType.Wolf, EnemyType.Bud })
        {
            var enemy = Playing.AddEnemy(new(5, 0, 5));
            enemy.type = type;
            enemy.DieInstantly();
        }
        stage.World.Pass(1.5);

        Assert.Equal([500u, 1u, 0u, 2u], new[] { gems, wolves, elsewhere, any }.Select(quest => quest.BountyQuestProgress));
        Assert.Equal(1, stage.Feed.Split("Bounty completed: Spend 500 gems").Length - 1);
    }

    private static void SetGuildBounty(GuildStage stage, BountyQuestType type, int target)
    {
        stage.World.Server.Economy.BountiesOf(stage.Id);
        stage.World.Server.Data.Run("DELETE FROM bounty WHERE number > 0");
        stage.World.Server.Data.Run("UPDATE bounty SET kind = $1, target = $2, enemy = NULL, region = NULL, profession = NULL", (int)type, target);
        stage.Server.SendViewGuildBounties();
        stage.World.Until(() => stage.Guild.GetGuildBounties()?.Bounties.Count == 1);
    }
}
