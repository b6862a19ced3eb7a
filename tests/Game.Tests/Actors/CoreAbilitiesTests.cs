namespace Game.Tests;

public class CoreAbilitiesTests
{
    private readonly PlayerController hero = Playing.StartFight();
    private readonly Enemy foe = Playing.AddEnemy(new(0, 0, 3));

    private static float HealthOf(QVActor actor) => actor.stats.GetActualStatCapped(Stat.CurrentHp);

    private float LostBy(double seconds)
    {
        float before = HealthOf(foe);
        Playing.Run(seconds);
        return before - HealthOf(foe);
    }

    [Fact]
    public void Lasting_damage_ticks_after_each_interval_and_never_at_its_end()
    {
        var keys = new List<string>();
        hero.OnDecayingDamageDone += (kind, amount, key, _) => keys.Add($"{kind} {amount} {key}");
        hero.OnDamageDone += (_, _, _) => keys.Add("no ordinary damage");
        hero.stats.SetStat(Stat.PoisonDamage, 50);
        hero.stats.SetStat(Stat.CriticalChance, -1);
        foe.coreAbilities.DecayingDamage(10, 4, 1, DecayingDamageType.Poison, hero, "Talent_7");
        Assert.Equal(0, LostBy(0.9));
        Assert.Equal(15, LostBy(0.2));
        Assert.Equal(30, LostBy(4));
        Assert.Equal(Enumerable.Repeat("Poison 15 Poison//DOT#Talent_7", 3), keys);
    }

    [Fact]
    public void A_weaker_dose_renews_the_time_a_stronger_one_replaces_another_source_adds()
    {
        hero.stats.SetStat(Stat.CriticalChance, -1);
        var victim = foe.coreAbilities;
        victim.DecayingDamage(10, 5, 1, DecayingDamageType.Poison, hero, "A");
        Assert.Equal(20, LostBy(2.05));
        victim.DecayingDamage(8, 5, 1, DecayingDamageType.Poison, hero, "A");
        // Ticks at 3, 4, 5, 6 and 7 instead of ending at 5.
        Assert.Equal(40, LostBy(4));
        victim.DecayingDamage(12, 5, 2, DecayingDamageType.Poison, hero, "A");
        Assert.Equal(0, LostBy(1.9));
        Assert.Equal(12, LostBy(0.2));
        victim.DecayingDamage(3, 5, 2, DecayingDamageType.Poison, hero);
        Assert.Equal(15, LostBy(2.05));
        victim.RemoveAllDecayingDamages();
        Assert.Equal(0, LostBy(5));
    }

    [Fact]
    public void Healing_stops_at_the_limit_and_tells_only_of_what_it_healed()
    {
        int heals = 0;
        hero.coreAbilities.OnStatAbilityTrigger += what => heals += what == "Heal" ? 1 : 0;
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
    public void Wounds_close_once_a_second(float regen, float expected)
    {
        hero.stats.SetStat(Stat.CurrentHp, 500);
        hero.stats.SetStat(Stat.HpRegen, regen);
        Playing.Run(3.2);
        Assert.Equal(expected, HealthOf(hero));
    }

    [Fact]
    public void Life_is_stolen_four_times_in_a_moment()
    {
        hero.stats.SetStat(Stat.CurrentHp, 500);
        hero.stats.SetStat(Stat.LifeSteal, 3);
        for (int i = 0; i < 5; i++)
            hero.DealDamage(foe, 10);
        Assert.Equal(512, HealthOf(hero));
        Playing.Run(0.2);
        hero.DealDamage(foe, 10);
        Assert.Equal(515, HealthOf(hero));
    }

    [Fact]
    public void Ice_holds_as_long_as_the_longest_frost()
    {
        foe.rb = foe.Object.Add<Body>();
        // Without a speed it would be rooted, ice or not.
        foe.HoldBody(foe, false);
        foe.coreAbilities.Freeze(3);
        Playing.Run(1);
        foe.coreAbilities.Freeze(1);
        Playing.Run(1.5);
        Assert.True(foe.isFrozen && foe.rb.IsKinematic && !foe.CanDealDamage);
        foe.coreAbilities.Freeze(2);
        Playing.Run(1.9);
        Assert.True(foe.isFrozen);
        Playing.Run(0.2);
        Assert.False(foe.isFrozen || foe.rb.IsKinematic);

        foe.coreAbilities.Freeze(3);
        foe.Object.Active = false;
        foe.Object.Active = true;
        Assert.False(foe.isFrozen || foe.rb.IsKinematic);
    }
}
