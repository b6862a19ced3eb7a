using static Game.GameProgressConfig;
using Affix = Game.AffixController.AffixType;

namespace Game.Tests;

public class ModeBalanceTests
{
    [Theory]
    [InlineData(1, Affix.ChokingClouds)]
    [InlineData(99, Affix.Spikes)]
    [InlineData(100, Affix.Fortified, Affix.ChokingClouds)]
    [InlineData(250, Affix.ShadesOfVengeance, Affix.ChokingClouds, Affix.LightningStrikes)]
    public void Rift_affixes_depend_only_on_the_level(int level, params Affix[] expected) =>
        Assert.Equal(expected, EternalRiftSettings.GetEternalRiftAffixesForLevel(level));

    [Theory]
    [InlineData(1, Affix.ChokingClouds)]
    [InlineData(9, Affix.Spikes)]
    [InlineData(10, Affix.Fortified, Affix.ChallengersBurden)]
    [InlineData(11, Affix.Spikes, Affix.SawBlades)]
    public void Raid_affixes_depend_only_on_the_level(int level, params Affix[] expected) =>
        Assert.Equal(expected, GuildSettings.BossCalculator.GetAffixesForLevel(level));

    [Theory]
    [InlineData("2024-01-01T23:00:00", 5, Affix.ShadesOfVengeance)]
    [InlineData("2024-01-01T23:00:00", 9, Affix.LightningStrikes, Affix.ShadesOfVengeance)]
    [InlineData("2024-01-02T00:00:00", 9, Affix.ShadesOfVengeance, Affix.ChallengersBurden)]
    public void Labyrinth_affixes_depend_on_server_date_and_level(string time, int level, params Affix[] expected)
    {
        ZavikTimeManager.ServerTime = DateTime.Parse(time);
        Assert.Equal(expected, LabyrinthSettings.GetAffixesForLevel(level));
        Assert.Null(LabyrinthSettings.GetAffixesForLevel(4));
    }

    [Fact]
    public void Labyrinth_rewards_grow_with_the_level()
    {
        var reward = LabyrinthSettings.GetLabyrinthReward(isBig: true, 1, 0.3f)!;
        Assert.Equal((CurrencyType.PowerCore, 10), (reward.currencyType, reward.amount));
        Assert.Equal(28, LabyrinthSettings.GetLabyrinthReward(isBig: true, 4, 0.3f)!.amount);
        Assert.Null(LabyrinthSettings.GetLabyrinthReward(isBig: true, 4, 0.31f));
        Assert.Equal(10, LabyrinthSettings.bigRewards[^1].amount);
    }

    [Theory]
    [InlineData(49, 98, 80, 0.0055f)]
    [InlineData(50, 100, 100, 0.0085f)]
    [InlineData(151, 300, 300, 0.0145f)]
    [InlineData(250, 333, 500, 0.0205f)]
    [InlineData(1250, 525, 750, 0.08f)]
    public void Rift_rewards_grow_with_the_level(int level, int dust, float goldPercent, float uniqueChance)
    {
        Assert.Equal(dust, EternalRiftSettings.GetForgingDustRewardForLevel(level, heroic: false));
        Assert.Equal(dust * 2, EternalRiftSettings.GetForgingDustRewardForLevel(level, heroic: true));
        Assert.Equal(goldPercent, EternalRiftSettings.GetGoldBoostPercentForLevel(level, heroic: false));
        Assert.Equal(uniqueChance, EternalRiftSettings.GetUniqueDropChanceFor(level), 6);
    }

    [Theory]
    [InlineData(1, 100, 9e6 * 18 * 60)]
    [InlineData(20, 1300, 1e10 * 18 * 60)]
    [InlineData(21, 1384, 1.065e10 * 18 * 60)]
    public void Raid_bosses_continue_to_grow_after_the_end_of_the_table(int raidLevel, int bossLevel, double health)
    {
        Assert.Equal(bossLevel, GuildSettings.BossCalculator.GetBossLevel(raidLevel));
        Assert.Equal(1, GuildSettings.BossCalculator.GetBossHealth(raidLevel) / health, 5);
    }
}
