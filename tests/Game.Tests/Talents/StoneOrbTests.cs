using System.Numerics;

namespace Game.Tests;

public class StoneOrbTests
{
    private readonly PlayerController hero = ArmedHero.Create();
    private readonly TalentAbilities abilities;
    private StoneOrbTalents talents => abilities.Of<StoneOrbTalents>();
    private readonly List<(int Damage, string Source)> hits = [];

    public StoneOrbTests()
    {
        abilities = hero.UseMastery(WeaponMasteryType.StoneOrb);
        hero.OnDamageDone += (_, amount, source) =>
        {
            // Ignore normal attacks.
            if (source!.StartsWith("Talent_"))
                hits.Add(((int)MathF.Round(amount), source));
        };
    }

    private float Armor => hero.stats.GetUnCappedStat(Stat.Armor);

    [Theory]
    [InlineData(0.5, 0)]
    [InlineData(5.2, 3)]
    public void Stone_shield_breaks_if_it_takes_too_much_damage_in_a_short_time(double secondsBetweenHits, float remainingArmor)
    {
        talents.StoneShield(new() { count = 3, cooldown = 2 });
        Assert.Equal(3, Armor);
        Hurt(30);
        // The visible stones show how much damage the shield can still take.
        Assert.Equal(2, abilities.activeSnappers[0].transform!.Object.Find("Stones")!.Transform.Children.Count(stone => stone.Object.Active));
        TestInput.Wait(secondsBetweenHits);
        Hurt(30);
        Assert.Equal(remainingArmor, Armor);
        TestInput.Wait(3);
        // A broken shield doesn't return by itself.
        Assert.Equal(remainingArmor, Armor);
    }

    /// <summary>The talents are reapplied several times while the shield is on cooldown.</summary>
    [Fact]
    public void Restored_stone_shield_counts_damage_only_once()
    {
        Learn(142);
        talents.StoneShield(new() { count = 3, cooldown = 2 });
        Hurt(60);
        for (int i = 0; i < 3; i++)
            talents.StoneShield(new() { count = 4, cooldown = 2 });
        Assert.Equal(0, Armor);
        TestInput.Wait(2.1);
        Assert.Equal(4, Armor);
        Hurt(30);
        Assert.Equal(4, Armor);
        ST.MasteryManager.ForceRebuildTalents();
        Assert.Equal((0, 0, true), (Armor, abilities.activeSnappers.Count, abilities.updateTick is null));
    }

    [Theory]
    [InlineData(false, 10)]
    [InlineData(true, 22)]
    public void Fragments_of_a_broken_stone_shield_damage_nearby_enemies(bool isCelestial, int tick)
    {
        var ticks = new List<(int, DecayingDamageType)>();
        hero.OnDecayingDamageDone += (type, amount, _, _) => ticks.Add(((int)MathF.Round(amount), type));
        var enemy = TestGame.AddEnemy(new(0, 0, 5), 1e6f);
        enemy.stats.SetStat(Stat.Armor, 0);
        Learn(145, 148);
        if (isCelestial)
            abilities.AddTalentModifier("WardenCelestial", [20]);
        talents.ShatteringFragments(new() { power = 40 });
        talents.PiercingSplinters(new() { power = 10, duration = 3, everyXSeconds = 1 });
        talents.StoneShield(new() { cooldown = 2 });
        Hurt(60);
        TestInput.Wait(4);
        Assert.Equal([(40, "Talent_145")], hits);
        Assert.InRange(ticks.Count, 2, 3);
        Assert.All(ticks, done => Assert.Equal((tick, isCelestial ? DecayingDamageType.Fire : DecayingDamageType.Bleed), done));
    }

    [Fact]
    public void Roots_heal_the_hero_and_grow_again_after_their_cooldown()
    {
        hero.Object.Layer = Layer.Player;
        hero.Object.Add<CapsuleCollider>().Height = 2;
        hero.stats.SetStat(Stat.CurrentHp, 100);
        talents.RegenerativeRoots(new() { power = 5, duration = 2, cooldown = 3, everyXSeconds = 0.5f });
        TestInput.Wait(4);
        float healed = hero.stats.GetActualStatCapped(Stat.CurrentHp);
        Assert.InRange(healed, 240, 310);
        TestInput.Wait(2);
        Assert.True(hero.stats.GetActualStatCapped(Stat.CurrentHp) > healed);
        // Roots don't heal a dead hero.
        hero.isDead = true;
        hero.stats.SetStat(Stat.CurrentHp, 0);
        TestInput.Wait(0.7);
        Assert.Equal(0, hero.stats.GetActualStatCapped(Stat.CurrentHp));
        ST.MasteryManager.ForceRebuildTalents();
        TestInput.Wait(0.1);
        Assert.Empty(Scene.FindAll<FlamethrowerController>());
    }

    [Fact]
    public void Earthen_spikes_need_a_target_and_spread_to_other_enemies()
    {
        talents.EarthenSpikes(new() { power = 40, talentId = 156 });
        var target = AddTarget(new(0, 0, 8));
        Learn(152);
        talents.Rupture(new() { power = 20, count = 3 });
        talents.EarthenSpikes(new() { power = 40, talentId = 156 });
        // The rupture also hits enemies in its way.
        TestGame.AddEnemy(new(0, 0, 4), 1e6f).outOfPlay.Set(this, true);
        TestInput.Wait(1);
        Assert.Equal((40, "Talent_156"), hits[0]);
        Assert.Equal(1, hits.Count(hit => hit.Source == "Talent_156"));
        Assert.True(hits.Count(hit => hit == (20, "Talent_152")) >= 5 && target.HealthLost() > 0);
    }

    [Theory]
    [InlineData(EnemyGenericType.NormalMob)]
    [InlineData(EnemyGenericType.BossMob)]
    public void Tombstone_pulls_all_enemies_except_bosses_and_hits_a_single_one_harder(EnemyGenericType kind)
    {
        var enemy = AddTarget(new(0, 0, 5), kind);
        talents.Tombstone(new() { power = 80, chance = 50 });
        enemy.Transform.Position = new(0, 0, 10);
        enemy.rb = enemy.Object.GetOrAdd<Body>();
        enemy.rb.UsesGravity = false;
        TestInput.Wait(2.2);
        Assert.Empty(hits);
        TestInput.Wait(0.1);
        Assert.Equal([120], hits.Select(hit => hit.Damage));
        Assert.Equal(kind == EnemyGenericType.NormalMob, enemy.disablingKnockback);
        TestInput.Wait(0.4);
        Assert.False(enemy.disablingKnockback);
        Assert.Equal(kind == EnemyGenericType.BossMob, enemy.Transform.Position.Z > 9);
    }

    [Fact]
    public void Seismic_block_stops_enemy_projectiles_and_a_pet_adds_attack_speed()
    {
        float speed = hero.stats.GetUnCappedStat(Stat.AttackSpeed);
        var shooter = TestGame.AddEnemy(new(0, 0, 20));
        var shot = SceneObject.Create("Shot");
        var ends = new List<float>();
        abilities.AddTalentModifier("WardenSeismicSpeed", [20, 1]);
        talents.SeismicBlock(new() { duration = 2 });
        talents.SeismicBlock(new() { duration = 2 });
        Assert.Equal(speed + 20, hero.stats.GetUnCappedStat(Stat.AttackSpeed));
        Shoot();
        TestInput.Wait(3);
        Shoot();
        TestInput.Wait(3);
        Assert.Equal(speed, hero.stats.GetUnCappedStat(Stat.AttackSpeed));
        Assert.InRange(ends[0], 0.8f, 3.2f);
        Assert.InRange(ends[1], -0.5f, 0.8f);
        Assert.Null(abilities.updateTick);

        void Shoot() => ST.ProjectileManager.AddGuidedProjectile(new(
            isGuided: true, shot, new(0, 0, 15), new(shooter, hero), (_, position) => ends.Add(position.Z), travelSpeed: 4));
    }

    [Fact]
    public void Four_rocks_fall_on_the_rolling_boulder()
    {
        Learn(160);
        for (int z = -4; z < 24; z += 2)
            TestGame.AddEnemy(new(0, 0, z), 1e6f);
        talents.SkyFall(new() { power = 30 });
        talents.Boulder(new() { power = 50, talentId = 162 });
        TestInput.Wait(4);
        Assert.InRange(hits.Count(hit => hit == (50, "Talent_162")), 12, 16);
        // Each rock hits three or four enemies.
        Assert.InRange(hits.Count(hit => hit == (30, "Talent_160")), 10, 18);
        Assert.Empty(Scene.FindAll<BoulderController>());
    }

    [Theory]
    [InlineData(false, 100)]
    [InlineData(true, 132)]
    public void Lava_requires_a_split_boulder(bool isSplit, int damage)
    {
        TestGame.AddEnemy(new(0, 0, 5), 1e6f);
        TestGame.AddEnemy(new(0, 0, 8), 1e6f);
        if (isSplit)
            abilities.AddTalentModifier("WardenBoulderSplit", [10, 50]);
        abilities.AddTalentModifier("WardenLavaBoulder", [20, 60, 3]);
        talents.Boulder(new() { power = 100 });
        TestInput.Wait(3);
        Assert.Equal([damage, damage], hits.Select(hit => hit.Damage));
    }

    private void Hurt(float damage) => hero.TakeDamage(damage, ignoreArmor: true);

    private Enemy AddTarget(Vector3 position, EnemyGenericType kind = EnemyGenericType.NormalMob)
    {
        var enemy = TestGame.AddEnemy(position, 1e6f, kind);
        hero.targeter!.activeTargets.Add(enemy);
        return enemy;
    }

    private void Learn(params ReadOnlySpan<int> talents)
    {
        foreach (int talent in talents)
            hero.talents.AddTalent(new() { data = new TalentData { id = talent }.DeepCopy() }, 1);
    }
}
