using System.Numerics;

namespace Game.Tests;

public class DamageTests
{
    private static readonly DamageInfo plain = new(false, false, false, false, FloatingTextType.Normal);
    private static readonly DamageInfo critical = new(true, false, false, false, FloatingTextType.Normal);

    private readonly PlayerController hero = Playing.StartFight();

    private static float HealthOf(QVActor actor) => actor.stats.GetActualStatCapped(Stat.CurrentHp);

    [Theory]
    [InlineData(90, 0, -1, 50)]
    [InlineData(270, 0, -1, 25)]
    [InlineData(0, 0, -1, 100)]
    [InlineData(90, 90, -1, 100)]
    [InlineData(0, 50, -1, 150)]
    [InlineData(500, 30, 0, 130)]
    public void Armour_halves_at_90_and_penetration_goes_beyond_it(float armor, float penetration, float instead, float expected)
    {
        hero.stats.SetStat(Stat.Armor, armor);
        Assert.Equal(expected, hero.ProcessArmor(100, penetration, instead), 0.001f);
    }

    public static TheoryData<string, Action<PlayerController, Enemy>, float> Blows => new()
    {
        { "plain", (hero, foe) => hero.DealDamage(foe, 100, plain), 100 },
        { "nothing", (hero, foe) => hero.DealDamage(foe, 0, plain), 0 },
        { "base damage", (hero, foe) =>
            {
                hero.cachedDamage = 70;
                hero.DealDamage(foe, damageInfo: plain);
            }, 70 },
        { "through armour", (hero, foe) =>
            {
                foe.stats.SetStat(Stat.Armor, 90);
                hero.DealDamage(foe, 100, plain);
            }, 50 },
        { "armour ignored", (hero, foe) =>
            {
                foe.stats.SetStat(Stat.Armor, 90);
                hero.DealDamage(foe, 100, plain, ignoreArmor: true);
            }, 100 },
        { "penetration raises", (hero, foe) =>
            {
                foe.stats.SetStat(Stat.Armor, 500);
                hero.stats.SetStat(Stat.ArmorPenetration, 30);
                hero.DealDamage(foe, 100, plain, penetrateActiveArmor: true);
            }, 130 },
        { "critical", (hero, foe) =>
            {
                hero.stats.SetStat(Stat.CriticalDamage, 50);
                hero.DealDamage(foe, 100, critical);
            }, 200 },
        { "half critical", (hero, foe) =>
            {
                hero.stats.SetStat(Stat.CriticalDamage, 50);
                hero.DealDamage(foe, 100, critical, amplificationEffectiveness: 0.5f);
            }, 175 },
        { "no amplification", (hero, foe) => hero.DealDamage(foe, 100, critical, ignoreDamageAmplifications: true), 100 },
        { "slayer of bosses", (hero, foe) =>
            {
                hero.stats.SetStat(Stat.Slayer, 20);
                foe.genericType = EnemyGenericType.BossMob;
                hero.DealDamage(foe, 100, plain);
            }, 120 },
        { "no slayer of elites", (hero, foe) =>
            {
                hero.stats.SetStat(Stat.Slayer, 20);
                foe.genericType = EnemyGenericType.EliteMob;
                hero.DealDamage(foe, 100, plain);
            }, 100 },
        { "marked target", (hero, foe) =>
            {
                foe.stats.SetStat(Stat.IncreasedDamageTaken, 30);
                hero.DealDamage(foe, 100, plain);
            }, 130 },
    };

    [Theory]
    [MemberData(nameof(Blows))]
    public void A_blow_of_the_hero(string name, Action<PlayerController, Enemy> strike, float expected)
    {
        _ = name;
        var foe = Playing.AddEnemy(new(0, 0, 3));
        hero.stats.SetStat(Stat.CriticalChance, 100);
        float told = -1;
        hero.OnDamageDone += (_, amount, _) => told = amount;
        strike(hero, foe);
        Assert.Equal(expected, told, 0.001f);
        Assert.Equal(1000 - expected, HealthOf(foe), 0.001f);
    }

    [Fact]
    public void Waves_strengthen_enemies_but_not_the_hero()
    {
        var foe = Playing.AddEnemy(new(0, 0, 3));
        ST.GameplayManager.gameMode = GameMode.ProvingGrounds;
        ST.GameplayManager.provingGroundsController.currentWave = 10;
        foe.DealDamage(hero, 100);
        hero.DealDamage(foe, 100, plain);
        Assert.Equal((898, 900), (HealthOf(hero), HealthOf(foe)));
    }

    [Fact]
    public void Who_cannot_be_aimed_at_strikes_but_nobody_does_in_a_lesson()
    {
        var foe = Playing.AddEnemy(new(0, 0, 3));
        foe.cantBeTargeted = true;
        foe.DealDamage(hero, 100);
        Assert.Equal(900, HealthOf(hero));
        Playing.Run(1);
        foe.disabledByTutorial = true;
        foe.DealDamage(hero, 100);
        Assert.Equal(900, HealthOf(hero));
    }

    [Fact]
    public void The_hero_suffers_what_marks_armour_and_reduction_leave()
    {
        hero.stats.SetStat(Stat.IncreasedDamageTaken, 50);
        hero.stats.SetStat(Stat.Armor, 90);
        hero.stats.SetStat(Stat.DamageReduction, 20);
        var told = new List<string>();
        hero.OnGetHitProvidesDamageBeforeMitigation += amount => told.Add($"before {amount}");
        hero.OnGetHit += damager => told.Add($"hit by {damager?.Name ?? "nobody"}");
        hero.OnGetHitProvidesDamage += amount => told.Add($"hit {amount}");
        hero.TakeDamage(100);
        Playing.Run(1);
        // Armour counts once, whoever applies it.
        Playing.AddEnemy(new(0, 0, 3)).DealDamage(hero, 200);
        Assert.Equal(["before 100", "hit by nobody", "hit 60", "before 100", "hit by Enemy", "hit 120"], told);
        Assert.Equal(1000 - 180, HealthOf(hero));
    }

    [Fact]
    public void A_dodged_hit_hurts_nobody_and_is_told_by_the_attacker()
    {
        var foe = Playing.AddEnemy(new(0, 0, 3));
        hero.coreAbilities.guaranteedDodge = true;
        var told = new List<string>();
        hero.coreAbilities.OnStatAbilityTrigger += told.Add;
        foe.OnDamageDone += (_, amount, source) => told.Add($"{source} {amount}");
        foe.DealDamage(hero, 100, damageSource: "Bite");
        Assert.Equal(1000, HealthOf(hero));
        foe.DealDamage(hero, 100, damageSource: "Bite", ignoreArmor: true);
        Assert.Equal(900, HealthOf(hero));
        Assert.Equal(["Dodge", "Bite 100", "Bite 100"], told);
    }

    [Fact]
    public void Health_ends_at_zero_and_a_life_once()
    {
        var foe = Playing.AddEnemy(new(0, 0, 3), health: 50);
        int deaths = 0;
        ((QVActor)foe).OnDeath += () => deaths++;
        hero.DealDamage(foe, 80, plain);
        hero.DealDamage(foe, 80, plain);
        Assert.Equal((0, 1, true), (foe.stats.GetUnCappedStat(Stat.CurrentHp), deaths, foe.IsDead));

        var immune = Playing.AddEnemy(new(0, 0, 3));
        immune.isImmune = true;
        hero.DealDamage(immune, 80, plain);
        Assert.Equal(1000, HealthOf(immune));
        immune.InstantDeath();
        Assert.True(immune.IsDead);
    }

    [Fact]
    public void A_shielded_target_feels_hits_without_losing_health()
    {
        var foe = Playing.AddEnemy(new(0, 0, 3));
        foe.actualDamageTakenPrevented = true;
        float felt = 0;
        foe.OnGetHitProvidesDamage += amount => felt += amount;
        hero.DealDamage(foe, 80, plain);
        Assert.Equal((80, 1000), (felt, HealthOf(foe)));
    }

    [Fact]
    public void The_first_slow_to_end_ends_all()
    {
        var walker = SceneObject.Create("Walker").Add<Walker>();
        var seen = new List<float>();
        walker.SetSlow(50, 4);
        Look();
        Playing.Run(1);
        walker.SetSlow(20, 4);
        Look();
        Playing.Run(2.9);
        Look();
        Playing.Run(0.2);
        Look();
        Assert.Equal([5, 8, 8, 10], seen);

        void Look() => seen.Add(walker.stats.GetUnCappedStat(Stat.MovementSpeed));
    }

    private sealed class Walker : QVActor
    {
        public override float OnGetDefaultMovementSpeed() => 10;
    }

    [Fact]
    public void Knockback_pushes_away_once_in_a_while()
    {
        var foe = Playing.AddEnemy(new(0, 0, 3));
        foe.rb = foe.Object.Add<Body>();
        foe.KnockBack(hero.Transform, 2);
        Assert.Equal(new Vector3(0, 0, 2), foe.rb.Velocity);
        foe.KnockBack(hero.Transform, 2);
        Assert.Equal(new Vector3(0, 0, 2), foe.rb.Velocity);
        foe.KnockBack(hero.Transform, 2, Vector3.UnitY * 5, 0.5f, overrideKnock: true);
        Assert.Equal(new Vector3(0, 1, 4), foe.rb.Velocity);
        // Hidden and shown again it can still be pushed.
        foe.Object.Active = false;
        Playing.Run(1.6);
        foe.Object.Active = true;
        Assert.False(foe.isKnockbackOnCooldown);
    }
}
