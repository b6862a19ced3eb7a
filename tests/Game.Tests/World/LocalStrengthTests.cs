using System.Numerics;

namespace Game.Tests;

public class LocalStrengthTests
{
    [Fact]
    public void Enemies_are_stronger_in_their_own_world_only()
    {
        EnemyField.Start(EnemyType.FrostBud, EnemyType.BossGravemaw, EnemyType.LootGoblin);
        var before = Strength();
        var cold = SceneObject.Create("Cold").Add<LocalStrength>();
        cold.armor = 1800;
        cold.bosses.Add(new() { type = EnemyType.BossGravemaw, armor = 90, blows = 0.5f });
        Playing.Run(0.1);
        Assert.Equal([(before[0].Armor + 1800, 1), (before[1].Armor + 90, before[1].Blows / 2), before[2]], Strength());
        cold.Object.Destroy();
        Playing.Run(0.1);
        Assert.Equal(before, Strength());

        static (float Armor, float Blows)[] Strength() => [.. new[] { EnemyType.FrostBud, EnemyType.BossGravemaw, EnemyType.LootGoblin }
            .Select(type => EnemyField.Create(type, new Vector3(40, 0, 0)))
            .Select(enemy => (enemy.stats.GetActualStatCapped(Stat.Armor), (enemy as EnemyBoss)?.localBlows ?? 1))];
    }
}
