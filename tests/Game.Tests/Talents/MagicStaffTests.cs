using System.Numerics;

namespace Game.Tests;

public class MagicStaffTests
{
    private readonly PlayerController hero = ArmedHero.Create();
    private readonly TalentAbilities abilities;
    private MagicStaffTalents talents => abilities.Of<MagicStaffTalents>();
    private readonly List<float> hits = [];

    public MagicStaffTests()
    {
        abilities = hero.UseMastery(WeaponMasteryType.MagicStaff);
        hero.OnDamageDone += (_, amount, source) =>
        {
            // Ignore normal attacks.
            if (source!.StartsWith("Talent_"))
                hits.Add(MathF.Round(amount));
        };
    }

    [Fact]
    public void Each_flame_shield_damages_attackers_until_talents_are_reapplied()
    {
        float armor = hero.stats.GetUnCappedStat(Stat.Armor);
        var attacker = TestGame.AddEnemy(new(0, 0, 3), 1e6f);
        talents.FlameShield(new() { count = 5, power = 10 });
        talents.FlameShield(new() { count = 5, power = 10 });
        attacker.DealDamage(hero, 1);
        Assert.Equal((armor + 10, 2), (hero.stats.GetUnCappedStat(Stat.Armor), hits.Count));
        ST.MasteryManager.ApplyPlayerTalents(validateFirst: false);
        attacker.DealDamage(hero, 1);
        Assert.Equal((armor, 2, 0), (hero.stats.GetUnCappedStat(Stat.Armor), hits.Count, abilities.activeSnappers.Count));
    }

    [Fact]
    public void Flame_storm_raises_a_stat_while_active_and_then_has_a_cooldown()
    {
        TestGame.AddEnemy(new(0, 0, 3), 1e6f);
        for (int second = 0; second < 10; second++)
        {
            talents.FlameStorm(new() { chance = 100, count = 7, stat = Stat.Luck, power = 10, everyXSeconds = 1, duration = 3, cooldown = 5 });
            TestInput.Wait(0.95);
            Assert.Equal(second is < 3 or 9 ? 7 : 0, hero.stats.GetUnCappedStat(Stat.Luck));
        }
        Assert.Equal([10, 10, 10, 10], hits);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Each_frozen_orb_slows_an_enemy_once_and_restores_its_speed(bool shatters)
    {
        var near = TestGame.AddEnemy(new(0, 0, 12), 1e6f);
        near.baseSpeed = 4;
        near.stats.SetStat(Stat.MovementSpeed, near.UsualSpeed);
        if (shatters)
            Learn(129);
        talents.ShatteringOrbs(new() { power = 40, duration = 1 });
        // The second orb reduces the remaining speed.
        for (int i = 0; i < 2; i++)
            talents.FrozenOrb(new() { power = 5, duration = 3, everyXSeconds = 1 });
        TestInput.Wait(2.5);
        Assert.Equal((shatters, shatters ? 0 : 1.5f), (near.isFrozen, near.stats.GetActualStatCapped(Stat.MovementSpeed)));
        TestInput.Wait(5.2);
        Assert.Equal(shatters ? 2 : 0, hits.Count(hit => hit == 40));
        Assert.Equal(4, hits.Count(hit => hit == 5));
        Assert.Equal(near.UsualSpeed, near.stats.GetActualStatCapped(Stat.MovementSpeed));
    }

    [Fact]
    public void Frozen_orbs_shatter_on_contact_but_cannot_freeze_an_enemy_permanently()
    {
        var near = TestGame.AddEnemy(new(0, 0, 2.5f), 1e6f);
        Learn(129);
        talents.ShatteringOrbs(new() { power = 40, duration = 1 });
        var frozen = new List<bool>();
        for (int i = 0; i < 3; i++)
        {
            talents.FrozenOrb(new() { power = 5, duration = 3, everyXSeconds = 0.5f });
            TestInput.Wait(1);
            frozen.Add(near.isFrozen);
            TestInput.Wait(1.5);
        }
        Assert.Equal([true, false, true], frozen);
        Assert.Equal(3, hits.Count(hit => hit == 40));
    }

    [Fact]
    public void Thunderstorm_area_is_visible_as_long_as_it_deals_damage()
    {
        talents.Thunderstorm(new() { power = 10, duration = 7, everyXSeconds = 1 });
        TestInput.Wait(6.9);
        Assert.True(Scene.Find("Thunderstorm")!.Find("Reach")!.Get<GroundShape>()!.Alpha > 0.5f);
        TestInput.Wait(1);
        Assert.True(Scene.Find("Thunderstorm")!.Find("Reach")!.Get<GroundShape>()!.Alpha == 0);
    }

    [Fact]
    public void Blizzard_returns_regularly_until_talents_are_reapplied()
    {
        TestGame.AddEnemy(new(0, 0, 8), 1e6f);
        foreach (int power in (ReadOnlySpan<int>)[5, 10])
            talents.Blizzard(new() { power = power, count = 1, duration = 2, cooldown = 4, everyXSeconds = 0.5f });
        TestInput.Wait(4.5);
        Assert.InRange(hits.Count, 3, 4);
        Assert.All(hits, hit => Assert.Equal(10, hit));
        TestInput.Wait(2);
        Assert.InRange(hits.Count, 5, 8);
        ST.MasteryManager.ForceRebuildTalents();
        hits.Clear();
        TestInput.Wait(8);
        Assert.Empty(hits);
        Assert.Null(abilities.updateTick);
    }

    [Fact]
    public void Blizzard_stops_following_enemies_that_are_far_from_the_hero()
    {
        TestGame.AddEnemy(new(0, 0, 8), 1e6f);
        talents.Blizzard(new() { power = 5, count = 1, duration = 2, cooldown = 4, everyXSeconds = 0.5f });
        TestInput.Wait(2);
        hero.Transform.Position = new(60, 0, 0);
        var near = TestGame.AddEnemy(new(60, 0, 8), 1e6f);
        TestInput.Wait(6);
        Assert.True(near.HealthLost() > 0);
    }

    /// <summary>Bonuses can make a blizzard last longer than its cooldown.</summary>
    [Fact]
    public void Overlapping_blizzards_all_end()
    {
        talents.Blizzard(new() { count = 1, duration = 3, cooldown = 2, everyXSeconds = 1 });
        TestInput.Wait(12);
        Assert.InRange(Scene.FindAll<FlamethrowerController>().Count(storm => storm.Object.Name != "BlizzardEnd"), 1, 2);
        ST.MasteryManager.ForceRebuildTalents();
        TestInput.Wait(3.1);
        Assert.Empty(Scene.FindAll<FlamethrowerController>());
    }

    [Fact]
    public void Glacial_tempest_stays_around_the_hero()
    {
        Learn(137);
        talents.GlacialTempest(new() { power = 50 });
        talents.Blizzard(new() { power = 20, count = 2, duration = 1, cooldown = 2, everyXSeconds = 1 });
        TestInput.Wait(6);
        hero.Transform.Position = new(20, 0, 0);
        TestGame.AddEnemy(new(22, 0, 0));
        TestInput.Wait(3.1);
        Assert.InRange(hits.Count, 2, 3);
        Assert.All(hits, hit => Assert.Equal(10, hit));
    }

    [Fact]
    public void Burning_projectiles_set_their_target_on_fire()
    {
        var target = TestGame.AddEnemy(new(0, 0, 6), 1e6f);
        hero.Give("WoodenStaff");
        hero.cachedDamage = 100;
        TestInput.WaitUntil(() => target.HealthLost() > 0);
        float ticks = 0;
        hero.OnDecayingDamageDone += (_, amount, source, _) => ticks += source.EndsWith("Talent_133") ? 1 : 0;
        talents.BurningProjectiles(new() { power = 10, duration = 3, everyXSeconds = 1, talentId = 133 });
        TestInput.Wait(5);
        Assert.InRange(ticks, 2, 3);
    }

    [Fact]
    public void Meteor_deals_less_damage_away_from_its_center()
    {
        var target = TestGame.AddEnemy(new(0, 0, 5));
        TestGame.AddEnemy(new(1.75f, 0, 5));
        // This enemy's collider touches the area of the meteor, but its center is outside.
        TestGame.AddEnemy(new(0, 0, 8.7f));
        hero.targeter!.activeTargets.Add(target);
        talents.Meteor(new() { power = 80 });
        TestInput.Wait(0.8);
        Assert.Empty(hits);
        TestInput.Wait(0.2);
        Assert.Equal([80, 40], hits.OrderDescending());
    }

    [Fact]
    public void Meteor_shower_drops_the_given_number_of_meteors()
    {
        Learn(136);
        TestGame.AddEnemy(new(0, 0, 5), 1e6f);
        talents.Meteor(new() { power = 80 });
        TestInput.Wait(2);
        Assert.Empty(hits);
        talents.MeteorShower(new() { count = 4, power = 50 });
        talents.Meteor(new() { power = 80 });
        TestInput.Wait(0.95);
        Assert.Equal([40], hits);
        TestInput.Wait(2);
        Assert.InRange(hits.Count, 1, 4);
        Assert.All(hits, hit => Assert.Equal(40, hit));
    }

    [Fact]
    public void Later_void_comet_perks_have_no_effect_without_the_first()
    {
        TestGame.AddEnemy(new(0, 0, 5), 1e6f);
        abilities.AddTalentModifier("NebbySizeIncrease", [100, 30]);
        abilities.AddTalentModifier("NebbyVoidStorm", [100, 2]);
        abilities.AddTalentModifier("NebbyChainComet", [100]);
        talents.Meteor(new() { power = 100 });
        TestInput.Wait(4);
        Assert.Equal([100], hits);

        hits.Clear();
        abilities.AddTalentModifier("NebbyVoidComet", [50]);
        talents.Meteor(new() { power = 100 });
        TestInput.Wait(8);
        // Two comets, each with a storm that deals the same damage again, divided into four hits.
        Assert.Equal(2, hits.Count(hit => hit == 150));
        Assert.Equal(8, hits.Count(hit => hit is 37 or 38));
    }

    private void Learn(int talent) => hero.talents.AddTalent(new() { data = new TalentData { id = talent }.DeepCopy() }, 1);
}
