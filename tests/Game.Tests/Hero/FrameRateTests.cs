using System.Numerics;

namespace Game.Tests;

public class FrameRateTests
{
    [Fact]
    public void Damage_does_not_depend_on_the_frame_rate() => Assert.Equal(1, DamageAt(10) / DamageAt(60), 0.08);

    private static double DamageAt(int framesPerSecond)
    {
        var hero = ArmedHero.Create();
        ST.MasteryManager.masteryCacheQueue.Clear();
        hero.Give("BronzeDualPistol");
        hero.Give("TuTurret", ItemRank.Eternal);
        TestInput.Wait(1);
        hero.stats.SetStat(Stat.CriticalChance, 0);
        hero.stats.SetStat(Stat.AttackSpeed, 150);
        var enemy = TestGame.AddEnemy(new(0, 0, 2.5f), 1e9f);
        double totalDamage = 0;
        hero.OnDamageDone += (_, amount, _) => totalDamage += amount;
        foreach (var pistol in hero.activeWeapons)
        {
            pistol.specificTarget = enemy;
            pistol.active = true;
        }
        for (int i = 0; i < 30 * framesPerSecond; i++)
            GameLoop.StepEvenly(1.0 / framesPerSecond);
        return totalDamage;
    }
}
