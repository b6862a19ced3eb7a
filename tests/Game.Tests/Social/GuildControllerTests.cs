namespace Game.Tests;

/// <summary>The game's picture of the guild, with the real server on the other side.</summary>
public sealed class GuildControllerTests
{
    [Fact]
    public void A_founded_guild_is_known_makes_stronger_and_goes_again()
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
    public void Who_is_sent_away_reads_so()
    {
        using var stage = new GuildStage();
        stage.Do(() => stage.World.Server.Sessions.Send(stage.Own, PacketType.LeaveGuild));
        Assert.Contains("You were removed from the guild.", stage.Feed);
    }

    /// <summary>A level counts for a hero of three times that level; several changes in a frame count once.</summary>
    [Theory]
    [InlineData(10, 29, 4)]
    [InlineData(10, 30, 4)]
    [InlineData(11, 33, 6)]
    [InlineData(50, 29, 4)]
    [InlineData(60, 200, 20)]
    public void Growth_needs_guild_and_hero(uint guildLevel, int heroLevel, float damage)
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
    public void Members_come_speak_rise_and_go()
    {
        using var stage = new GuildStage();
        var heard = new List<string?>();
        stage.Guild.OnNewGuildMessage += message => heard.Add(message.Message);
        string ben = stage.AddPlayer("Ben");
        Assert.Equal(("Ben", 2), (stage.Guild.GetGuildMemberData(ben)!.PlayerName, stage.Guild.GetGuildMemberCount()));
        Assert.Contains("Ben has joined the guild.", stage.Feed);

        stage.Do(() => stage.World.Server.Chat.Say(stage.Id, ben, "<size=400>Boo</size>"));
        Assert.Contains("[Ben]: " + RichText.Literal("<size=400>Boo</size>"), stage.Feed);
        stage.Guild.inChatMenu = true;
        stage.Do(() => stage.World.Server.Chat.Say(stage.Id, ben, "Quiet"));
        Assert.DoesNotContain("Quiet", stage.Feed);
        Assert.Equal(["<size=400>Boo</size>", "Quiet"], heard);

        stage.Server.SendGuildChangeMemberRank(ben, PlayerGuildRank.Officer);
        stage.World.Until(() => stage.Feed.Contains("Ben is now an officer."));
        Assert.Equal(PlayerGuildRank.Officer, stage.Guild.GetPlayerGuildData()!.GuildMembers.Find(member => member.PlayerId == ben)!.Guild!.GuildRank);

        // The answer to the guild's screen never replaces the chat that was heard.
        var before = stage.Guild.GetPlayerGuildData();
        stage.Server.SendGuildMenu();
        stage.World.Until(() => stage.Guild.GetPlayerGuildData() != before);
        Assert.Equal(2, stage.Guild.GetPlayerGuildData()!.GuildLastChatMessages.Count);
        stage.Server.SendKickGuildMember(ben);
        stage.World.Until(() => !stage.Guild.IsMemberExists(ben));

        // A boost has the members read anew: who is gone stays gone.
        string cleo = stage.AddPlayer("Cleo");
        var end = ZavikTimeManager.ServerTime.AddDays(7);
        stage.Do(() => stage.World.Server.Guilds.Tell(stage.Id, PacketType.GuildBoosted, new GuildBoostedData { GuildBoostEndDate = end }));
        Assert.True(stage.Guild.IsGuildBoostActive());
        Assert.Equal((true, false), (stage.Guild.IsMemberExists(cleo), stage.Guild.IsMemberExists(ben)));
    }

    /// <summary>What happened while the line was down comes with the next status alone.</summary>
    [Fact]
    public void A_new_status_brings_members_and_the_loss_of_the_guild()
    {
        using var stage = new GuildStage();
        string ben = stage.AddPlayer("Ben");
        stage.Guild.RemoveGuildMemberData(ben);
        stage.Do(() => stage.World.Server.Sessions.SendStatus(stage.Own));
        Assert.Same(stage.Guild.GetGuildMemberData(ben), stage.Guild.GetPlayerGuildData()!.GuildMembers[1]);
        float damage = stage.Hub.player.stats.GetUnCappedStat(Stat.AllDamage);

        // The guild has grown, too.
        stage.Do(() =>
        {
            stage.World.Server.Guilds.Set(stage.Id, "level", 11);
            stage.World.Server.Sessions.SendStatus(stage.Own);
        });
        Assert.Equal(damage + 4, stage.Hub.player.stats.GetUnCappedStat(Stat.AllDamage));

        stage.Do(() =>
        {
            stage.World.Server.Data.Run("DELETE FROM member WHERE player = $1", stage.Own);
            stage.World.Server.Sessions.SendStatus(stage.Own);
        });

        Assert.Equal(
            (false, 0, damage - 2), (stage.Guild.IsPlayerInGuild(), stage.Guild.GetGuildMemberCount(), stage.Hub.player.stats.GetUnCappedStat(Stat.AllDamage)));
    }

    /// <summary>The answer is lost; he waits, tries the same or another name, or the line breaks. Then the guild is his, and paid once.</summary>
    [Theory]
    [InlineData("waits")]
    [InlineData("Night Owls")]
    [InlineData("Day Larks")]
    [InlineData("reconnects")]
    public void A_guild_whose_answer_was_lost_is_shown_and_paid_once(string then)
    {
        using var stage = new GuildStage(isFounded: false);
        var faults = stage.World.Server.Faults;
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 65_000, true);
        faults.Set("server", "mute", "CreateGuild");
        Found("Night Owls");
        stage.World.Until(() => stage.World.Server.Guilds.MemberOf(stage.Own) is not null);
        stage.World.Pass(1);
        Assert.Equal((false, 65_000L), (stage.Guild.IsPlayerInGuild(), ST.CurrencyManager.GetAmount(CurrencyType.Gem)));
        faults.Clear();
        if (then == "reconnects")
            stage.Server.GetWebSocket()!.Abort();
        else if (then != "waits")
            Found(then);

        stage.World.Until(stage.Guild.IsPlayerInGuild);
        stage.World.Pass(12);
        Assert.Equal((true, "Night Owls", 45_000L), (
            stage.Guild.IsGuildLeader(), stage.Guild.GetPlayerGuildData()!.GuildName, ST.CurrencyManager.GetAmount(CurrencyType.Gem)));

        void Found(string name) => stage.Guild.Found(name, "OWL", "", 0, 0, IngameLanguage.English);
    }

    [Fact]
    public void A_contribution_is_paid_when_the_server_has_taken_it()
    {
        using var stage = new GuildStage();
        var wallet = ST.CurrencyManager;
        wallet.AddAmount(CurrencyType.Gold, 25_000);
        (long gold, long bonds) = (wallet.GetAmount(CurrencyType.Gold), wallet.GetAmount(CurrencyType.ClanBond));

        int answers = 0;
        stage.Server.OnSendGuildContributionSuccess += _ => answers++;
        stage.Server.OnError += _ => answers++;

        for (int i = 1; i <= 6; i++)
        {
            stage.Server.SendGuildContribution(CurrencyType.Gold);
            stage.World.Until(() => answers == i);
            wallet.AddAmount(CurrencyType.Gold, 25_000);
        }
        stage.World.Pass(0.1);

        Assert.Equal(bonds + 5 * 15, wallet.GetAmount(CurrencyType.ClanBond));
        Assert.Equal(gold + 25_000, wallet.GetAmount(CurrencyType.Gold));
        Assert.Equal((50u, 50u), (stage.Guild.GetPlayerGuildData()!.GuildProgress.Xp, stage.Guild.GetGuildMemberData(stage.Own)!.Guild!.GuildContributedXp));
    }

    /// <summary>The game was killed before the answer came, or the line was down: the day's share is used up on the server.</summary>
    [Fact]
    public void A_contribution_whose_answer_was_lost_is_settled_once_it_is_read_of()
    {
        using var stage = new GuildStage();
        var wallet = ST.CurrencyManager;
        wallet.AddAmount(CurrencyType.Gold, 60_000);
        Read();
        Assert.Equal((60_000, 0), (wallet.GetAmount(CurrencyType.Gold), wallet.GetAmount(CurrencyType.ClanBond)));

        // He can pay for two of three.
        for (int i = 0; i < 3; i++)
            stage.Do(() => stage.World.Server.Economy.Contribute(stage.World.Server.Guilds.MemberOf(stage.Own)!, CurrencyType.Gold));
        Read();
        Read();
        Assert.Equal((10_000, 30), (wallet.GetAmount(CurrencyType.Gold), wallet.GetAmount(CurrencyType.ClanBond)));
        wallet.AddAmount(CurrencyType.Gold, 20_000);
        Read();
        Read();
        Assert.Equal((5_000, 45), (wallet.GetAmount(CurrencyType.Gold), wallet.GetAmount(CurrencyType.ClanBond)));

        void Read()
        {
            bool isRead = false;
            stage.Server.OnViewGuildContribution += _ => isRead = true;
            stage.Server.SendViewGuildContribution();
            stage.World.Until(() => isRead);
        }
    }

    [Fact]
    public void Kills_reach_the_guilds_bounty_in_batches()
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

        // Nobody asks for gems today.
        stage.Guild.TryProgressGuildBounty(BountyQuestType.SpendGems, 500, null);
        stage.World.Pass(3);
        Assert.Equal(2, Progress());
    }

    /// <summary>The first ones are there as soon as he has a guild, before he has looked at them.</summary>
    [Fact]
    public void A_new_day_brings_new_bounties()
    {
        using var stage = new GuildStage();
        stage.World.Until(() => stage.Guild.GetGuildBounties() is not null);
        uint day = stage.Guild.GetGuildBounties()!.BountyPeriod;
        var own = stage.Guild.personalBountyQuests;
        stage.Guild.CheckForPersonalBounties();
        Assert.Same(own, stage.Guild.personalBountyQuests);

        stage.World.Say("time add 1.00:00:00");
        stage.World.Until(() => stage.Guild.GetGuildBounties()?.BountyPeriod == day + 1);
        // He plays on, and has not looked at them.
        Playing.AddEnemy(new(5, 0, 5)).DieInstantly();

        Assert.NotSame(own, stage.Guild.personalBountyQuests);
    }

    [Fact]
    public void Who_changes_his_guild_after_midnight_has_bounties_in_the_next()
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
    public void Higher_guilds_have_more_personal_bounties(uint level, int count)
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

    /// <summary>What an event and a bounty both name must be the same.</summary>
    [Fact]
    public void A_personal_bounty_counts_what_fits_and_tells_once()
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
