namespace Game.Tests;

public class PlayerLevelTests
{
    private readonly GameplayManager hub = TestGame.Start();
    private readonly PlayerLevelController level;
    private readonly CharStats stats;
    private readonly List<string> events = [];

    public PlayerLevelTests()
    {
        stats = TestGame.AddHero(hub).stats;
        level = hub.playerLevelController;
        level.OnPlayerGainXp += amount => events.Add($"xp {amount}");
        level.OnPlayerLevelUp += reached => events.Add($"level {reached}");
    }

    [Fact]
    public void Experience_can_raise_several_levels_at_once()
    {
        Assert.True(level.GainXp(2000));
        Assert.Equal(["xp 2000", "level 2", "level 3", "level 4"], events);
        // Simulates a restart.
        ST.SaveManager.GetCombinedPlayerSaveDataJson();
        level.LoadLevelData();
        Assert.Equal(74.8f, level.currentXp, 0.1f);
        Assert.Equal((30, 9), (stats.GetUnCappedStat(Stat.MaxHp), stats.GetUnCappedStat(Stat.AllDamage)));
    }

    [Fact]
    public void Hero_gains_no_experience_at_the_maximum_level()
    {
        level.playerLevel = 249;
        level.GainXp(5e9f);
        Assert.Equal((250, 0), (level.playerLevel, level.currentXp));
        events.Clear();
        Assert.False(level.GainXp(1000));
        Assert.Empty(events);
    }

    [Fact]
    public void Labyrinth_multiplies_experience()
    {
        hub.gameMode = GameMode.Labyrinth;
        hub.labyrinthController.activeLabyrinthLevel = 2;
        level.GainXp(100);
        Assert.Equal(["xp 300"], events);
    }

    [Fact]
    public void Level_and_shrine_bonuses_are_applied_only_once()
    {
        var shrines = ST.SaveManager.playerWorldData.CollectedShrines;
        shrines["a"] = ShrineType.Power;
        shrines["b"] = ShrineType.Power;
        shrines["c"] = ShrineType.MasteryPoint;
        level.playerLevel = 11;
        GameLoop.Step(0.02);
        level.OnShrineUpdate();
        level.UpdateLevelRewardStats();
        Assert.Equal((200, 46, 4), (
            stats.GetUnCappedStat(Stat.MaxHp), stats.GetUnCappedStat(Stat.AllDamage), stats.GetUnCappedStat(Stat.HpRegen)));

        shrines.Clear();
        level.OnShrineUpdate();
        Assert.Equal(100, stats.GetUnCappedStat(Stat.MaxHp));
    }
}
