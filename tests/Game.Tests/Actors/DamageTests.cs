using System.Numerics;

namespace Game.Tests;

public class DamageTests
{
    private static readonly DamageInfo plain = new(
        canCrit: false, canTriggerBloodVfx: false, canLifeSteal: false, canKnockback: false, FloatingTextType.Normal);
    private static readonly DamageInfo critical = new(
        canCrit: true, canTriggerBloodVfx: false, canLifeSteal: false, canKnockback: false, FloatingTextType.Normal);

    private readonly PlayerController hero = TestGame.StartWithHero().SetHealth(1000);

    private static float HealthOf(QVActor actor) => actor.stats.GetActualStatCapped(Stat.CurrentHp);

    [Theory]
    [InlineData(90, 0, -1, 50)]
    [InlineData(270, 0, -1, 25)]
    [InlineData(0, 0, -1, 100)]
    [InlineData(90, 90, -1, 100)]
    [InlineData(0, 50, -1, 150)]
    [InlineData(500, 30, 0, 130)]
    public void Armor_of_90_halves_damage_and_penetration_can_exceed_armor(float armor, float penetration, float armorOverride, float expected)
    {
        hero.stats.SetStat(Stat.Armor, armor);
        Assert.Equal(expected, hero.ProcessArmor(100, penetration, armorOverride), 0.001f);
    }

    public static TheoryData<string, Action<PlayerController, Enemy>, float> HeroHits => new()
    {
        { "plain", (hero, enemy) => hero.DealDamage(enemy, 100, plain), 100 },
        { "zero", (hero, enemy) => hero.DealDamage(enemy, 0, plain), 0 },
        { "base damage", (hero, enemy) =>
            {
                hero.cachedDamage = 70;
                hero.DealDamage(enemy, damageInfo: plain);
            }, 70 },
        { "armor", (hero, enemy) =>
            {
                enemy.stats.SetStat(Stat.Armor, 90);
                hero.DealDamage(enemy, 100, plain);
            }, 50 },
        { "ignored armor", (hero, enemy) =>
            {
                enemy.stats.SetStat(Stat.Armor, 90);
                hero.DealDamage(enemy, 100, plain, ignoreArmor: true);
            }, 100 },
        { "penetration above armor", (hero, enemy) =>
            {
                enemy.stats.SetStat(Stat.Armor, 500);
                hero.stats.SetStat(Stat.ArmorPenetration, 30);
                hero.DealDamage(enemy, 100, plain, penetrateActiveArmor: true);
            }, 130 },
        { "critical", (hero, enemy) =>
            {
                hero.stats.SetStat(Stat.CriticalDamage, 50);
                hero.DealDamage(enemy, 100, critical);
            }, 200 },
        { "half critical", (hero, enemy) =>
            {
                hero.stats.SetStat(Stat.CriticalDamage, 50);
                hero.DealDamage(enemy, 100, critical, amplificationEffectiveness: 0.5f);
            }, 175 },
        { "no amplification", (hero, enemy) => hero.DealDamage(enemy, 100, critical, ignoreDamageAmplifications: true), 100 },
        { "Slayer against a boss", (hero, enemy) =>
            {
                hero.stats.SetStat(Stat.Slayer, 20);
                enemy.genericType = EnemyGenericType.BossMob;
                hero.DealDamage(enemy, 100, plain);
            }, 120 },
        { "Slayer against an elite", (hero, enemy) =>
            {
                hero.stats.SetStat(Stat.Slayer, 20);
                enemy.genericType = EnemyGenericType.EliteMob;
                hero.DealDamage(enemy, 100, plain);
            }, 100 },
        { "target takes more damage", (hero, enemy) =>
            {
                enemy.stats.SetStat(Stat.IncreasedDamageTaken, 30);
                hero.DealDamage(enemy, 100, plain);
            }, 130 },
    };

    [Theory]
    [MemberData(nameof(HeroHits))]
    public void Hero_deals_the_expected_damage(string name, Action<PlayerController, Enemy> hit, float expected)
    {
        _ = name;
        var enemy = TestGame.AddEnemy(new(0, 0, 3));
        hero.stats.SetStat(Stat.CriticalChance, 100);
        float reported = -1;
        hero.OnDamageDone += (_, amount, _) => reported = amount;
        hit(hero, enemy);
        Assert.Equal(expected, reported, 0.001f);
        Assert.Equal(1000 - expected, HealthOf(enemy), 0.001f);
    }

    [Theory]
    [InlineData(true, 900)]
    [InlineData(false, 1000)]
    public void Trial_items_only_damage_training_dummies(bool isDummy, float expected)
    {
        var enemy = TestGame.AddEnemy(new(0, 0, 3));
        enemy.isTestDummy = isDummy;
        hero.inventory.testItemEquipped = true;
        hero.DealDamage(enemy, 100, plain);
        Assert.Equal(expected, HealthOf(enemy));
    }

    [Fact]
    public void Enemies_but_not_the_hero_deal_more_damage_in_later_waves()
    {
        var enemy = TestGame.AddEnemy(new(0, 0, 3));
        ST.GameplayManager.gameMode = GameMode.ProvingGrounds;
        ST.GameplayManager.provingGroundsController.currentWave = 10;
        enemy.DealDamage(hero, 100);
        hero.DealDamage(enemy, 100, plain);
        Assert.Equal((898, 900), (HealthOf(hero), HealthOf(enemy)));
    }

    [Fact]
    public void Untargetable_enemy_can_attack_but_not_during_a_tutorial()
    {
        var enemy = TestGame.AddEnemy(new(0, 0, 3));
        enemy.cantBeTargeted = true;
        enemy.DealDamage(hero, 100);
        Assert.Equal(900, HealthOf(hero));
        TestInput.Wait(1);
        enemy.teaching.Set(this, true);
        enemy.DealDamage(hero, 100);
        Assert.Equal(900, HealthOf(hero));
    }

    [Fact]
    public void Damage_to_hero_depends_on_armor_and_other_defensive_stats()
    {
        hero.stats.SetStat(Stat.IncreasedDamageTaken, 50);
        hero.stats.SetStat(Stat.Armor, 90);
        hero.stats.SetStat(Stat.DamageReduction, 20);
        var reported = new List<string>();
        hero.OnGetHitProvidesDamageBeforeMitigation += amount => reported.Add($"before {amount}");
        hero.OnGetHit += damager => reported.Add($"hit by {damager?.Name ?? "nobody"}");
        hero.OnGetHitProvidesDamage += amount => reported.Add($"hit {amount}");
        hero.TakeDamage(100);
        TestInput.Wait(1);
        // Armor must reduce the damage only once. The attacker has already applied it.
        TestGame.AddEnemy(new(0, 0, 3)).DealDamage(hero, 200);
        Assert.Equal(["before 100", "hit by nobody", "hit 60", "before 100", "hit by Enemy", "hit 120"], reported);
        Assert.Equal(1000 - 180, HealthOf(hero));
    }

    [Fact]
    public void Hits_in_quick_succession_push_the_heros_body_farther()
    {
        var enemy = TestGame.AddEnemy(new(0, 0, 3));
        var body = hero.bodyTransform = SceneObject.Create("Body", hero.Transform).Transform;
        enemy.DealDamage(hero, 10);
        TestInput.Wait(0.06);
        float push = -body.LocalPosition.Z;
        Assert.True(push > 0.05f);
        TestInput.Wait(0.06);
        enemy.DealDamage(hero, 10);
        TestInput.Wait(0.06);
        Assert.True(-body.LocalPosition.Z > push * 1.2f);
    }

    [Fact]
    public void Dodged_hit_deals_no_damage_but_the_attacker_still_reports_it()
    {
        var enemy = TestGame.AddEnemy(new(0, 0, 3));
        hero.coreAbilities.guaranteedDodge = true;
        var reported = new List<string>();
        hero.coreAbilities.OnStatAbilityTrigger += reported.Add;
        enemy.OnDamageDone += (_, amount, source) => reported.Add($"{source} {amount}");
        enemy.DealDamage(hero, 100, damageSource: "Bite");
        Assert.Equal(1000, HealthOf(hero));
        enemy.DealDamage(hero, 100, damageSource: "Bite", ignoreArmor: true);
        Assert.Equal(900, HealthOf(hero));
        Assert.Equal(["Dodge", "Bite 100", "Bite 100"], reported);
    }

    [Fact]
    public void Health_stops_at_zero_and_enemy_dies_only_once()
    {
        var enemy = TestGame.AddEnemy(new(0, 0, 3), health: 50);
        int deaths = 0;
        ((QVActor)enemy).OnDeath += () => deaths++;
        hero.DealDamage(enemy, 80, plain);
        hero.DealDamage(enemy, 80, plain);
        Assert.Equal((0, 1, true), (enemy.stats.GetUnCappedStat(Stat.CurrentHp), deaths, enemy.IsDead));

        var immune = TestGame.AddEnemy(new(0, 0, 3));
        immune.immunity.Set(this, true);
        hero.DealDamage(immune, 80, plain);
        Assert.Equal(1000, HealthOf(immune));
        immune.InstantDeath();
        Assert.True(immune.IsDead);
    }

    [Fact]
    public void Shielded_enemy_reports_hits_but_loses_no_health()
    {
        var enemy = TestGame.AddEnemy(new(0, 0, 3));
        enemy.actualDamageTakenPrevented = true;
        float reportedDamage = 0;
        enemy.OnGetHitProvidesDamage += amount => reportedDamage += amount;
        hero.DealDamage(enemy, 80, plain);
        Assert.Equal((80, 1000), (reportedDamage, HealthOf(enemy)));
    }

    [Fact]
    public void New_slow_replaces_the_old_one_but_ends_at_the_same_time()
    {
        var walker = SceneObject.Create("Walker").Add<Walker>();
        var speeds = new List<float>();
        walker.SetSlow(50, 4);
        RecordSpeed();
        TestInput.Wait(1);
        walker.SetSlow(20, 4);
        RecordSpeed();
        TestInput.Wait(2.9);
        RecordSpeed();
        TestInput.Wait(0.2);
        RecordSpeed();
        Assert.Equal([5, 8, 8, 10], speeds);

        void RecordSpeed() => speeds.Add(walker.stats.GetUnCappedStat(Stat.MovementSpeed));
    }

    private sealed class Walker : QVActor
    {
        public override float OnGetDefaultMovementSpeed() => 10;
    }

    [Fact]
    public void Knockback_has_a_cooldown()
    {
        var enemy = TestGame.AddEnemy(new(0, 0, 3));
        enemy.rb = enemy.Object.Add<Body>();
        enemy.KnockBack(hero.Transform, 2);
        Assert.Equal(new Vector3(0, 0, 2), enemy.rb.Velocity);
        enemy.KnockBack(hero.Transform, 2);
        Assert.Equal(new Vector3(0, 0, 2), enemy.rb.Velocity);
        enemy.KnockBack(hero.Transform, 2, Vector3.UnitY * 5, 0.5f, overrideKnock: true);
        Assert.Equal(new Vector3(0, 1, 4), enemy.rb.Velocity);
        // The cooldown also ends while the enemy is inactive.
        enemy.Object.Active = false;
        TestInput.Wait(1.6);
        enemy.Object.Active = true;
        Assert.False(enemy.isKnockbackOnCooldown);
    }
}
