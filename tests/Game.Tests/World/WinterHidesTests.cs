using System.Numerics;

namespace Game.Tests;

public class WinterHidesTests
{
    [Fact]
    public void Only_those_who_live_in_the_cold_have_thick_hides()
    {
        EnemyField.Start(EnemyType.FrostBud, EnemyType.BossGlaciron, EnemyType.LootGoblin);
        float[] before = Armor();
        var cold = SceneObject.Create("Cold").Add<WinterHides>();
        cold.bosses[EnemyType.BossGlaciron] = 4250;
        Playing.Run(0.1);
        Assert.Equal([before[0] + 1800, before[1] + 4250, before[2]], Armor());
        cold.Object.Destroy();
        Playing.Run(0.1);
        Assert.Equal(before, Armor());

        static float[] Armor() => [.. new[] { EnemyType.FrostBud, EnemyType.BossGlaciron, EnemyType.LootGoblin }
            .Select(type => EnemyField.Create(type, new Vector3(40, 0, 0)).stats.GetActualStatCapped(Stat.Armor))];
    }
}
