using System.Numerics;

namespace Game.Tests;

/// <summary>Tests guild raids against the real server, from the first request to the return.</summary>
public sealed class GuildRaidTests
{
    /// <summary>The game and the server calculate the boss's health and the suggested hero power separately.</summary>
    [Fact]
    public void Server_and_game_calculate_the_same_boss()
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
    public void Raid_starts_once_and_can_be_started_after_an_error()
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

    /// <summary>The player can try again after ten seconds without an answer.</summary>
    [Fact]
    public void Raid_can_be_started_again_if_the_answer_is_lost()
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
    public void Raid_can_be_joined_again_after_entering_another_mode()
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
    public void Raid_fight_is_shared_and_ended_by_the_server(string ending, string title)
    {
        using var stage = new GuildStage();
        var hero = stage.Hub.player;
        string ben = stage.AddPlayer("Ben");
        var boss = Enter(stage);
        var raid = stage.Guild.GetActiveRaidStatus()!;
        Assert.Equal((raid.Boss.MaxHp, true), ((long)boss.stats.GetActualStatCapped(Stat.MaxHp), boss.bossDisabledForRaid));

        // Ben joins. He appears as a light in the arena, and each raider has a row in the panel.
        stage.Do(() => stage.World.Server.Raids.Accompany(stage.World.Server.Raids.Today(stage.Id)!, ben, 100, 6e7));
        var panel = Assert.Single(Scene.FindAll<InRaidPanel>());
        stage.World.Until(() => panel.members.Count == 2);
        Assert.Equal([ben, stage.OwnId], panel.members.Select(member => member.playerId).OrderBy(id => id == stage.OwnId));
        Assert.Equal("Ben", Assert.Single(Scene.FindAll<PlayerWispController>()).playerName.Text);

        // The hero's hits are sent to the server and don't reduce the health of the local boss.
        stage.World.Pass(4);
        Assert.Equal((false, true), (boss.bossDisabledForRaid, boss.engaged));
        // The boss's hits are weaker because the hero is a beginner.
        Assert.InRange(boss.localDamage, 0.001f, 0.999f);
        float before = boss.stats.GetActualStatCapped(Stat.CurrentHp);
        boss.TakeDamage(1000);
        Assert.Equal(before, boss.stats.GetActualStatCapped(Stat.CurrentHp));
        stage.World.Until(() => DamageOf(stage) > 0);

        if (ending == "win")
            stage.World.Server.Data.Run("UPDATE raid SET hp = 1");
        else if (ending == "death")
        {
            ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(2);
            hero.InstantDeath();
        }
        else if (ending == "time")
            stage.World.Say("time add 00:01:05");
        else
            stage.Server.SendGuildDisband();
        if (ending == "win")
            boss.TakeDamage(1000);

        stage.World.Until(() => Scene.FindAll<RaidEndUIController>().Any());
        var end = Assert.Single(Scene.FindAll<RaidEndUIController>());
        Assert.Equal(title, end.mainTitle.Text);
        Assert.Equal(ending != "disband", end.damageDone.Object.Active);
        Assert.Equal(ending == "death", end.description.Text.Contains(ST.Text($"boss_advice_{boss.type}"), StringComparison.Ordinal));
        // The panel includes the damage of the last hit.
        if (ending == "win")
            Assert.EndsWith($" {DamageOf(stage)}", panel.members.Single(member => member.playerId == stage.OwnId).playerDamageDone.Text);
        stage.World.Pass(1);

        // Flames in the arena can still kill the hero after the end.
        if (ending == "disband")
            hero.InstantDeath();
        TestInput.Click(end.leaveButton.Object);
        stage.World.Pass(0.1);
        Assert.Empty(Scene.FindAll<PlayerWispController>());
        Assert.False(panel.Alive() || boss.Alive());
        stage.World.Until(() => stage.Hub.gameMode == GameMode.OpenWorld);
        stage.World.Until(() => !hero.IsDead);
    }

    private static long DamageOf(GuildStage stage) =>
        stage.World.Server.Data.First("SELECT damage FROM raider WHERE player = $1", row => row.GetInt64(0), stage.OwnId);

    [Fact]
    public void Raid_won_by_others_while_the_arena_loads_is_a_victory()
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
        // A menu window that opens at the same time pauses the game. It is covered by the result, so it can't be closed first.
        Time.Stopped.Set(this, true);
        stage.World.Pass(1);
        Assert.True(end.canvasGroup.Interactable);
        Time.Stopped.Set(this, false);
        stage.World.Pass(3);
        Assert.True(Assert.Single(Scene.FindAll<EnemyBoss>()).bossDisabledForRaid);
    }

    /// <summary>Summoned enemies have the boss's level, but the hero has only a minute, and may have joined a raid of much stronger members.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(11)]
    public void Enemies_summoned_by_the_boss_can_be_defeated(uint level)
    {
        using var stage = new GuildStage();
        stage.Do(() => stage.World.Server.Guilds.Set(stage.Id, "highest_raid", level));
        var boss = Enter(stage, level);
        stage.World.Pass(4);
        boss.TakeDamage(1_000_000);
        stage.World.Until(() => stage.Guild.GetActiveRaidStatus()!.PlayerStats[stage.OwnId].TotalDamage > 0);
        ST.EnemyManager.LoadEnemyPrefabList([EnemyType.Skeleton]).Forget();
        stage.World.Pass(0.1);
        var summoned = ST.EnemyManager.InstantiateEnemy(EnemyType.Skeleton, default, Quaternion.Identity, null, boss.level, isSummoned: true);
        stage.World.Pass(0.1);

        // At most the damage dealt so far. Rounding may add a little.
        Assert.InRange(summoned.stats.GetActualStatCapped(Stat.MaxHp), 1, 1_000_001);
        Assert.InRange(summoned.GetDamage(), 1, stage.Hub.player.stats.GetActualStatCapped(Stat.MaxHp) / 2);
    }

    /// <summary>Starts a raid, takes the hero into the arena and returns the boss.</summary>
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
