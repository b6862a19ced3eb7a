using System.Numerics;

namespace Game.Tests;

/// <summary>Greatsword, sword and shield, double blades: what their talents deal, when, and to whom.</summary>
public class MeleeTalentTests
{
    private readonly PlayerController hero = Armed.Hero();
    private readonly TalentAbilities abilities;
    private readonly List<(string Who, float Damage, double At)> hits = [];
    private double began;

    public MeleeTalentTests()
    {
        Rng.Seed(6);
        ST.MasteryManager.masteryCacheQueue.Clear();
        abilities = hero.talentAbilities;
        hero.OnDamageDone += (struck, amount, source) =>
        {
            if (source!.StartsWith("Talent_"))
                hits.Add((struck.Name, MathF.Round(amount, 2), Math.Round(Time.Now - began, 1)));
        };
    }

    [Theory]
    [InlineData(1, 65)]
    [InlineData(2, 40)]
    public void A_whirlwind_keeps_the_heros_pace_and_is_harder_on_a_single_enemy(int enemies, float damage)
    {
        hero.stats.SetStat(Stat.AttackSpeed, 50);
        Arm("IronGreatsword", enemies);
        int blows = 0, counted = hero.attackCount;
        hero.OnDamageDone += (_, _, source) => blows += source!.StartsWith("Talent_") ? 0 : 1;
        abilities.Of<TwoHandedTalents>().Whirlwind(new() { power = 40, count = 25, duration = 6, everyXSeconds = 1, effectOwner = hero });
        Playing.Run(3);
        // He strikes nobody meanwhile, but what comes with every so many attacks does not wait.
        Assert.Equal((0, counted + 4, true), (blows, hero.attackCount, hero.AttackDisabledByAnActiveTalent));
        Playing.Run(3);
        Assert.Equal([0, 0.7, 1.3, 2, 2.7, 3.3], hits.Select(hit => hit.At).Distinct());
        Assert.All(hits, hit => Assert.Equal(damage, hit.Damage));
        Assert.True(blows > 0 && !hero.rotationBeingChangedExternally);
    }

    [Fact]
    public void An_ability_strikes_though_its_effect_is_missing()
    {
        Arm("IronGreatsword", 1);
        ST.MasteryManager.loadedMasteryPrefabs.Remove("WhirlwindThunder");
        abilities.Of<TwoHandedTalents>().Whirlwind_Thunder(new() { power = 40, duration = 2, everyXSeconds = 1 });
        Playing.Run(3);
        Assert.Equal([40, 40], hits.Select(hit => hit.Damage));
    }

    [Fact]
    public void A_wave_of_stone_meets_each_on_its_way_once()
    {
        Arm("IronGreatsword", 1);
        foreach (float way in new[] { 5.5f, 9, 14 })
            Playing.AddEnemy(new(0, 0, way), 1e6f);
        abilities.Of<TwoHandedTalents>().Slam_Shockwave(new() { power = 40 });
        Playing.Run(2);
        Assert.Equal([40, 40, 40, 40], hits.Select(hit => hit.Damage));
    }

    [Theory]
    [InlineData(false, 1, 0.4)]
    [InlineData(true, 3, 0)]
    public void Light_falls_on_one_target_or_on_all(bool isForAll, int struck, double at)
    {
        Arm("IronGreatsword", 3);
        if (isForAll)
            Learn(23);
        abilities.Of<TwoHandedTalents>().CelestialCallings(new() { power = 50, chance = 100 });
        Playing.Run(1);
        Assert.Equal(Enumerable.Repeat((50f, at), struck), hits.Select(hit => (hit.Damage, hit.At)));
    }

    [Fact]
    public void Further_judgments_follow_one_by_one()
    {
        Arm("IronGreatsword", 1);
        abilities.Of<TwoHandedTalents>().UltimateJudgment(new() { power = 50, count = 3 });
        Playing.Run(4);
        Assert.Equal([1.7, 2.2, 2.7], hits.Select(hit => hit.At));
    }

    [Fact]
    public void The_shield_flies_out_and_back_and_bursts_with_every_second_touch()
    {
        Arm("IronSwordShield", 1);
        var shield = hero.activeWeapons[0].secondaryPart!.gameObject.Transform;
        var (hand, size) = (shield.Parent, shield.LocalScale);
        Learn(187);
        abilities.Of<SwordAndShieldTalents>().ExplosiveThrow(new() { power = 30, count = 2 });
        abilities.Of<SwordAndShieldTalents>().ShieldThrow(new() { power = 80 });
        Playing.Run(1);
        Assert.Null(shield.Parent);
        // Neither can be used while it is away.
        abilities.Of<SwordAndShieldTalents>().ShieldThrow(new() { power = 80 });
        abilities.Of<SwordAndShieldTalents>().ShieldSlam(new() { power = 70 });
        Playing.Run(2);
        Assert.Equal([80, 80, 30], hits.Select(hit => hit.Damage));
        Assert.Equal((hand, size, false), (shield.Parent, shield.LocalScale, abilities.Of<SwordAndShieldTalents>().shieldThrowInAction));
    }

    [Fact]
    public void A_slam_that_is_due_waits_for_the_shield()
    {
        Arm("IronSwordShield", 1);
        Learn(184);
        abilities.Of<SwordAndShieldTalents>().ShieldThrow(new() { power = 80 });
        Playing.Run(1);
        for (int i = 0; i < 2; i++)
            abilities.Of<SwordAndShieldTalents>().ShieldSlam(new() { power = 70, talentId = 184 });
        Playing.Run(4);
        Assert.Equal([80, 80, 70], hits.Select(hit => hit.Damage));
    }

    [Fact]
    public void A_throw_without_a_shield_does_not_block_the_next()
    {
        Arm("IronGreatsword", 1);
        abilities.Of<SwordAndShieldTalents>().ShieldThrow(new() { power = 80 });
        Playing.Run(1);
        Assert.False(abilities.Of<SwordAndShieldTalents>().shieldThrowInAction);
    }

    [Fact]
    public void Valor_and_fury_strengthen_their_abilities()
    {
        Arm("IronSwordShield", 1);
        hero.stats.SetStat(Stat.Armor, 100);
        abilities.Of<SwordAndShieldTalents>().PiercingValor(new() { power = 50 });
        abilities.Of<SwordAndShieldTalents>().JusticeEnhanced(new() { chance = 1 });
        Assert.Equal((150, 60), Use());
        Learn(192);
        Learn(193);
        Assert.Equal((150, 60), Use());
        hero.AddAura("ValorAura");
        hero.AddAura("FuryAura");
        Assert.Equal((225, 120), Use());

        (float Thrust, float Sword) Use()
        {
            hits.Clear();
            abilities.Of<SwordAndShieldTalents>().PiercingStrike(new() { power = 100, chance = 0.5f, talentId = 183 });
            abilities.Of<SwordAndShieldTalents>().JusticeRains(new() { power = 60, count = 1, talentId = 182 });
            Playing.Run(3.5);
            Assert.Equal(2, hits.Count);
            return (hits[0].Damage, hits[1].Damage);
        }
    }

    [Theory]
    [InlineData(false, false, false, 10, 8)]
    [InlineData(false, true, false, 10, 8)]
    [InlineData(true, true, false, 30, 4)]
    [InlineData(false, false, true, 60, 4)]
    [InlineData(true, true, true, 60, 4)]
    public void Resilience_brings_the_bastion_sooner(bool hasValor, bool isResilient, bool isBlessed, int times, float rest)
    {
        Arm("IronSwordShield", 1);
        if (hasValor)
            hero.AddAura("ValorAura");
        if (isResilient)
            Learn(194);
        if (isBlessed)
            abilities.AddTalentModifier("BraveheartCelestial1Perk", []);
        abilities.Of<SwordAndShieldTalents>().BastionResilience(new() { count = 60, chance = 3, cooldown = 2 });
        int came = 0;
        for (int i = 0; i < 1000; i++)
        {
            abilities.Of<SwordAndShieldTalents>().Bastion(new() { power = 10, chance = 10, cooldown = 8 });
            came += abilities.Of<SwordAndShieldTalents>().bastionOnCooldown ? 1 : 0;
            abilities.Of<SwordAndShieldTalents>().bastionOnCooldown = false;
        }
        Assert.InRange(came, times * 10 - 60, times * 10 + 60);
        Playing.Run(9);
        while (!abilities.Of<SwordAndShieldTalents>().bastionOnCooldown)
            abilities.Of<SwordAndShieldTalents>().Bastion(new() { power = 10, chance = 10, cooldown = 8 });
        Assert.Equal(rest, Playing.RunUntil(() => !abilities.Of<SwordAndShieldTalents>().bastionOnCooldown), 0.1);
    }

    [Theory]
    [InlineData(false, 6)]
    [InlineData(true, 12)]
    public void Two_blades_drop_on_each_victim(bool isForAll, int count)
    {
        Arm("IronBlades", 1);
        if (isForAll)
        {
            Learn(92);
            // Out of the blades' own reach, but beside their victim.
            Playing.AddEnemy(new(2, 0, 2.5f), 1e6f);
            ST.EnemyManager.activeEnemies.RemoveAt(1);
        }
        abilities.Of<DoubleBladeTalents>().DeathFromAbove(new() { power = 30, count = 3 });
        Playing.Run(2);
        Assert.Equal(Enumerable.Repeat(30f, count), hits.Select(hit => hit.Damage));
    }

    [Fact]
    public void A_chain_sweeps_farther_and_harder()
    {
        Arm("IronBlades", 0);
        Playing.AddEnemy(new(0, 0, 6.8f), 1e6f);
        abilities.Of<DoubleBladeTalents>().FanOfKnives(new() { power = 100 });
        Assert.Empty(hits);
        abilities.AddTalentModifier("LilChainsChainSweep", [40, 25]);
        abilities.Of<DoubleBladeTalents>().FanOfKnives(new() { power = 100 });
        Assert.Equal(125, hits.Single().Damage);
    }

    [Fact]
    public void Repeated_damage_is_not_repeated_again()
    {
        Arm("IronBlades", 0);
        var enemy = Playing.AddEnemy(new(0, 0, 9), 1e6f);
        abilities.Of<DoubleBladeTalents>().ChainReaction(new() { power = 50, chance = 100, talentId = 200 });
        hero.DealDamage(enemy, 100, damageSource: "Talent_1");
        Assert.Single(hits);
        hero.AddAura("MasterAssasinCritChance");
        hero.DealDamage(enemy, 100, damageSource: "Talent_1");
        Assert.Equal([100, 100, 50], hits.Select(hit => hit.Damage).OrderDescending());
    }

    [Fact]
    public void Further_points_in_the_art_of_dodge_count_at_once()
    {
        Arm("IronBlades", 1);
        float before = hero.stats.GetUnCappedStat(Stat.CriticalDamage);
        foreach (int power in new[] { 3, 15 })
            abilities.Of<DoubleBladeTalents>().ArtOfDodgeEnable(new() { stat = Stat.CriticalDamage, power = power, duration = 4, cooldown = 10 });
        ST.EnemyManager.activeEnemies[0].DealDamage(hero, 1);
        Assert.Equal(before + 15, hero.stats.GetUnCappedStat(Stat.CriticalDamage));
    }

    [Fact]
    public void There_is_one_colossus_and_it_takes_its_armour_along()
    {
        Arm("IronBlades", 1);
        abilities.Of<DoubleBladeTalents>().SetShadowColossusParams(new() { power = 40, count = 15, duration = 5 });
        float before = hero.stats.GetUnCappedStat(Stat.Armor);
        abilities.Of<DoubleBladeTalents>().ShadowyConstruct(93);
        abilities.Of<DoubleBladeTalents>().ShadowyConstruct(93);
        Assert.Equal(before + 15, hero.stats.GetUnCappedStat(Stat.Armor));
        Playing.Run(4.5);
        Assert.True(hits.Count > 1 && hits.All(hit => hit.Damage == 40));
        Playing.Run(2);
        Assert.Equal((before, false), (hero.stats.GetUnCappedStat(Stat.Armor), abilities.Of<DoubleBladeTalents>().shadowyConstructActive));
    }

    /// <summary>Blows of 100 without chance, and so many enemies before the hero.</summary>
    private void Arm(string weapon, int enemies)
    {
        hero.Give(weapon);
        Playing.Run(0.5);
        for (int i = 0; i < enemies; i++)
            Playing.AddEnemy(new(i - (enemies - 1) / 2f, 0, 2.5f), 1e6f);
        Playing.Run(0.5);
        hero.stats.SetStat(Stat.CriticalChance, -100);
        hero.stats.SetStat(Stat.ArmorPenetration, 0);
        hero.defaultDamageInfo = null;
        Playing.Run(0.1);
        hero.cachedDamage = 100;
        began = Time.Now;
    }

    private void Learn(int talent) => hero.talents.AddTalent(new() { data = new TalentData { id = talent }.DeepCopy() }, 1);
}
