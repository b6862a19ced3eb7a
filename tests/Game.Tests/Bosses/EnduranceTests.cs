namespace Game.Tests;

/// <summary>Fights that shall be worth having whatever the hero strikes with.</summary>
public class EnduranceTests
{
    private const EnemyType Type = EnemyType.BossBlazerockRift;

    private readonly PlayerController hero = EnemyField.Start(Type);
    private readonly EnemyBoss guardian = (EnemyBoss)EnemyField.Add(Type, new(0, 0, 6));

    [Theory]
    [InlineData(float.MaxValue, 25, 65)]
    [InlineData(25, 10, 27)]
    public void Nobody_fells_a_guardian_at_once(float longest, double least, double most)
    {
        guardian.HoldOut(longest: longest);
        guardian.InCombat(hero, false);
        double began = Time.Now;
        while (!guardian.isDead && Time.Now - began < most)
        {
            Strike(1);
            Playing.Run(0.2);
        }
        Assert.InRange(Time.Now - began, least, most - 1);
        // What the fight has cost him lies there.
        Assert.NotEmpty(Scene.FindAll<HealthGlobeController>());
    }

    [Fact]
    public void Blows_of_who_takes_his_time_count_whole()
    {
        guardian.HoldOut();
        guardian.InCombat(hero, false);
        Playing.Run(5);
        Strike(0.01f);
        Assert.Equal(0.99, guardian.stats.GetActualStatCapped(Stat.CurrentHp) / guardian.stats.GetActualStatCapped(Stat.MaxHp), 1e-4);
    }

    private void Strike(float share) =>
        hero.DealDamage(guardian, guardian.stats.GetActualStatCapped(Stat.MaxHp) * share, ignoreArmor: true, ignoreDamageAmplifications: true);
}
