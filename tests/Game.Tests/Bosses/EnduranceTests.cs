namespace Game.Tests;

/// <summary>Tests the minimum duration of boss fights, which applies however strong the hero is.</summary>
public class EnduranceTests
{
    private const EnemyType Type = EnemyType.BossBlazerockRift;

    private readonly PlayerController hero = EnemyField.Start(Type);
    private readonly EnemyBoss guardian = (EnemyBoss)EnemyField.Add(Type, new(0, 0, 6));

    [Theory]
    [InlineData(float.MaxValue, 25, 65)]
    [InlineData(25, 10, 27)]
    public void Guardian_cannot_be_killed_too_quickly(float maxSeconds, double min, double max)
    {
        guardian.ProlongFirstFight(maxSeconds: maxSeconds);
        guardian.InCombat(hero, alsopullCloseEnemies: false);
        double start = Time.Now;
        while (!guardian.isDead && Time.Now - start < max)
        {
            Hit(1);
            TestInput.Wait(0.2);
        }
        Assert.InRange(Time.Now - start, min, max - 1);
        // In a longer fight the hero loses more health, so the boss drops health globes.
        Assert.NotEmpty(Scene.FindAll<HealthGlobeController>());
    }

    [Fact]
    public void Hits_after_a_pause_deal_full_damage()
    {
        guardian.ProlongFirstFight();
        guardian.InCombat(hero, alsopullCloseEnemies: false);
        TestInput.Wait(5);
        Hit(0.01f);
        Assert.Equal(0.99, guardian.stats.GetActualStatCapped(Stat.CurrentHp) / guardian.stats.GetActualStatCapped(Stat.MaxHp), 1e-4);
    }

    private void Hit(float share) =>
        hero.DealDamage(guardian, guardian.stats.GetActualStatCapped(Stat.MaxHp) * share, ignoreArmor: true, ignoreDamageAmplifications: true);
}
