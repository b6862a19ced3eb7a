using System.Numerics;

namespace Game.Tests;

public class PictureRateTests
{
    [Fact]
    public void A_slow_machine_does_not_make_him_weaker() => Assert.Equal(1, DamageAt(10) / DamageAt(60), 0.08);

    private static double DamageAt(int pictures)
    {
        var hero = Armed.Hero();
        ST.MasteryManager.masteryCacheQueue.Clear();
        hero.Give("BronzeDualPistol");
        hero.Give("TuTurret", ItemRank.Eternal);
        Playing.Run(1);
        hero.stats.SetStat(Stat.CriticalChance, 0);
        hero.stats.SetStat(Stat.AttackSpeed, 150);
        var foe = Playing.AddEnemy(new(0, 0, 2.5f), 1e9f);
        double dealt = 0;
        hero.OnDamageDone += (_, amount, _) => dealt += amount;
        foreach (var pistol in hero.activeWeapons)
            (pistol.specificTarget, pistol.active) = (foe, true);
        for (int i = 0; i < 30 * pictures; i++)
            GameLoop.StepEvenly(1.0 / pictures);
        return dealt;
    }
}
