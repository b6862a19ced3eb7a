using System.Numerics;

namespace Game.Tests;

public class MagicStaffTests
{
    private readonly PlayerController hero = Armed.Hero();
    private readonly TalentAbilities abilities;
    private MagicStaffTalents talents => abilities.Of<MagicStaffTalents>();
    private readonly List<float> hits = [];

    public MagicStaffTests()
    {
        abilities = hero.Try(WeaponMasteryType.MagicStaff);
        hero.OnDamageDone += (_, amount, source) =>
        {
            // Not his fists.
            if (source!.StartsWith("Talent_"))
                hits.Add(MathF.Round(amount));
        };
    }

    [Fact]
    public void Every_flame_shield_burns_attackers_until_the_talents_change()
    {
        float armor = hero.stats.GetUnCappedStat(Stat.Armor);
        var attacker = Playing.AddEnemy(new(0, 0, 3), 1e6f);
        talents.FlameShield(new() { count = 5, power = 10 });
        talents.FlameShield(new() { count = 5, power = 10 });
        attacker.DealDamage(hero, 1);
        Assert.Equal((armor + 10, 2), (hero.stats.GetUnCappedStat(Stat.Armor), hits.Count));
        ST.MasteryManager.ApplyPlayerTalents(false);
        attacker.DealDamage(hero, 1);
        Assert.Equal((armor, 2, 0), (hero.stats.GetUnCappedStat(Stat.Armor), hits.Count, abilities.activeSnappers.Count));
    }

    [Fact]
    public void The_flame_storm_raises_a_stat_while_it_burns_and_rests_afterwards()
    {
        Playing.AddEnemy(new(0, 0, 3), 1e6f);
        for (int second = 0; second < 10; second++)
        {
            talents.FlameStorm(new() { chance = 100, count = 7, stat = Stat.Luck, power = 10, everyXSeconds = 1, duration = 3, cooldown = 5 });
            Playing.Run(0.95);
            Assert.Equal(second is < 3 or 9 ? 7 : 0, hero.stats.GetUnCappedStat(Stat.Luck));
        }
        Assert.Equal([10, 10, 10, 10], hits);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_orb_slows_once_strikes_on_and_gives_the_speed_back(bool bursts)
    {
        var near = Playing.AddEnemy(new(0, 0, 12), 1e6f);
        near.baseSpeed = 4;
        near.stats.SetStat(Stat.MovementSpeed, near.UsualSpeed);
        if (bursts)
            Learn(129);
        talents.ShatteringOrbs(new() { power = 40, duration = 1 });
        // Two orbs: the second slows what is left.
        for (int i = 0; i < 2; i++)
            talents.FrozenOrb(new() { power = 5, duration = 3, everyXSeconds = 1 });
        Playing.Run(2.5);
        Assert.Equal((bursts, bursts ? 0 : 1.5f), (near.isFrozen, near.stats.GetActualStatCapped(Stat.MovementSpeed)));
        Playing.Run(5.2);
        Assert.Equal(bursts ? 2 : 0, hits.Count(hit => hit == 40));
        Assert.Equal(4, hits.Count(hit => hit == 5));
        Assert.Equal(near.UsualSpeed, near.stats.GetActualStatCapped(Stat.MovementSpeed));
    }

    [Fact]
    public void Orbs_burst_at_whom_they_meet_and_do_not_hold_him_for_good()
    {
        var near = Playing.AddEnemy(new(0, 0, 2.5f), 1e6f);
        Learn(129);
        talents.ShatteringOrbs(new() { power = 40, duration = 1 });
        var frozen = new List<bool>();
        for (int i = 0; i < 3; i++)
        {
            talents.FrozenOrb(new() { power = 5, duration = 3, everyXSeconds = 0.5f });
            Playing.Run(1);
            frozen.Add(near.isFrozen);
            Playing.Run(1.5);
        }
        Assert.Equal([true, false, true], frozen);
        Assert.Equal(3, hits.Count(hit => hit == 40));
    }

    [Fact]
    public void A_thunderstorm_is_seen_as_long_as_it_strikes()
    {
        talents.Thunderstorm(new() { power = 10, duration = 7, everyXSeconds = 1 });
        Playing.Run(6.9);
        Assert.True(Scene.Find("Thunderstorm")!.Find("Reach")!.Get<GroundShape>()!.Alpha > 0.5f);
        Playing.Run(1);
        Assert.True(Scene.Find("Thunderstorm")!.Find("Reach")!.Get<GroundShape>()!.Alpha == 0);
    }

    [Fact]
    public void A_blizzard_hunts_ends_and_comes_again_until_it_is_forgotten()
    {
        Playing.AddEnemy(new(0, 0, 8), 1e6f);
        foreach (int power in (ReadOnlySpan<int>)[5, 10])
            talents.Blizzard(new() { power = power, count = 1, duration = 2, cooldown = 4, everyXSeconds = 0.5f });
        Playing.Run(4.5);
        Assert.InRange(hits.Count, 3, 4);
        Assert.All(hits, hit => Assert.Equal(10, hit));
        Playing.Run(2);
        Assert.InRange(hits.Count, 5, 8);
        ST.MasteryManager.ForceRebuildTalents();
        hits.Clear();
        Playing.Run(8);
        Assert.Empty(hits);
        Assert.Null(abilities.updateTick);
    }

    [Fact]
    public void A_blizzard_does_not_stay_with_whom_the_hero_has_left_behind()
    {
        Playing.AddEnemy(new(0, 0, 8), 1e6f);
        talents.Blizzard(new() { power = 5, count = 1, duration = 2, cooldown = 4, everyXSeconds = 0.5f });
        Playing.Run(2);
        hero.Transform.Position = new(60, 0, 0);
        var near = Playing.AddEnemy(new(60, 0, 8), 1e6f);
        Playing.Run(6);
        Assert.True(near.Lost() > 0);
    }

    /// <summary>Boosts can make a storm outlast its own rest.</summary>
    [Fact]
    public void Storms_that_overlap_all_end()
    {
        talents.Blizzard(new() { count = 1, duration = 3, cooldown = 2, everyXSeconds = 1 });
        Playing.Run(12);
        Assert.InRange(Scene.FindAll<FlamethrowerController>().Count(storm => storm.Object.Name != "BlizzardEnd"), 1, 2);
        ST.MasteryManager.ForceRebuildTalents();
        Playing.Run(3.1);
        Assert.Empty(Scene.FindAll<FlamethrowerController>());
    }

    [Fact]
    public void A_tempest_stays_around_the_hero()
    {
        Learn(137);
        talents.GlacialTempest(new() { power = 50 });
        talents.Blizzard(new() { power = 20, count = 2, duration = 1, cooldown = 2, everyXSeconds = 1 });
        Playing.Run(6);
        hero.Transform.Position = new(20, 0, 0);
        Playing.AddEnemy(new(22, 0, 0));
        Playing.Run(3.1);
        Assert.InRange(hits.Count, 2, 3);
        Assert.All(hits, hit => Assert.Equal(10, hit));
    }

    [Fact]
    public void Fire_rides_on_the_next_shots()
    {
        var target = Playing.AddEnemy(new(0, 0, 6), 1e6f);
        hero.Give("WoodenStaff");
        hero.cachedDamage = 100;
        Playing.RunUntil(() => target.Lost() > 0);
        float ticks = 0;
        hero.OnDecayingDamageDone += (_, amount, source, _) => ticks += source.EndsWith("Talent_133") ? 1 : 0;
        talents.BurningProjectiles(new() { power = 10, duration = 3, everyXSeconds = 1, talentId = 133 });
        Playing.Run(5);
        Assert.InRange(ticks, 2, 3);
    }

    [Fact]
    public void A_meteor_strikes_less_farther_out()
    {
        var target = Playing.AddEnemy(new(0, 0, 5));
        Playing.AddEnemy(new(1.75f, 0, 5));
        // Its body reaches into the fire, its middle does not.
        Playing.AddEnemy(new(0, 0, 8.7f));
        hero.targeter!.activeTargets.Add(target);
        talents.Meteor(new() { power = 80 });
        Playing.Run(0.8);
        Assert.Empty(hits);
        Playing.Run(0.2);
        Assert.Equal([80, 40], hits.OrderDescending());
    }

    [Fact]
    public void A_shower_brings_as_many_as_it_says()
    {
        Learn(136);
        Playing.AddEnemy(new(0, 0, 5), 1e6f);
        talents.Meteor(new() { power = 80 });
        Playing.Run(2);
        Assert.Empty(hits);
        talents.MeteorShower(new() { count = 4, power = 50 });
        talents.Meteor(new() { power = 80 });
        Playing.Run(0.95);
        Assert.Equal([40], hits);
        Playing.Run(2);
        Assert.InRange(hits.Count, 1, 4);
        Assert.All(hits, hit => Assert.Equal(40, hit));
    }

    [Fact]
    public void The_void_needs_one_gift_after_the_other()
    {
        Playing.AddEnemy(new(0, 0, 5), 1e6f);
        abilities.AddTalentModifier("NebbySizeIncrease", [100, 30]);
        abilities.AddTalentModifier("NebbyVoidStorm", [100, 2]);
        abilities.AddTalentModifier("NebbyChainComet", [100]);
        talents.Meteor(new() { power = 100 });
        Playing.Run(4);
        Assert.Equal([100], hits);

        hits.Clear();
        abilities.AddTalentModifier("NebbyVoidComet", [50]);
        talents.Meteor(new() { power = 100 });
        Playing.Run(8);
        // Two comets, each with a storm that deals the same once more in four rounds.
        Assert.Equal(2, hits.Count(hit => hit == 150));
        Assert.Equal(8, hits.Count(hit => hit is 37 or 38));
    }

    private void Learn(int talent) => hero.talents.AddTalent(new() { data = new TalentData { id = talent }.DeepCopy() }, 1);
}
