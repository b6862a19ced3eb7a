using static Game.GameProgressConfig;

namespace Game.Tests;

public class GameProgressConfigTests
{
    private readonly GameplayManager hub = TestGame.Start();

    [Theory]
    [InlineData(-5, 561.8f)]
    [InlineData(0, 561.8f)]
    [InlineData(1, 600)]
    [InlineData(2, 640.8f)]
    [InlineData(100, 404_300)]
    [InlineData(199, 2.7243e8f)]
    [InlineData(200, 3.0114e8f)]
    [InlineData(250, 4.4662e8f)]
    public void Each_level_requires_more_experience(int level, float expected) =>
        Assert.Equal(1, CalculateRequiredXPForNextLevel(level) / expected, 3);

    [Theory]
    [InlineData(RewardingContentType.Boss, 50, 40, 1500)]
    [InlineData(RewardingContentType.NormalMob, 50, 40, 2)]
    [InlineData(RewardingContentType.NormalMob, 50, 53, 40)]
    [InlineData(RewardingContentType.NormalMob, 50, 56, 50)]
    [InlineData(RewardingContentType.Quest, 1, 1, 1060)]
    [InlineData(RewardingContentType.Quest, 200, 200, 2120)] // a mastery level; the hero himself has level 1
    public void Experience_depends_on_the_level_difference(RewardingContentType type, int playerLevel, int contentLevel, int expected)
    {
        Assert.Equal(expected, CalculateXPReward(playerLevel, contentLevel, type, 0, 1));
        Assert.Equal((int)(expected * 1.6f), CalculateMasteryXPReward(playerLevel, 1, contentLevel, type, 0, 1));
    }

    [Fact]
    public void World_number_raises_experience_only_in_the_open_world()
    {
        Assert.Equal(22, GetGlobalXpMultiplier(7));
        Assert.Equal(25 * 5 * 1.5f, CalculateXPReward(1, 1, RewardingContentType.NormalMob, 50, 2), 0.5f);
        hub.gameMode = GameMode.EternalRift;
        Assert.Equal(1, GetGlobalXpMultiplier(3));
        Assert.Equal(2, GetWorldLevelGoldMultiplier(3));
    }

    [Theory]
    [InlineData(GameMode.OpenWorld, EnemyGenericType.NormalMob, 0, 27.5f)]
    [InlineData(GameMode.OpenWorld, EnemyGenericType.NormalMob, 5, 56)]
    [InlineData(GameMode.OpenWorld, EnemyGenericType.BossMob, 70, 18_731_504)]
    [InlineData(GameMode.ProvingGrounds, EnemyGenericType.EliteMob, 5, 141.5f)] // (189 + 1) × 1.25 × 0.6
    public void Enemy_health_depends_on_level_type_and_game_mode(GameMode mode, EnemyGenericType type, int level, float expected)
    {
        hub.gameMode = mode;
        Assert.Equal(1, CalculateMobHp(type, level) / expected, 5);
    }

    [Theory]
    [InlineData(15, 6, 0.5f)]
    [InlineData(20, 3.6f, 0.5f)]
    [InlineData(60, 6, 1)]
    [InlineData(250, 6, 3)]
    public void Enemy_health_depends_on_the_rift_level(int riftLevel, float bossFactor, float factor)
    {
        float mob = CalculateMobHp(EnemyGenericType.NormalMob, 80) + 1, boss = CalculateMobHp(EnemyGenericType.BossMob, 80) + 1;
        hub.gameMode = GameMode.EternalRift;
        hub.eternalRiftController.activeRiftData = new() { activeLevel = riftLevel };
        Assert.Equal(1, (CalculateMobHp(EnemyGenericType.NormalMob, 80) + 1) / (mob * factor), 5);
        Assert.Equal(1, (CalculateMobHp(EnemyGenericType.BossMob, 80) + 1) / ((boss * bossFactor + 7500 * riftLevel * 0.95f) * factor), 5);
    }

    [Fact]
    public void Labyrinth_boss_health_depends_only_on_the_labyrinth_level()
    {
        hub.gameMode = GameMode.Labyrinth;
        hub.labyrinthController.activeLabyrinthLevel = 10;
        Assert.Equal(1e14f, CalculateMobHp(EnemyGenericType.BossMob, 2000));
    }

    [Theory]
    [InlineData(10, 100, false, 479.4f)] // with a bonus of 30%, rounded to a multiple of 5, plus 2%
    [InlineData(10, 100, true, 103_500.8f)] // limited to 10% of what the hero's next level requires, plus 28%, doubled
    [InlineData(10, 200, true, 25_875.2f)]
    [InlineData(10, 225, true, 19_406.4f)]
    public void Rift_experience_depends_on_rift_and_hero_level(int riftLevel, int playerLevel, bool heroic, float expected)
    {
        hub.playerLevelController.playerLevel = 100;
        Assert.Equal(1, GetEternalRiftXpReward(riftLevel, playerLevel, heroic) / expected, 3);
    }

    [Theory]
    [InlineData(24, false, 25)]
    [InlineData(24, true, 50)]
    [InlineData(25, false, 27)]
    [InlineData(100, false, 114)]
    [InlineData(200, false, 772)]
    [InlineData(900, true, 2000)]
    public void Power_cores_depend_on_the_rift_level(int level, bool heroic, int expected) =>
        Assert.Equal(expected, GetEternalRiftPowerCoreDropAmountForLevel(level, heroic));

    [Theory]
    [InlineData(GameMode.OpenWorld, 3, false, 70)]
    [InlineData(GameMode.EternalRift, 200, true, 8)] // 2.5 + 5
    [InlineData(GameMode.Labyrinth, 4, false, 23)]
    [InlineData(GameMode.BossTower, 20, false, 35)]
    [InlineData(GameMode.ClanRaid, 20, false, 0)]
    public void Relic_experience_depends_on_the_game_mode(GameMode mode, int level, bool heroic, int expected)
    {
        Assert.Equal(expected, CalculateRelicXp(mode, level, heroic));
        ZavikIAPManager.isInitialized = ZavikIAPManager.IsHeroPassActive = ZavikIAPManager.IsHeroPassPlusActive = true;
        int boosted = CalculateRelicXp(mode, level, heroic);
        ZavikIAPManager.IsHeroPassActive = ZavikIAPManager.IsHeroPassPlusActive = false;
        Assert.Equal(expected * 1.75f, boosted, 1f);
    }

    [Theory]
    [InlineData(ItemRank.Basic, 1, 101)]
    [InlineData(ItemRank.Epic, 10, 520)]
    [InlineData(ItemRank.Eternal, 1, 2915)]
    public void Mount_power_depends_on_rank_and_level(ItemRank rank, int level, int expected) =>
        Assert.Equal(expected, CalculateMountPower(new(level, rank), 100));

    [Fact]
    public void Building_power_depends_on_level() =>
        Assert.Equal([0, 100, 114], new[] { 0, 1, 2 }.Select(level => CalculateBuildingPower(new(WorldBuildingType.Mine) { level = level })));
}
