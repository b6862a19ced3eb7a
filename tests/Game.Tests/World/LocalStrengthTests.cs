using System.Numerics;

namespace Game.Tests;

public class LocalStrengthTests
{
    [Fact]
    public void Enemies_are_stronger_in_their_own_world_only()
    {
        EnemyField.Start(EnemyType.FrostBud, EnemyType.BossGravemaw, EnemyType.LootGoblin);
        var before = Strengths();
        var cold = SceneObject.Create("Cold").Add<LocalStrength>();
        (cold.armor, cold.health, cold.blows) = (1800, 3, 0.5f);
        cold.bosses.Add(new() { type = EnemyType.BossGravemaw, armor = 90, blows = 0.5f });
        Playing.Run(0.1);
        var (bud, boss, goblin) = (before[0], before[1], before[2]);
        Assert.Equal([new(bud.Armor + 1800, MathF.Round(bud.Health * 3, 1), bud.Blow / 2), boss with { Armor = boss.Armor + 90, Blow = boss.Blow / 2 }, goblin], Strengths());
        // Whoever is called into a fight must not decide it.
        Assert.Equal(bud, StrengthOf(ST.EnemyManager.InstantiateEnemy(EnemyType.FrostBud, new(40, 0, 0), Quaternion.Identity, null, 1, isSummoned: true)));
        cold.Object.Destroy();
        Playing.Run(0.1);
        Assert.Equal(before, Strengths());

        static Strength[] Strengths() => [.. new[] { EnemyType.FrostBud, EnemyType.BossGravemaw, EnemyType.LootGoblin }.Select(type => StrengthOf(EnemyField.Create(type, new Vector3(40, 0, 0))))];
    }

    [Theory]
    [InlineData(1, 6.4)]
    [InlineData(5, 4.1)]
    [InlineData(10, 2.2)]
    [InlineData(18, 1)]
    [InlineData(40, 1)]
    public void The_first_ones_are_felt(int level, double factor)
    {
        EnemyField.Start(EnemyType.Bud);
        var plain = StrengthOf(EnemyField.Create(EnemyType.Bud, new(40, 0, 0), level));
        SceneObject.Create("Shores").Add<LocalStrength>().youngBlows = 7;
        Playing.Run(0.1);
        Assert.Equal(factor, StrengthOf(EnemyField.Create(EnemyType.Bud, new(40, 0, 0), level)).Blow / plain.Blow, 0.05);
    }

    private static Strength StrengthOf(Enemy enemy)
    {
        Playing.RunUntil(() => !enemy.isDisabled);
        return new(enemy.stats.GetActualStatCapped(Stat.Armor), MathF.Round(enemy.stats.GetActualStatCapped(Stat.MaxHp), 1), enemy.GetDamage());
    }

    private readonly record struct Strength(float Armor, float Health, float Blow);
}
