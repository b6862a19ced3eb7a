namespace Game.Tests;

public class CoreAbilitiesTests
{
    private readonly PlayerController hero = TestGame.StartWithHero().SetHealth(1000);
    private readonly Enemy enemy = TestGame.AddEnemy(new(0, 0, 3));

    private static float HealthOf(QVActor actor) => actor.stats.GetActualStatCapped(Stat.CurrentHp);

    private float DamageDuring(double seconds)
    {
        float before = HealthOf(enemy);
        TestInput.Wait(seconds);
        return before - HealthOf(enemy);
    }

    [Fact]
    public void Damage_over_time_ticks_after_each_interval_but_not_at_its_end()
    {
        var keys = new List<string>();
        hero.OnDecayingDamageDone += (kind, amount, key, _) => keys.Add($"{kind} {amount} {key}");
        hero.OnDamageDone += (_, _, _) => keys.Add("normal damage");
        hero.stats.SetStat(Stat.PoisonDamage, 50);
        hero.stats.SetStat(Stat.CriticalChance, -1);
        enemy.coreAbilities.DecayingDamage(10, 4, 1, DecayingDamageType.Poison, hero, "Talent_7");
        Assert.Equal(0, DamageDuring(0.9));
        Assert.Equal(15, DamageDuring(0.2));
        Assert.Equal(30, DamageDuring(4));
        Assert.Equal(Enumerable.Repeat("Poison 15 Poison//DOT#Talent_7", 3), keys);
    }

    [Fact]
    public void Damage_over_time_gets_half_of_the_slayer_bonus()
    {
        hero.stats.SetStat(Stat.CriticalChance, -1);
        hero.stats.SetStat(Stat.Slayer, 40);
        enemy.genericType = EnemyGenericType.BossMob;
        enemy.coreAbilities.DecayingDamage(10, 4, 1, DecayingDamageType.Fire, hero);
        Assert.Equal(12, DamageDuring(1.1));
    }

    /// <summary>Most weapons burn enemies for 2 seconds, with a tick every 0.49 seconds.</summary>
    [Theory]
    [InlineData(10)]
    [InlineData(60)]
    [InlineData(144)]
    public void Number_of_ticks_does_not_depend_on_the_frame_rate(int framesPerSecond)
    {
        int ticks = 0;
        hero.OnDecayingDamageDone += (_, _, _, _) => ticks++;
        enemy.coreAbilities.DecayingDamage(1, 2, 0.49f, DecayingDamageType.Fire, hero);
        for (int frame = 0; frame < 3 * framesPerSecond; frame++)
            GameLoop.Step(1.0 / framesPerSecond);
        Assert.Equal(4, ticks);
    }

    [Fact]
    public void Weaker_poison_extends_stronger_replaces_and_other_sources_stack()
    {
        hero.stats.SetStat(Stat.CriticalChance, -1);
        var victim = enemy.coreAbilities;
        victim.DecayingDamage(10, 5, 1, DecayingDamageType.Poison, hero, "A");
        Assert.Equal(20, DamageDuring(2.05));
        victim.DecayingDamage(8, 5, 1, DecayingDamageType.Poison, hero, "A");
        // The poison now lasts until second 7 instead of 5.
        Assert.Equal(40, DamageDuring(4));
        victim.DecayingDamage(12, 5, 2, DecayingDamageType.Poison, hero, "A");
        Assert.Equal(0, DamageDuring(1.9));
        Assert.Equal(12, DamageDuring(0.2));
        victim.DecayingDamage(3, 5, 2, DecayingDamageType.Poison, hero);
        Assert.Equal(15, DamageDuring(2.05));
        victim.RemoveAllDecayingDamages();
        Assert.Equal(0, DamageDuring(5));
    }

    [Fact]
    public void Healing_stops_at_the_limit_and_reports_only_actual_healing()
    {
        int heals = 0;
        hero.coreAbilities.OnStatAbilityTrigger += ability => heals += ability == "Heal" ? 1 : 0;
        hero.stats.SetStat(Stat.CurrentHp, 500);
        hero.coreAbilities.HealPercentage(5);
        Assert.Equal(550, HealthOf(hero));
        hero.stats.SetStat(Stat.CurrentHpLimit, 60);
        hero.coreAbilities.Heal(400);
        hero.coreAbilities.Heal(400);
        hero.coreAbilities.Heal(-5);
        Assert.Equal((600, 2), (HealthOf(hero), heals));
    }

    [Theory]
    [InlineData(0.5f, 500)]
    [InlineData(5, 515)]
    public void Health_regenerates_once_per_second(float regen, float expected)
    {
        hero.stats.SetStat(Stat.CurrentHp, 500);
        hero.stats.SetStat(Stat.HpRegen, regen);
        TestInput.Wait(3.2);
        Assert.Equal(expected, HealthOf(hero));
    }

    [Fact]
    public void At_most_four_hits_in_quick_succession_steal_life()
    {
        hero.stats.SetStat(Stat.CurrentHp, 500);
        hero.stats.SetStat(Stat.LifeSteal, 3);
        for (int i = 0; i < 5; i++)
            hero.DealDamage(enemy, 10);
        Assert.Equal(512, HealthOf(hero));
        TestInput.Wait(0.2);
        hero.DealDamage(enemy, 10);
        Assert.Equal(515, HealthOf(hero));
    }

    [Fact]
    public void Enemy_stays_frozen_until_the_longest_freeze_ends()
    {
        enemy.rb = enemy.Object.Add<Body>();
        // The enemy has no movement speed, so its body is held in place. Release it, so that only the ice holds it.
        enemy.HoldBody(enemy, false);
        enemy.coreAbilities.Freeze(3);
        TestInput.Wait(1);
        enemy.coreAbilities.Freeze(1);
        TestInput.Wait(1.5);
        Assert.True(enemy.isFrozen && enemy.rb.IsKinematic && !enemy.CanDealDamage);
        enemy.coreAbilities.Freeze(2);
        TestInput.Wait(1.9);
        Assert.True(enemy.isFrozen);
        TestInput.Wait(0.2);
        Assert.False(enemy.isFrozen || enemy.rb.IsKinematic);

        enemy.coreAbilities.Freeze(3);
        enemy.Object.Active = false;
        enemy.Object.Active = true;
        Assert.False(enemy.isFrozen || enemy.rb.IsKinematic);
    }

    [Fact]
    public void Bosses_cannot_be_frozen()
    {
        var boss = SceneObject.Create("Boss").Add<EnemyBoss>();
        boss.coreAbilities.Freeze(3);
        Assert.False(boss.isFrozen);
    }
}
