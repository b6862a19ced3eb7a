using System.Numerics;

namespace Game.Tests;

public class LocalStrengthTests
{
    [Fact]
    public void Local_strength_applies_only_while_its_world_exists()
    {
        EnemyField.Start(EnemyType.FrostBud, EnemyType.BossGravemaw, EnemyType.LootGoblin);
        var before = Strengths();
        var cold = SceneObject.Create("Cold").Add<LocalStrength>();
        cold.health = [new(1, 2)];
        cold.blows = [new(1, 0.8f)];
        cold.kinds.Add(new() { type = EnemyType.FrostBud, blows = 0.625f, health = 2 });
        cold.bosses.Add(new() { type = EnemyType.BossGravemaw, armor = 90, blows = 0.5f });
        TestInput.Wait(0.1);
        var (bud, boss, goblin) = (before[0], before[1], before[2]);
        Assert.Equal([bud with { Health = bud.Health * 4, Damage = bud.Damage / 2 }, boss with { Armor = 90, Damage = boss.Damage / 2 }, goblin], Strengths());
        // Summoned enemies don't get the additional health for their level. Otherwise they would decide the fight.
        Assert.Equal(bud with { Health = bud.Health * 2, Damage = bud.Damage / 2 }, StrengthOf(ST.EnemyManager.InstantiateEnemy(
            EnemyType.FrostBud, new(40, 0, 0), Quaternion.Identity, parent: null, 1, isSummoned: true)));
        cold.Object.Destroy();
        TestInput.Wait(0.1);
        Assert.Equal(before, Strengths());

        static Strength[] Strengths() =>
            [.. new[] { EnemyType.FrostBud, EnemyType.BossGravemaw, EnemyType.LootGoblin }.Select(static type => StrengthOf(type))];
    }

    [Theory]
    [InlineData(10, 2)]
    [InlineData(20, 2)]
    [InlineData(25, 3)]
    [InlineData(30, 4)]
    [InlineData(40, 4)]
    public void Strength_is_interpolated_between_levels(int level, double strength)
    {
        EnemyField.Start(EnemyType.Bud);
        var plain = StrengthOf(EnemyType.Bud, level);
        SceneObject.Create("Shores").Add<LocalStrength>().health = [new(20, 2), new(30, 4)];
        TestInput.Wait(0.1);
        Assert.Equal(strength, StrengthOf(EnemyType.Bud, level).Health / plain.Health, 0.05);
    }

    private static Strength StrengthOf(EnemyType type, int level = 1) => StrengthOf(EnemyField.Create(type, new(40, 0, 0), level));

    private static Strength StrengthOf(Enemy enemy)
    {
        TestInput.WaitUntil(() => !enemy.isDisabled);
        return new(enemy.stats.GetActualStatCapped(Stat.Armor), MathF.Round(enemy.stats.GetActualStatCapped(Stat.MaxHp), 1), enemy.GetDamage());
    }

    private readonly record struct Strength(float Armor, float Health, float Damage);
}
