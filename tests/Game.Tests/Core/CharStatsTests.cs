namespace Game.Tests;

public class CharStatsTests
{
    private readonly List<(Stat Stat, float Old, float New)> changes = [];

    private CharStats CreateStats<T>() where T : QVActor, new()
    {
        GameLoop.Reset();
        SceneObject.Create("Managers").Add<ContentDatabase>();
        var actorObject = SceneObject.Create("Fighter");
        actorObject.Add<T>();
        var stats = actorObject.Add<CharStats>();
        stats.OnStatChange += (stat, old, current) => changes.Add((stat, old, current));
        return stats;
    }

    [Fact]
    public void Stats_stay_between_minimum_and_cap()
    {
        var stats = CreateStats<PlayerController>();
        Assert.All(Enum.GetValues<Stat>(), stat => Assert.Equal(0, stats.GetUnCappedStat(stat)));
        Assert.Equal((1, 0), (stats.GetActualStatCapped(Stat.MaxHp), stats.GetActualStatCapped(Stat.CurrentHp)));

        stats.SetStat(Stat.Armor, -2000);
        stats.SetStat(Stat.ExtraAttackTargets, -3);
        stats.SetStat(Stat.CriticalChance, 5000);
        stats.SetStat(Stat.Luck, 0.123456f);
        stats.SetStat(Stat.Dodge, 0.000004f);
        Assert.Equal((-2000, -1000), (stats.GetUnCappedStat(Stat.Armor), stats.GetActualStatCapped(Stat.Armor)));
        Assert.Equal(0, stats.GetActualStatCapped(Stat.ExtraAttackTargets));
        Assert.Equal(stats.GetStatCap(Stat.CriticalChance), stats.GetActualStatCapped(Stat.CriticalChance));
        Assert.Equal(0.123f, stats.GetUnCappedStat(Stat.Luck));
        Assert.Equal(0, stats.GetUnCappedStat(Stat.Dodge));

        float cap = stats.GetStatCap(Stat.MovementSpeed);
        stats.SetStat(Stat.MovementSpeedCapExceed, 10);
        Assert.Equal(cap + 10, stats.GetStatCap(Stat.MovementSpeed));
    }

    [Theory]
    [InlineData(100, 80, 150, 130)]
    [InlineData(150, 30, 40, 1)]
    public void Health_changes_with_max_health(float max, float current, float newMax, float expected)
    {
        var stats = CreateStats<PlayerController>();
        stats.SetStat(Stat.MaxHp, max);
        stats.SetStat(Stat.CurrentHp, current);
        stats.SetStat(Stat.MaxHp, newMax);
        Assert.Equal(expected, stats.GetActualStatCapped(Stat.CurrentHp));
    }

    [Theory]
    [InlineData(30, 0, 30)]
    [InlineData(30, 20, 50)]
    [InlineData(30, 200, 150)]
    [InlineData(0, 0, 0)]
    public void Unequipping_and_reequipping_items_does_not_heal(float current, float healedMeanwhile, float expected)
    {
        var stats = CreateStats<PlayerController>();
        stats.SetStat(Stat.MaxHp, 150);
        stats.SetStat(Stat.CurrentHp, current);
        stats.RemoveStat(Stat.MaxHp, 60);
        stats.RemoveStat(Stat.MaxHp, 50);
        stats.AddStat(Stat.CurrentHp, healedMeanwhile);
        stats.AddStat(Stat.MaxHp, 50);
        stats.AddStat(Stat.MaxHp, 60);
        Assert.Equal(expected, stats.GetActualStatCapped(Stat.CurrentHp));
    }

    [Fact]
    public void Stat_does_not_drift_if_bonuses_often_change()
    {
        var stats = CreateStats<PlayerController>();
        var applied = new Dictionary<Stat, float>();
        stats.SetStat(Stat.Armor, 5);
        for (int i = 0; i < 3; i++)
        {
            stats.SetBonus(Stat.Armor, 1.0004f, applied);
            stats.SetBonus(Stat.Armor, 2.0004f, applied);
            stats.AddBonus(Stat.Armor, 1.0004f, applied);
            Assert.Equal(8, stats.GetUnCappedStat(Stat.Armor));
            stats.RemoveBonuses(applied);
            Assert.Equal(5, stats.GetUnCappedStat(Stat.Armor));
        }
    }

    [Fact]
    public void Health_does_not_exceed_its_limit()
    {
        var stats = CreateStats<PlayerController>();
        stats.SetStat(Stat.MaxHp, 200);
        stats.SetStat(Stat.CurrentHp, 170);
        stats.SetStat(Stat.CurrentHpLimit, 50);
        Assert.Equal(100, stats.GetUnCappedStat(Stat.CurrentHp));
        stats.SetStat(Stat.CurrentHp, 180);
        Assert.Equal(100, stats.GetUnCappedStat(Stat.CurrentHp));
    }

    [Fact]
    public void Only_actual_changes_of_the_heros_stats_raise_events()
    {
        var stats = CreateStats<PlayerController>();
        stats.SetStat(Stat.Armor, 10, isDefaultSetting: true);
        stats.AddStat(Stat.Armor, 0.000005f);
        stats.AddStat(Stat.Armor, 1, fireEvent: false);
        stats.RemoveStat(Stat.Armor, 0.5f);
        Assert.Equal([(Stat.Armor, 11, 10.5f)], changes);

        changes.Clear();
        CreateStats<EnemyBoss>().SetStat(Stat.Armor, 5);
        Assert.Empty(changes);
    }
}
