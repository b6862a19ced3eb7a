using System.Numerics;

namespace Game.Tests;

/// <summary>Tests the talents for greatswords, sword and shield, and double blades: which enemies they hit, when, and for how much damage.</summary>
public class MeleeTalentTests
{
    private readonly PlayerController hero = ArmedHero.Create();
    private readonly TalentAbilities abilities;
    private readonly List<(string Name, float Damage, double At)> hits = [];
    private double began;

    public MeleeTalentTests()
    {
        Rng.Seed(6);
        ST.MasteryManager.masteryCacheQueue.Clear();
        abilities = hero.talentAbilities;
        hero.OnDamageDone += (hitActor, amount, source) =>
        {
            if (source!.StartsWith("Talent_"))
                hits.Add((hitActor.Name, MathF.Round(amount, 2), Math.Round(Time.Now - began, 1)));
        };
    }

    [Theory]
    [InlineData(1, 65)]
    [InlineData(2, 40)]
    public void Whirlwind_scales_with_attack_speed_and_hits_a_single_enemy_harder(int enemies, float damage)
    {
        hero.stats.SetStat(Stat.AttackSpeed, 50);
        Arm("IronGreatsword", enemies);
        int normalHits = 0, attacksBefore = hero.attackCount;
        hero.OnDamageDone += (_, _, source) => normalHits += source!.StartsWith("Talent_") ? 0 : 1;
        abilities.Of<TwoHandedTalents>().Whirlwind(new() { power = 40, count = 25, duration = 6, everyXSeconds = 1, effectOwner = hero });
        TestInput.Wait(3);
        // The hero doesn't attack during the whirlwind, but attacks are still counted. Otherwise talents that trigger every few attacks would pause.
        Assert.Equal((0, attacksBefore + 4, true), (normalHits, hero.attackCount, hero.AttackDisabledByAnActiveTalent));
        TestInput.Wait(3);
        Assert.Equal([0, 0.7, 1.3, 2, 2.7, 3.3], hits.Select(hit => hit.At).Distinct());
        Assert.All(hits, hit => Assert.Equal(damage, hit.Damage));
        Assert.True(normalHits > 0 && !hero.rotationBeingChangedExternally);
    }

    /// <summary>Otherwise the effects would hide the enemies' attacks. Against one or two enemies, they keep their full strength.</summary>
    [Theory]
    [InlineData(2, false)]
    [InlineData(7, true)]
    public void Lasting_effects_step_back_if_several_enemies_are_near(int enemies, bool stepsBack)
    {
        Arm("IronGreatsword", enemies);
        abilities.Of<TwoHandedTalents>().Whirlwind(new() { power = 40, count = 25, duration = 6, everyXSeconds = 1, effectOwner = hero });
        TestInput.Wait(2);
        var ring = Scene.FindAll<StepsBack>().SelectMany(effect => effect.Object.GetAllInChildren<GroundShape>()).First();
        Assert.Equal(stepsBack, StepsBack.OpacityOf(ring) < 0.5f);
        Assert.Equal(!stepsBack, StepsBack.OpacityOf(ring) == 1);
    }

    [Fact]
    public void Large_pieces_of_effects_are_faint_from_the_beginning()
    {
        CameraRig.Danger = 1;
        var effect = new SceneObject("Blast");
        effect.Add<StepsBack>();
        var ground = effect.Add<GroundShape>();
        Assert.Equal((true, true), (StepsBack.OpacityOf(ground, 5) < 0.5f, StepsBack.OpacityOf(ground, 1) == 1));
        CameraRig.Danger = 0;
    }

    /// <summary>Otherwise the enemies would disappear behind lightning and sparks.</summary>
    [Theory]
    [InlineData(6, 6, 1)]
    [InlineData(10, 6, 0.77f)]
    public void Attacks_that_hit_a_crowd_show_small_effects(int enemies, int bolts, float size)
    {
        Arm("IronGreatsword", enemies);
        abilities.Of<TwoHandedTalents>().Whirlwind_Thunder(new() { power = 6, duration = 3, everyXSeconds = 1, effectOwner = hero });
        TestInput.Wait(0.05);
        var strikes = Scene.Roots.Where(static root => root.Name.StartsWith("SmallLightning")).ToList();
        Assert.Equal((enemies, bolts), (strikes.Count, strikes.Count(static strike => strike.GetInChildren<JaggedBolt>() is { Object.ActiveInHierarchy: true })));
        Assert.Equal(size, strikes.Min(static strike => strike.Transform.LocalScale.X), 0.01f);
    }

    [Fact]
    public void Hero_lowers_his_arms_after_a_whirlwind_that_ends_while_a_window_is_open()
    {
        var whirling = HeroGround.Enter();
        whirling.Give("IronGreatsword");
        TestInput.Wait(0.5);
        Scene.FindFirst<TestGround>()!.UseTalent(4);
        Assert.Equal("Whirlwind", whirling.animator.GetCurrentAnim());
        whirling.coveredByUi.Set(this, true);
        TestInput.Wait(3.5);
        whirling.coveredByUi.Set(this, false);
        TestInput.Wait(0.1);
        Assert.Equal("TwoHanded_Idle", whirling.animator.GetCurrentAnim());
    }

    [Fact]
    public void Landing_hero_keeps_his_pose_when_an_ability_ends()
    {
        var landing = HeroGround.Enter();
        landing.Give("IronSwordShield");
        TestInput.Wait(0.5);
        landing.talentAbilities.Of<SwordAndShieldTalents>().JusticeRains(new() { count = 1, effectOwner = landing });
        TestInput.Wait(0.15);
        landing.Run(landing.HeroicLanding());
        TestInput.Wait(1.2);
        Assert.Equal("HeroicLanding", landing.animator.GetCurrentAnim());
    }

    [Fact]
    public void Rounding_errors_add_no_hit_at_the_end()
    {
        hero.stats.SetStat(Stat.AttackSpeed, 15);
        Arm("IronGreatsword", 1);
        abilities.Of<TwoHandedTalents>().Whirlwind_Thunder(new() { power = 40, duration = 3, everyXSeconds = 0.5f });
        TestInput.Wait(3);
        Assert.Equal(6, hits.Count);
    }

    [Fact]
    public void Ability_deals_damage_even_if_its_visual_effect_is_missing()
    {
        Arm("IronGreatsword", 1);
        ST.MasteryManager.loadedMasteryPrefabs.Remove("WhirlwindThunder");
        abilities.Of<TwoHandedTalents>().Whirlwind_Thunder(new() { power = 40, duration = 2, everyXSeconds = 1 });
        TestInput.Wait(3);
        Assert.Equal([40, 40], hits.Select(hit => hit.Damage));
    }

    [Fact]
    public void Shockwave_hits_each_enemy_in_its_way_once()
    {
        Arm("IronGreatsword", 1);
        foreach (float distance in new[] { 5.5f, 9, 14 })
            TestGame.AddEnemy(new(0, 0, distance), 1e6f);
        abilities.Of<TwoHandedTalents>().Slam_Shockwave(new() { power = 40 });
        TestInput.Wait(2);
        Assert.Equal([40, 40, 40, 40], hits.Select(hit => hit.Damage));
    }

    [Theory]
    [InlineData(false, 1, 0.4)]
    [InlineData(true, 3, 0)]
    public void Celestial_callings_hit_one_target_or_all_of_them(bool isForAll, int hitCount, double at)
    {
        Arm("IronGreatsword", 3);
        if (isForAll)
            Learn(23);
        abilities.Of<TwoHandedTalents>().CelestialCallings(new() { power = 50, chance = 100 });
        TestInput.Wait(1);
        Assert.Equal(Enumerable.Repeat((50f, at), hitCount), hits.Select(hit => (hit.Damage, hit.At)));
    }

    [Fact]
    public void Ultimate_judgment_hits_repeatedly_with_equal_delays()
    {
        Arm("IronGreatsword", 1);
        abilities.Of<TwoHandedTalents>().UltimateJudgment(new() { power = 50, count = 3 });
        TestInput.Wait(4);
        Assert.Equal([1.7, 2.2, 2.7], hits.Select(hit => hit.At));
    }

    [Fact]
    public void Thrown_shield_hits_twice_and_explodes_at_the_second_hit()
    {
        Arm("IronSwordShield", 1);
        var shield = hero.activeWeapons[0].secondaryPart!.gameObject.Transform;
        var (hand, size) = (shield.Parent, shield.LocalScale);
        Learn(187);
        abilities.Of<SwordAndShieldTalents>().ExplosiveThrow(new() { power = 30, count = 2 });
        abilities.Of<SwordAndShieldTalents>().ShieldThrow(new() { power = 80 });
        TestInput.Wait(1);
        Assert.Null(shield.Parent);
        // While the shield is away, it can't be thrown again.
        abilities.Of<SwordAndShieldTalents>().ShieldThrow(new() { power = 80 });
        TestInput.Wait(2);
        Assert.Equal([80, 80, 30], hits.Select(hit => hit.Damage));
        Assert.Equal((hand, size, false), (shield.Parent, shield.LocalScale, abilities.Of<SwordAndShieldTalents>().shieldThrowInAction));
    }

    [Fact]
    public void Shield_slam_waits_until_a_thrown_shield_is_back()
    {
        Arm("IronSwordShield", 1);
        Learn(184);
        abilities.Of<SwordAndShieldTalents>().ShieldThrow(new() { power = 80 });
        TestInput.Wait(1);
        for (int i = 0; i < 2; i++)
            abilities.Of<SwordAndShieldTalents>().ShieldSlam(new() { power = 70, talentId = 184 });
        TestInput.Wait(4);
        Assert.Equal([80, 80, 70], hits.Select(hit => hit.Damage));
    }

    [Fact]
    public void Throwing_without_a_shield_does_not_block_the_ability()
    {
        Arm("IronGreatsword", 1);
        abilities.Of<SwordAndShieldTalents>().ShieldThrow(new() { power = 80 });
        TestInput.Wait(1);
        Assert.False(abilities.Of<SwordAndShieldTalents>().shieldThrowInAction);
    }

    [Fact]
    public void Valor_and_fury_increase_the_damage_of_their_abilities()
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
            TestInput.Wait(3.5);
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
    public void Resilience_makes_Bastion_more_likely_and_shortens_its_cooldown(bool hasValor, bool isResilient, bool isBlessed, int chance, float cooldown)
    {
        Arm("IronSwordShield", 1);
        if (hasValor)
            hero.AddAura("ValorAura");
        if (isResilient)
            Learn(194);
        if (isBlessed)
            abilities.AddTalentModifier("BraveheartCelestial1Perk", []);
        abilities.Of<SwordAndShieldTalents>().BastionResilience(new() { count = 60, chance = 3, cooldown = 2 });
        int triggered = 0;
        for (int i = 0; i < 1000; i++)
        {
            abilities.Of<SwordAndShieldTalents>().Bastion(new() { power = 10, chance = 10, cooldown = 8 });
            triggered += abilities.Of<SwordAndShieldTalents>().bastionOnCooldown ? 1 : 0;
            abilities.Of<SwordAndShieldTalents>().bastionOnCooldown = false;
        }
        Assert.InRange(triggered, chance * 10 - 60, chance * 10 + 60);
        TestInput.Wait(9);
        while (!abilities.Of<SwordAndShieldTalents>().bastionOnCooldown)
            abilities.Of<SwordAndShieldTalents>().Bastion(new() { power = 10, chance = 10, cooldown = 8 });
        Assert.Equal(cooldown, TestInput.WaitUntil(() => !abilities.Of<SwordAndShieldTalents>().bastionOnCooldown), 0.1);
    }

    [Theory]
    [InlineData(false, 6)]
    [InlineData(true, 12)]
    public void Death_from_above_drops_two_blades_on_each_target(bool isForAll, int count)
    {
        Arm("IronBlades", 1);
        if (isForAll)
        {
            Learn(92);
            // This enemy can't be a target itself, but is next to one.
            TestGame.AddEnemy(new(2, 0, 2.5f), 1e6f);
            ST.EnemyManager.activeEnemies.RemoveAt(1);
        }
        abilities.Of<DoubleBladeTalents>().DeathFromAbove(new() { power = 30, count = 3 });
        TestInput.Wait(2);
        Assert.Equal(Enumerable.Repeat(30f, count), hits.Select(hit => hit.Damage));
    }

    [Fact]
    public void Pet_adds_range_and_damage_to_fan_of_knives()
    {
        Arm("IronBlades", 0);
        TestGame.AddEnemy(new(0, 0, 6.8f), 1e6f);
        abilities.Of<DoubleBladeTalents>().FanOfKnives(new() { power = 100 });
        Assert.Empty(hits);
        abilities.AddTalentModifier("LilChainsChainSweep", [40, 25]);
        abilities.Of<DoubleBladeTalents>().FanOfKnives(new() { power = 100 });
        Assert.Equal(125, hits.Single().Damage);
    }

    [Fact]
    public void Chain_reaction_does_not_repeat_its_own_damage()
    {
        Arm("IronBlades", 0);
        var enemy = TestGame.AddEnemy(new(0, 0, 9), 1e6f);
        abilities.Of<DoubleBladeTalents>().ChainReaction(new() { power = 50, chance = 100, talentId = 200 });
        hero.DealDamage(enemy, 100, damageSource: "Talent_1");
        Assert.Single(hits);
        hero.AddAura("MasterAssasinCritChance");
        hero.DealDamage(enemy, 100, damageSource: "Talent_1");
        Assert.Equal([100, 100, 50], hits.Select(hit => hit.Damage).OrderDescending());
    }

    [Fact]
    public void Upgraded_art_of_dodge_takes_effect_immediately()
    {
        Arm("IronBlades", 1);
        float before = hero.stats.GetUnCappedStat(Stat.CriticalDamage);
        foreach (int power in new[] { 3, 15 })
            abilities.Of<DoubleBladeTalents>().ArtOfDodgeEnable(new() { stat = Stat.CriticalDamage, power = power, duration = 4, cooldown = 10 });
        ST.EnemyManager.activeEnemies[0].DealDamage(hero, 1);
        Assert.Equal(before + 15, hero.stats.GetUnCappedStat(Stat.CriticalDamage));
    }

    [Fact]
    public void There_is_only_one_shadow_colossus_and_its_armor_bonus_ends_with_it()
    {
        Arm("IronBlades", 1);
        abilities.Of<DoubleBladeTalents>().SetShadowColossusParams(new() { power = 40, count = 15, duration = 5 });
        float before = hero.stats.GetUnCappedStat(Stat.Armor);
        abilities.Of<DoubleBladeTalents>().ShadowyConstruct(93);
        abilities.Of<DoubleBladeTalents>().ShadowyConstruct(93);
        Assert.Equal(before + 15, hero.stats.GetUnCappedStat(Stat.Armor));
        TestInput.Wait(4.5);
        Assert.True(hits.Count > 1 && hits.All(hit => hit.Damage == 40));
        TestInput.Wait(2);
        Assert.Equal((before, false), (hero.stats.GetUnCappedStat(Stat.Armor), abilities.Of<DoubleBladeTalents>().shadowyConstructActive));
    }

    /// <summary>Equips the hero with a weapon whose hits always deal 100 damage, and places enemies in front of him.</summary>
    private void Arm(string weapon, int enemies)
    {
        hero.Give(weapon);
        TestInput.Wait(0.5);
        for (int i = 0; i < enemies; i++)
            TestGame.AddEnemy(new(i - (enemies - 1) / 2f, 0, 2.5f), 1e6f);
        TestInput.Wait(0.5);
        hero.stats.SetStat(Stat.CriticalChance, -100);
        hero.stats.SetStat(Stat.ArmorPenetration, 0);
        hero.defaultDamageInfo = null;
        TestInput.Wait(0.1);
        hero.cachedDamage = 100;
        began = Time.Now;
    }

    private void Learn(int talent) => hero.talents.AddTalent(new() { data = new TalentData { id = talent }.DeepCopy() }, 1);
}
