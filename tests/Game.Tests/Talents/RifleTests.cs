using System.Numerics;

namespace Game.Tests;

public class RifleTests
{
    private readonly PlayerController hero = TestGame.StartWithHero();
    private readonly TalentAbilities abilities;
    private RifleTalents talents => abilities.Of<RifleTalents>();
    private readonly List<(string Name, float Damage)> hits = [];

    public RifleTests()
    {
        hero.targeter = hero.Object.Add<Targeter>();
        hero.Object.Add<QVFollowerController>();
        abilities = hero.UseMastery(WeaponMasteryType.Rifle);
        hero.OnDamageDone += (hitActor, amount, _) => hits.Add((hitActor.Name, amount));
    }

    [Fact]
    public void Shrapnel_hits_a_single_enemy_harder_and_its_surge_spares_bosses()
    {
        var ahead = AddEnemy("ahead", new(0, 0, 4));
        talents.ShrapnelBlast(new() { power = 40, count = 50 });
        TestInput.Wait(1);
        Assert.Equal([("ahead", 60)], hits);

        hits.Clear();
        Learn(66);
        AddEnemy("behind", new(0, 0, -7));
        AddEnemy("boss", new(0, 0, -8), EnemyGenericType.BossMob);
        ahead.Transform.Position = new(0, 0, 12);
        talents.ShrapnelBlast(new() { power = 40, count = 50 });
        TestInput.Wait(1);
        Assert.Equal([("behind", 40)], hits);
    }

    [Theory]
    [InlineData(0, false, 0)]
    [InlineData(2, false, 2)]
    [InlineData(2, true, 6)]
    public void Frag_bomb_explodes_at_each_landing(int jumps, bool isUltimate, int explosions)
    {
        // This enemy is within the range of every explosion.
        AddEnemy("near", new(0, 0, 5));
        if (isUltimate)
            Learn(70);
        talents.FragBlast(new() { power = 10, count = jumps });
        TestInput.Wait(3);
        Assert.Equal(explosions, hits.Count);
        Assert.Null(Scene.Find("FragBomb"));
    }

    [Fact]
    public void Artillery_hits_marked_enemies_after_the_next_attack()
    {
        AddEnemy("one", new(0, 0, 5));
        AddEnemy("two", new(0, 0, -5));
        AddEnemy("far", new(11, 0, 0));
        talents.ArtilleryStrike(new() { power = 50, count = 2 });
        TestInput.Wait(8);
        Assert.Empty(hits);
        hero.OnAttackHitEvent();
        TestInput.Wait(4);
        hero.OnAttackHitEvent();
        TestInput.Wait(4);
        Assert.Equal([("one", 50), ("two", 50)], hits.Order());
        Assert.Empty(abilities.activeSnappers);
    }

    [Fact]
    public void Nuclear_strike_leaves_radiation_if_the_hero_has_learned_it()
    {
        Learn(61);
        talents.RadiationAftermath(new() { power = 5, duration = 3, everyXSeconds = 1 });
        AddEnemy("near", new(6, 0, 0));
        talents.NuclearStrike(new() { power = 80 });
        TestInput.Wait(2.2);
        Assert.Empty(hits);
        TestInput.Wait(4);
        Assert.Equal([("near", 80), ("near", 5), ("near", 5), ("near", 5)], hits);
    }

    [Fact]
    public void Hits_heal_the_hero_until_his_fortification_shield_ends()
    {
        hero.stats.SetStat(Stat.CurrentHp, 500);
        talents.FortificationShield(new() { power = 2, duration = 3, chance = 100 });
        talents.FortificationShield(new() { power = 50, duration = 3, chance = 100 });
        hero.TakeDamage(10, ignoreArmor: true);
        Assert.Equal(510, hero.stats.GetActualStatCapped(Stat.CurrentHp));
        TestInput.Wait(5.1);
        hero.stats.SetStat(Stat.CurrentHp, 500);
        hero.TakeDamage(10, ignoreArmor: true);
        Assert.Equal((490, null), (hero.stats.GetActualStatCapped(Stat.CurrentHp), talents.activeFortificationShield));
    }

    [Theory]
    [InlineData(1, 110)]
    [InlineData(2, 80)]
    public void Beams_of_the_drone_deal_more_damage_than_shells(int targets, float damage)
    {
        hero.Give("HeliblastMkIII", ItemRank.Divine);
        TestInput.Wait(0.5);
        hero.cachedDamage = 100;
        for (int i = 0; i < targets; i++)
            AddEnemy("target", new(i * 5.5f, 0, 5));
        talents.ArtilleryStrike(new() { power = 50, count = targets });
        hero.OnAttackHitEvent();
        TestInput.Wait(4);
        Assert.Contains(hits, hit => hit.Damage == damage);
    }

    [Fact]
    public void Item_replaces_shells_and_nukes_with_beams()
    {
        int beams = 0;
        abilities.followerController!.OnEvent += _ => beams++;
        abilities.AddTalentModifier("HeliblastArtilleryBeam", [50, 100, 200]);
        abilities.AddTalentModifier("HeliblastNuclearBeam", [25]);
        var target = AddEnemy("target", new(0, 0, 5));
        talents.ArtilleryStrike(new() { power = 50, count = 1 });
        hero.OnAttackHitEvent();
        TestInput.Wait(4);
        hero.targeter!.activeTargets.Add(target);
        talents.NuclearStrike(new() { power = 80 });
        Assert.Equal([("target", 100), ("target", 20)], hits);
        Assert.Equal(2, beams);
    }

    /// <summary>At a high attack speed, a second shot that starts too late would replace the next attack instead of adding one.</summary>
    [Fact]
    public void Double_shot_adds_shots_even_at_a_high_attack_speed()
    {
        var shooter = ArmedHero.Create();
        var rifle = shooter.UseMastery(WeaponMasteryType.Rifle).Of<RifleTalents>();
        AddEnemy("target", new(0, 0, 6));
        shooter.Give("BronzeRifle");
        shooter.stats.AddStat(Stat.AttackSpeed, 150);
        int shots = 0;
        shooter.OnAttackHit += _ => shots++;
        TestInput.Wait(10);
        int normalShots = shots;
        shooter.OnAttackHit += count =>
        {
            if (count % 4 == 0)
                rifle.DoubleShot(default);
        };
        TestInput.Wait(10);
        Assert.True(shots - normalShots > normalShots * 1.15f, $"{normalShots}, {shots - normalShots}");
    }

    private void Learn(int talent) => hero.talents.AddTalent(new() { data = new TalentData { id = talent }.DeepCopy() }, 1);

    private static Enemy AddEnemy(string name, Vector3 position, EnemyGenericType kind = EnemyGenericType.NormalMob)
    {
        var enemy = TestGame.AddEnemy(position, 10000, kind);
        enemy.Name = name;
        return enemy;
    }
}
