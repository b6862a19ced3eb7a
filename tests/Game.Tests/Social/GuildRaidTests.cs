using System.Numerics;

namespace Game.Tests;

/// <summary>The guild's raid from the first request to the way home, against the real server.</summary>
public sealed class GuildRaidTests
{
    /// <summary>Every member's game derives the boss from the level; the server must know the same figures.</summary>
    [Fact]
    public void Server_and_game_agree_on_the_boss()
    {
        using var stage = new GuildStage();
        var rules = stage.World.Server.Content.Raids.Value;
        for (int level = 1; level <= 100; level++)
        {
            Assert.Equal(1, rules.BossHp((uint)level, 18) / (GameProgressConfig.GuildSettings.BossCalculator.GetBossHealth(level) / 2), 0.0001);
            Assert.Equal(GameProgressConfig.GuildSettings.BossCalculator.GetSuggestedPower(level), rules.PowerFor((uint)level), 0.01);
        }
    }

    [Fact]
    public void A_raid_is_started_once_and_a_refusal_frees_the_button()
    {
        using var stage = new GuildStage();
        int started = 0;
        stage.Guild.OnGuildRaidStartSuccessReceived += () => started++;

        stage.Guild.StartGuildRaid(2);
        stage.World.Until(() => OnlineWorld.TopPopUp is not null);
        Assert.StartsWith("Failed to start raid.<br>Error: ", OnlineWorld.TopPopUp!.message.Text);
        stage.Guild.StartGuildRaid(1);
        stage.Guild.StartGuildRaid(1);
        stage.World.Until(() => started == 1);

        Assert.Equal((1u, false), (stage.Guild.GetActiveRaidStatus()!.Level, stage.Guild.GetActiveRaidInfo().IsExpired));
        Assert.Contains("A guild raid has begun.", stage.Feed);
    }

    /// <summary>Without an answer the button works again after ten seconds, also while the game stands still.</summary>
    [Fact]
    public void A_lost_request_locks_nothing()
    {
        using var stage = new GuildStage();
        stage.World.Server.Faults.Set("server", "mute", "StartGuildRaid");
        stage.Guild.StartGuildRaid(1);
        stage.World.Until(() => stage.Guild.GetActiveRaidStatus() is not null);
        string first = stage.World.Server.Data.First("SELECT id FROM raid", row => row.GetString(0))!;
        stage.World.Server.Data.Run("DELETE FROM raid");
        stage.World.Server.Faults.Clear();
        int answers = 0;
        stage.Server.OnStartGuildRaidSuccess += _ => answers++;

        stage.Guild.StartGuildRaid(1);
        stage.World.Pass(9);
        Assert.Equal(0, answers);
        stage.World.Pass(1.5);
        stage.Guild.StartGuildRaid(1);
        stage.World.Until(() => answers == 1);
        Assert.Equal(first, stage.Guild.GetActiveRaidStatus()!.Id);
    }

    [Fact]
    public void Who_has_gone_elsewhere_before_the_answer_may_join_again()
    {
        using var stage = new GuildStage();
        bool isOut = false;
        stage.Server.OnRemovedFromGuildRaid += _ => isOut = true;
        stage.Guild.StartGuildRaid(1);
        stage.World.Until(() => stage.Guild.GetActiveRaidStatus() is not null);
        stage.Guild.JoinGuildRaidServer();
        stage.Hub.gameMode = GameMode.EternalRift;
        stage.World.Until(() => isOut);

        stage.Hub.gameMode = GameMode.OpenWorld;
        stage.Guild.JoinGuildRaidServer();
        stage.World.Until(() => stage.Hub.gameMode == GameMode.ClanRaid);
    }

    [Theory]
    [InlineData("win", "Victory")]
    [InlineData("death", "Defeat")]
    [InlineData("time", "Time is up")]
    [InlineData("disband", "Time is up")]
    public void The_fight_is_shared_and_ends_as_the_server_says(string how, string title)
    {
        using var stage = new GuildStage();
        var hero = stage.Hub.player;
        string ben = stage.AddPlayer("Ben");
        var boss = Enter(stage);
        var raid = stage.Guild.GetActiveRaidStatus()!;
        Assert.Equal((raid.Boss.MaxHp, true), ((long)boss.stats.GetActualStatCapped(Stat.MaxHp), boss.bossDisabledForRaid));

        // Ben joins: a light for him, a row for each.
        stage.Do(() => stage.World.Server.Raids.Accompany(stage.World.Server.Raids.Today(stage.Id)!, ben, 100, 6e7));
        var panel = Assert.Single(Scene.FindAll<InRaidPanel>());
        stage.World.Until(() => panel.members.Count == 2);
        Assert.Equal([ben, stage.Own], panel.members.Select(member => member.playerId).OrderBy(id => id == stage.Own));
        Assert.Equal("Ben", Assert.Single(Scene.FindAll<PlayerWispController>()).playerName.Text);

        // The hero's hits are reported, not taken from his own copy of the boss.
        stage.World.Pass(4);
        Assert.Equal((false, true), (boss.bossDisabledForRaid, boss.engaged));
        // A beginner among the strong bears some blows.
        Assert.InRange(boss.localBlows, 0.001f, 0.999f);
        float before = boss.stats.GetActualStatCapped(Stat.CurrentHp);
        boss.TakeDamage(1000);
        Assert.Equal(before, boss.stats.GetActualStatCapped(Stat.CurrentHp));
        stage.World.Until(() => DamageOf(stage) > 0);

        if (how == "win")
            stage.World.Server.Data.Run("UPDATE raid SET hp = 1");
        else if (how == "death")
        {
            ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(2);
            hero.InstantDeath();
        }
        else if (how == "time")
            stage.World.Say("time add 00:01:05");
        else
            stage.Server.SendGuildDisband();
        if (how == "win")
            boss.TakeDamage(1000);

        stage.World.Until(() => Scene.FindAll<RaidEndUIController>().Any());
        var end = Assert.Single(Scene.FindAll<RaidEndUIController>());
        Assert.Equal(title, end.mainTitle.Text);
        Assert.Equal(how != "disband", end.damageDone.Object.Active);
        Assert.Equal(how == "death", end.description.Text.Contains(ST.Text($"boss_advice_{boss.type}"), StringComparison.Ordinal));
        // With the last blow, unless that was Ben's.
        if (how == "win")
            Assert.EndsWith($" {DamageOf(stage)}", panel.members.Single(member => member.playerId == stage.Own).playerDamageDone.Text);
        stage.World.Pass(1);

        // Flames that still burn.
        if (how == "disband")
            hero.InstantDeath();
        TestInput.Click(end.leaveButton.Object);
        stage.World.Pass(0.1);
        Assert.Empty(Scene.FindAll<PlayerWispController>());
        Assert.False(panel.Alive() || boss.Alive());
        stage.World.Until(() => stage.Hub.gameMode == GameMode.OpenWorld);
        stage.World.Until(() => !hero.IsDead);
    }

    private static long DamageOf(GuildStage stage) =>
        stage.World.Server.Data.First("SELECT damage FROM raider WHERE player = $1", row => row.GetInt64(0), stage.Own);

    [Fact]
    public void A_raid_that_others_win_while_the_arena_loads_is_won()
    {
        using var stage = new GuildStage();
        string ben = stage.AddPlayer("Ben");
        stage.Guild.StartGuildRaid(1);
        stage.World.Until(() => stage.Guild.GetActiveRaidStatus() is not null);
        stage.Guild.JoinGuildRaidServer();
        stage.World.Until(() => stage.Hub.gameMode == GameMode.ClanRaid);
        Assert.Empty(Scene.FindAll<EnemyBoss>());

        stage.Do(() => stage.World.Server.Raids.Strike(stage.World.Server.Raids.Today(stage.Id)!, ben, 100, 1e12));

        stage.World.Until(() => Scene.FindAll<RaidEndUIController>().Any());
        var end = Assert.Single(Scene.FindAll<RaidEndUIController>());
        Assert.Equal("Victory", end.mainTitle.Text);
        // A page of the menu that came in the same moment stops the game, lies below, and can't be closed before.
        Time.Stopped.Set(this, true);
        stage.World.Pass(1);
        Assert.True(end.canvasGroup.Interactable);
        Time.Stopped.Set(this, false);
        stage.World.Pass(3);
        Assert.True(Assert.Single(Scene.FindAll<EnemyBoss>()).bossDisabledForRaid);
    }

    /// <summary>They have the boss's level, and the raider has a minute. So has one whose friends have called a boss for themselves.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(11)]
    public void Whom_the_boss_calls_can_be_beaten(uint level)
    {
        using var stage = new GuildStage();
        stage.Do(() => stage.World.Server.Guilds.Set(stage.Id, "highest_raid", level));
        var boss = Enter(stage, level);
        stage.World.Pass(4);
        boss.TakeDamage(1_000_000);
        stage.World.Until(() => stage.Guild.GetActiveRaidStatus()!.PlayerStats[stage.Own].TotalDamage > 0);
        ST.EnemyManager.LoadEnemyPrefabList([EnemyType.Skeleton]).Forget();
        stage.World.Pass(0.1);
        var called = ST.EnemyManager.InstantiateEnemy(EnemyType.Skeleton, default, Quaternion.Identity, null, boss.level, isSummoned: true);
        stage.World.Pass(0.1);

        // At most the damage dealt so far. Rounding may add a little.
        Assert.InRange(called.stats.GetActualStatCapped(Stat.MaxHp), 1, 1_000_001);
        Assert.InRange(called.GetDamage(), 1, stage.Hub.player.stats.GetActualStatCapped(Stat.MaxHp) / 2);
    }

    /// <summary>Through the loading screen into the arena.</summary>
    private static EnemyBoss Enter(GuildStage stage, uint level = 1)
    {
        stage.Guild.StartGuildRaid(level);
        stage.World.Until(() => stage.Guild.GetActiveRaidStatus() is not null);
        stage.Guild.JoinGuildRaidServer();
        stage.World.Until(() => Scene.FindAll<InRaidPanel>().Any());
        stage.World.Pass(0.2);
        return Assert.Single(Scene.FindAll<EnemyBoss>());
    }
}
