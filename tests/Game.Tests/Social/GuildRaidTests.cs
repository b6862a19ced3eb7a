using System.Numerics;

namespace Game.Tests;

/// <summary>Tests guild raids against the real server, from the first request to the return.</summary>
public sealed class GuildRaidTests
{
    /// <summary>The game and the server calculate the boss's health and the suggested hero power separately.</summary>
    [Fact]
    public void Server_and_game_calculate_the_same_boss()
    {
        using var fixture = new GuildFixture();
        var rules = fixture.Online.Server.Content.Raids.Value;
        for (int level = 1; level <= 100; level++)
        {
            Assert.Equal(1, rules.BossHp((uint)level, 18) / (GameProgressConfig.GuildSettings.BossCalculator.GetBossHealth(level) / 2), 0.0001);
            Assert.Equal(GameProgressConfig.GuildSettings.BossCalculator.GetSuggestedPower(level), rules.PowerFor((uint)level), 0.01);
        }
    }

    [Fact]
    public void Raid_starts_once_and_can_be_started_after_an_error()
    {
        using var fixture = new GuildFixture();
        int started = 0;
        fixture.Guild.OnGuildRaidStartSuccessReceived += () => started++;

        fixture.Guild.StartGuildRaid(2);
        fixture.Online.RunUntil(() => OnlineGame.TopPopUp is not null);
        Assert.StartsWith("The raid couldn't be started.<br>", OnlineGame.TopPopUp!.message.Text);
        fixture.Guild.StartGuildRaid(1);
        fixture.Guild.StartGuildRaid(1);
        fixture.Online.RunUntil(() => started == 1);

        Assert.Equal((1u, false), (fixture.Guild.GetActiveRaidStatus()!.Level, fixture.Guild.GetActiveRaidInfo().IsExpired));
        Assert.Contains("A guild raid has begun.", fixture.Feed);
    }

    /// <summary>The player can try again after ten seconds without an answer.</summary>
    [Fact]
    public void Raid_can_be_started_again_if_the_answer_is_lost()
    {
        using var fixture = new GuildFixture();
        fixture.Online.Server.Faults.Set("server", "mute", "StartGuildRaid");
        fixture.Guild.StartGuildRaid(1);
        fixture.Online.RunUntil(() => fixture.Guild.GetActiveRaidStatus() is not null);
        string first = fixture.Online.Server.Data.First("SELECT id FROM raid", row => row.GetString(0))!;
        fixture.Online.Server.Data.Run("DELETE FROM raid");
        fixture.Online.Server.Faults.Clear();
        int answers = 0;
        fixture.Server.OnStartGuildRaidSuccess += _ => answers++;

        fixture.Guild.StartGuildRaid(1);
        fixture.Online.Run(9);
        Assert.Equal(0, answers);
        fixture.Online.Run(1.5);
        fixture.Guild.StartGuildRaid(1);
        fixture.Online.RunUntil(() => answers == 1);
        Assert.Equal(first, fixture.Guild.GetActiveRaidStatus()!.Id);
    }

    [Fact]
    public void Raid_can_be_joined_again_after_entering_another_mode()
    {
        using var fixture = new GuildFixture();
        bool isOut = false;
        fixture.Server.OnRemovedFromGuildRaid += _ => isOut = true;
        fixture.Guild.StartGuildRaid(1);
        fixture.Online.RunUntil(() => fixture.Guild.GetActiveRaidStatus() is not null);
        fixture.Guild.JoinGuildRaidServer();
        fixture.Hub.gameMode = GameMode.EternalRift;
        fixture.Online.RunUntil(() => isOut);

        fixture.Hub.gameMode = GameMode.OpenWorld;
        fixture.Guild.JoinGuildRaidServer();
        fixture.Online.RunUntil(() => fixture.Hub.gameMode == GameMode.ClanRaid);
    }

    [Theory]
    [InlineData("win", "Victory")]
    [InlineData("death", "Defeat")]
    [InlineData("time", "Time is up")]
    [InlineData("disband", "Time is up")]
    public void Raid_fight_is_shared_and_ended_by_the_server(string ending, string title)
    {
        using var fixture = new GuildFixture();
        var hero = fixture.Hub.player;
        string ben = fixture.AddPlayer("Ben");
        var boss = Enter(fixture);
        var raid = fixture.Guild.GetActiveRaidStatus()!;
        Assert.Equal((raid.Boss.MaxHp, true), ((long)boss.stats.GetActualStatCapped(Stat.MaxHp), boss.bossDisabledForRaid));

        // Ben joins. He appears as a light in the arena, and each raider has a row in the panel.
        fixture.ChangeOnServer(() => fixture.Online.Server.Raids.Accompany(fixture.Online.Server.Raids.Today(fixture.GuildId)!, ben, 100, 6e7));
        var panel = Assert.Single(Scene.FindAll<InRaidPanel>());
        fixture.Online.RunUntil(() => panel.members.Count == 2);
        Assert.Equal([ben, fixture.PlayerId], panel.members.Select(member => member.playerId).OrderBy(id => id == fixture.PlayerId));
        Assert.Equal("Ben", Assert.Single(Scene.FindAll<PlayerWispController>()).playerName.Text);

        // The hero's hits are sent to the server and don't reduce the health of the local boss.
        fixture.Online.Run(4);
        Assert.Equal((false, true), (boss.bossDisabledForRaid, boss.engaged));
        // The boss's hits are weaker because the hero is a beginner.
        Assert.InRange(boss.localDamage, 0.001f, 0.999f);
        float before = boss.stats.GetActualStatCapped(Stat.CurrentHp);
        boss.TakeDamage(1000);
        Assert.Equal(before, boss.stats.GetActualStatCapped(Stat.CurrentHp));
        fixture.Online.RunUntil(() => DamageOf(fixture) > 0);

        if (ending == "win")
            fixture.Online.Server.Data.Run("UPDATE raid SET hp = 1");
        else if (ending == "death")
        {
            ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(2);
            hero.InstantDeath();
        }
        else if (ending == "time")
            fixture.Online.RunServerCommand("time add 00:01:05");
        else
            fixture.Server.SendGuildDisband();
        if (ending == "win")
            boss.TakeDamage(1000);

        fixture.Online.RunUntil(() => Scene.FindAll<RaidEndUIController>().Any());
        var end = Assert.Single(Scene.FindAll<RaidEndUIController>());
        Assert.Equal(title, end.mainTitle.Text);
        Assert.Equal(ending != "disband", end.damageDone.Object.Active);
        Assert.Equal(ending == "death", end.description.Text.Contains(ST.Text($"boss_advice_{boss.type}"), StringComparison.Ordinal));
        // The panel includes the damage of the last hit.
        if (ending == "win")
            Assert.EndsWith($" {DamageOf(fixture)}", panel.members.Single(member => member.playerId == fixture.PlayerId).playerDamageDone.Text);
        fixture.Online.Run(1);

        // Flames in the arena can still kill the hero after the end.
        if (ending == "disband")
            hero.InstantDeath();
        TestInput.Click(end.leaveButton.Object);
        fixture.Online.Run(0.1);
        Assert.Empty(Scene.FindAll<PlayerWispController>());
        Assert.False(panel.Alive() || boss.Alive());
        fixture.Online.RunUntil(() => fixture.Hub.gameMode == GameMode.OpenWorld);
        fixture.Online.RunUntil(() => !hero.IsDead);
    }

    private static long DamageOf(GuildFixture fixture) =>
        fixture.Online.Server.Data.First("SELECT damage FROM raider WHERE player = $1", row => row.GetInt64(0), fixture.PlayerId);

    [Fact]
    public void Raid_won_by_others_while_the_arena_loads_is_a_victory()
    {
        using var fixture = new GuildFixture();
        string ben = fixture.AddPlayer("Ben");
        fixture.Guild.StartGuildRaid(1);
        fixture.Online.RunUntil(() => fixture.Guild.GetActiveRaidStatus() is not null);
        fixture.Guild.JoinGuildRaidServer();
        fixture.Online.RunUntil(() => fixture.Hub.gameMode == GameMode.ClanRaid);
        Assert.Empty(Scene.FindAll<EnemyBoss>());

        fixture.ChangeOnServer(() => fixture.Online.Server.Raids.Strike(fixture.Online.Server.Raids.Today(fixture.GuildId)!, ben, 100, 1e12));

        fixture.Online.RunUntil(() => Scene.FindAll<RaidEndUIController>().Any());
        var end = Assert.Single(Scene.FindAll<RaidEndUIController>());
        Assert.Equal("Victory", end.mainTitle.Text);
        // A menu window that opens at the same time pauses the game. It is covered by the result, so it can't be closed first.
        Time.Stopped.Set(this, true);
        fixture.Online.Run(1);
        Assert.True(end.canvasGroup.Interactable);
        Time.Stopped.Set(this, false);
        fixture.Online.Run(3);
        Assert.True(Assert.Single(Scene.FindAll<EnemyBoss>()).bossDisabledForRaid);
    }

    [Fact]
    public void Boss_defeated_by_others_also_dies_for_a_dead_hero()
    {
        using var fixture = new GuildFixture();
        string ben = fixture.AddPlayer("Ben");
        var boss = Enter(fixture);
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(2);
        fixture.Hub.player.InstantDeath();

        fixture.ChangeOnServer(() => fixture.Online.Server.Raids.Strike(fixture.Online.Server.Raids.Today(fixture.GuildId)!, ben, 100, 1e12));

        fixture.Online.RunUntil(() => boss.IsDead);
    }

    /// <summary>If the server is slow, players click again. The second request is refused, because the first one has succeeded.</summary>
    [Fact]
    public void Second_request_to_start_or_join_the_raid_shows_no_error()
    {
        using var fixture = new GuildFixture();
        int refusedCount = 0;
        fixture.Server.OnError += _ => refusedCount++;

        AskTwice(() => fixture.Guild.StartGuildRaid(1));
        AskTwice(() => fixture.Guild.JoinGuildRaidServer());
        Assert.Equal((2, GameMode.ClanRaid), (refusedCount, fixture.Hub.gameMode));

        void AskTwice(Action ask)
        {
            int before = refusedCount;
            ask();
            // The server doesn't answer yet, because this updates only the game.
            TestInput.Wait(GameServerManager.AnswerLimit + 0.5);
            ask();
            fixture.Online.RunUntil(() => refusedCount > before);
            Assert.Null(OnlineGame.TopPopUp);
        }
    }

    /// <summary>The server corrects the game's clock every ten seconds.</summary>
    [Fact]
    public void Time_left_in_the_raid_never_counts_up()
    {
        using var fixture = new GuildFixture();
        Enter(fixture);
        var panel = Assert.Single(Scene.FindAll<InRaidPanel>());
        var shown = new List<string>();
        for (int frame = 0; frame < 300; frame++)
        {
            fixture.Online.Run(0.05);
            if (shown.Count == 0 || shown[^1] != panel.raidTimeLeft.Text)
                shown.Add(panel.raidTimeLeft.Text);
        }
        Assert.Distinct(shown);
    }

    [Fact]
    public void Time_left_in_the_raid_stands_still_while_the_connection_is_lost()
    {
        using var fixture = new GuildFixture();
        Enter(fixture);
        fixture.Online.Run(5);
        int before = fixture.Guild.GetTimeLeftInRaid();

        fixture.Server.GetWebSocket()!.Abort();
        fixture.Online.Run(0.3);
        fixture.Online.RunServerCommand("time add 00:00:10");
        fixture.Online.RunUntil(() => fixture.Server.ConnectedAndLoggedIn);
        fixture.Online.Run(0.1);

        Assert.InRange(fixture.Guild.GetTimeLeftInRaid(), before - 1, before);
    }

    /// <summary>Summoned enemies have the boss's level, but the hero has only a minute, and may have joined a raid of much stronger members.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(11)]
    public void Enemies_summoned_by_the_boss_can_be_defeated(uint level)
    {
        using var fixture = new GuildFixture();
        fixture.ChangeOnServer(() => fixture.Online.Server.Guilds.Set(fixture.GuildId, "highest_raid", level));
        var boss = Enter(fixture, level);
        fixture.Online.Run(4);
        boss.TakeDamage(1_000_000);
        fixture.Online.RunUntil(() => fixture.Guild.GetActiveRaidStatus()!.PlayerStats[fixture.PlayerId].TotalDamage > 0);
        ST.EnemyManager.LoadEnemyPrefabList([EnemyType.Skeleton]).Forget();
        fixture.Online.Run(0.1);
        var summoned = ST.EnemyManager.InstantiateEnemy(EnemyType.Skeleton, default, Quaternion.Identity, parent: null, boss.level, isSummoned: true);
        fixture.Online.Run(0.1);

        // The health is at most the damage dealt to the boss so far. Rounding may add a little.
        Assert.InRange(summoned.stats.GetActualStatCapped(Stat.MaxHp), 1, 1_000_001);
        Assert.InRange(summoned.GetDamage(), 1, fixture.Hub.player.stats.GetActualStatCapped(Stat.MaxHp) / 2);
    }

    /// <summary>Starts a raid, takes the hero into the arena and returns the boss.</summary>
    private static EnemyBoss Enter(GuildFixture fixture, uint level = 1)
    {
        fixture.Guild.StartGuildRaid(level);
        fixture.Online.RunUntil(() => fixture.Guild.GetActiveRaidStatus() is not null);
        fixture.Guild.JoinGuildRaidServer();
        fixture.Online.RunUntil(() => Scene.FindAll<InRaidPanel>().Any());
        fixture.Online.Run(0.2);
        return Assert.Single(Scene.FindAll<EnemyBoss>());
    }
}
