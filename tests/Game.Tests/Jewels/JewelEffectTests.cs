using System.Numerics;

namespace Game.Tests;

/// <summary>Tests the special effects of eternal jewels in fights.</summary>
public class JewelEffectTests
{
    private readonly PlayerController hero = ArmedHero.Create();

    private JewelEffect CreateEffect(JewelFamily family, int star, int level = 100)
    {
        var definition = ST.GameplayManager.jewelsController.GetJewelDefinition(ItemRank.Eternal, family)!;
        var effect = (JewelEffect)SceneObject.Create("Jewel", hero.Transform).Add(definition.SpecialEffectType!);
        effect.Initialize(star, level, definition);
        return effect;
    }

    /// <summary>Makes the hero's attack with this number hit. Jewel effects are triggered by certain numbers.</summary>
    private void Attack(int count, float damage = 100)
    {
        hero.attackCount = count - 1;
        hero.cachedDamage = damage;
        hero.OnAttackHitEvent();
    }

    private Enemy AddTarget(float distance = 3, float health = 100_000, EnemyGenericType kind = EnemyGenericType.NormalMob)
    {
        var enemy = TestGame.AddEnemy(hero.Transform.Position + new Vector3(0, 0, distance), health, kind);
        hero.targeter.activeTargets.Add(enemy);
        return enemy;
    }

    [Fact]
    public void Effect_values_depend_on_star_and_level()
    {
        var effect = CreateEffect(JewelFamily.Spinel, 2, 50);
        Assert.True(effect.TryGetSpecialParam("lightningStrikeDamagePercent", out float whole));
        Assert.True(effect.TryGetSpecialParam("lightningStrikeAttackCount", out float count));
        Assert.False(effect.TryGetSpecialParam("lightningStrikeStunChance", out float none));
        Assert.Equal((100, 10, 0), (whole, count, none));
        Assert.True(CreateEffect(JewelFamily.Topaz, 2, 50).TryGetSpecialParam("topazGoblinPagesDropChance", out float half));
        Assert.Equal(12.5f, half);
        Assert.True(CreateEffect(JewelFamily.Spinel, 5).TryGetSpecialParam("lightningStrikeDamagePercent", out float full));
        Assert.Equal(150, full);
        Log.Clear();
        effect.Initialize(5, 100, effect.Definition);
        Assert.Equal((2, 1), (effect.Star, Log.Entries.Count(entry => entry.Level == LogLevel.Error)));
    }

    [Theory]
    [InlineData(JewelFamily.Sunstone, 12)]
    [InlineData(JewelFamily.Bloodstone, 8)]
    [InlineData(JewelFamily.Cinnabar, 8)]
    [InlineData(JewelFamily.Spinel, 10)]
    [InlineData(JewelFamily.Carnelian, 10)]
    [InlineData(JewelFamily.Garnet, 12)]
    [InlineData(JewelFamily.Emerald, 10)]
    public void Effect_is_triggered_by_its_attack_and_grows_with_stars(JewelFamily family, int attack)
    {
        Rng.Seed(3);
        hero.stats.SetStat(Stat.Armor, 5000);
        float damage = 0;
        hero.OnDamageDone += (_, amount, source) => damage += source?.EndsWith($"Jewel_{family}") == true ? amount : 0;
        float withoutStars = Damage(0), withAllStars = Damage(5);
        Assert.InRange(withoutStars, 1, withAllStars - 1);

        float Damage(int star)
        {
            var enemy = AddTarget();
            var jewel = CreateEffect(family, star);
            Attack(attack - 1);
            TestInput.Wait(0.5);
            Assert.Equal(0, damage);
            Attack(attack);
            TestInput.Wait(7);
            jewel.Object.DestroyNow();
            enemy.Object.DestroyNow();
            hero.targeter.activeTargets.Clear();
            (float all, damage) = (damage, 0);
            return all;
        }
    }

    /// <summary>If these attacks were ignored, a hero who attacks faster could trigger the effect less often.</summary>
    [Theory]
    [InlineData(JewelFamily.Bloodstone, 8, 5)]
    [InlineData(JewelFamily.Cinnabar, 8, 3.25)]
    [InlineData(JewelFamily.Carnelian, 10, 5)]
    [InlineData(JewelFamily.Garnet, 6, 3)]
    public void Attack_during_the_cooldown_triggers_the_effect_right_after_it(JewelFamily family, int attack, double cooldown)
    {
        int hits = 0;
        hero.OnDamageDone += (_, _, source) => hits += source?.EndsWith($"Jewel_{family}") == true ? 1 : 0;
        AddTarget();
        CreateEffect(family, 0);
        Attack(attack);
        TestInput.Wait(cooldown - 0.1);
        Attack(2 * attack);
        TestInput.Wait(0.2);
        int before = hits;
        Attack(2 * attack + 1);
        TestInput.Wait(3.2);
        Assert.True(hits > before);
        before = hits;
        TestInput.Wait(cooldown);
        Attack(2 * attack + 2);
        TestInput.Wait(3.2);
        Assert.Equal(before, hits);
    }

    [Fact]
    public void Hydra_stands_on_the_ground()
    {
        CreateEffect(JewelFamily.Sunstone, 0);
        Attack(12);
        var hydra = Scene.FindAll<Animator>().Single(body => body.Object.Name.Contains("Hydra"));
        Assert.Equal(hero.Transform.Position.Y, hydra.Transform.Position.Y, 0.01f);
    }

    [Fact]
    public void Hydra_does_not_float_over_an_abyss()
    {
        var ledge = SceneObject.Create("Ledge");
        (ledge.Layer, ledge.Transform.Position) = (Layer.Ground, hero.Transform.Position - Vector3.UnitY / 2);
        ledge.Add<BoxCollider>().Size = new(4, 1, 4);
        SceneObject.Create("Paths").Add<PathService>().Scan();
        CreateEffect(JewelFamily.Sunstone, 0);
        Attack(12);
        var hydra = Scene.FindAll<Animator>().Single(body => body.Object.Name.Contains("Hydra"));
        Assert.True(Physics.RayCast(hydra.Transform.Position + Vector3.UnitY, -Vector3.UnitY, 2), $"The hydra hangs in the air at {hydra.Transform.Position}.");
    }

    [Fact]
    public void Hydra_missed_during_the_cooldown_appears_with_the_next_attack()
    {
        CreateEffect(JewelFamily.Sunstone, 2);
        Attack(12);
        TestInput.Wait(11.9);
        Attack(24);
        TestInput.Wait(0.2);
        Assert.Equal(0, Hydras());
        Attack(25);
        Assert.Equal(1, Hydras());

        static int Hydras() => Scene.FindAll<Animator>().Count(body => body.Object.Name.Contains("Hydra"));
    }

    [Fact]
    public void Black_hole_holds_enemies_but_not_bosses()
    {
        var (small, boss) = (AddTarget(), AddTarget(4, kind: EnemyGenericType.BossMob));
        var jewel = CreateEffect(JewelFamily.Carnelian, 2);
        Attack(10);
        TestInput.Wait(1.5);
        Assert.True(small.disablingKnockback && small.rb.OrNull()?.IsKinematic != false);
        Assert.InRange(small.Transform.Position.Y, 1.5f, 2.5f);
        Assert.False(boss.disablingKnockback);
        jewel.Object.DestroyNow();
        Assert.False(small.disablingKnockback);
    }

    [Theory]
    [InlineData("leap")]
    [InlineData("ice")]
    [InlineData("other hole")]
    public void Enemy_fights_again_after_a_black_hole_has_interrupted_it(string interrupted)
    {
        var hero = EnemyField.Start(EnemyType.Wolf);
        var wolf = EnemyField.Add(EnemyType.Wolf, new(0, 0, 6));
        wolf.InCombat(hero, alsopullCloseEnemies: false);
        if (interrupted == "leap")
            TestInput.WaitUntil(() => wolf.disablingKnockback);
        else if (interrupted == "ice")
            wolf.coreAbilities.Freeze(2);
        else
            OpenBlackHole(2);
        TestInput.Wait(0.3);
        OpenBlackHole(3);
        TestInput.Wait(1);
        Assert.True(wolf.disablingKnockback && wolf.rb.IsKinematic);
        TestInput.Wait(3);
        int hits = 0;
        hero.OnGetHit += _ => hits++;
        TestInput.Wait(10);
        Assert.True(hits > 0 && !wolf.rb.IsKinematic);

        void OpenBlackHole(float seconds)
        {
            var hole = SceneObject.Create("Hole").Add<JewelEternalCarnelian.BlackHoleAttractor>();
            hole.Init(new(0, 3, 6), seconds);
            hole.TryAdd(wolf);
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Rooted_enemy_returns_to_its_place_after_a_black_hole(bool isKilled)
    {
        EnemyField.Start(EnemyType.Blossom);
        var blossom = EnemyField.Add(EnemyType.Blossom, new(0, 0, 6));
        var hole = SceneObject.Create("Hole").Add<JewelEternalCarnelian.BlackHoleAttractor>();
        hole.Init(new(2, 3, 6), 1);
        hole.TryAdd(blossom);
        TestInput.Wait(0.9);
        Assert.Equal(2, blossom.Transform.Position.Y, 1);
        TestInput.WaitUntil(() => blossom.Transform.Position.Y < 1.9f);
        if (isKilled)
            blossom.DieInstantly();
        TestInput.Wait(0.6);
        Assert.Equal(new(0, 0, 6), blossom.Transform.Position);
    }

    [Fact]
    public void Enemies_that_overlap_in_a_black_hole_are_not_flung_away()
    {
        EnemyField.Start(EnemyType.GolemEarth);
        var golems = Enumerable.Range(0, 6).Select(i => EnemyField.Add(EnemyType.GolemEarth, new(3 * i, 0, 12))).ToList();
        for (int i = 0; i < 5; i++)
        {
            var hole = SceneObject.Create("Hole").Add<JewelEternalCarnelian.BlackHoleAttractor>();
            hole.Init(new(0, 3, 12), 2);
            golems.ForEach(hole.TryAdd);
            TestInput.Wait(3.5);
            Assert.All(golems, golem => Assert.InRange(golem.Transform.Position.Length(), 0, 25));
        }
    }

    [Fact]
    public void Poison_reduces_armor_once_until_the_jewel_is_removed()
    {
        var enemy = AddTarget();
        enemy.stats.SetStat(Stat.Armor, 200);
        var jewel = CreateEffect(JewelFamily.Cinnabar, 2);
        for (int i = 0; i < 2; i++)
        {
            Attack(8);
            TestInput.Wait(4);
        }
        Assert.Equal(150, enemy.stats.GetActualStatCapped(Stat.Armor));
        jewel.Object.DestroyNow();
        Assert.Equal(200, enemy.stats.GetActualStatCapped(Stat.Armor));
    }

    [Theory]
    [InlineData(1, 20, 0, false)]
    [InlineData(3, 40, 5, false)]
    [InlineData(5, 40, 5, true)]
    public void Summoned_commander_increases_stats_until_he_disappears(int star, float ally, float slayer, bool stays)
    {
        hero.Object.GetOrAdd<QVFollowerController>();
        TestInput.Wait(0.1);
        float before = hero.stats.GetActualStatCapped(Stat.AllyDamage);
        var jewel = CreateEffect(JewelFamily.Ruby, star);
        Assert.Equal((1, ally, slayer), (hero.followerController.GetCompanionCount(), Ally(), hero.stats.GetActualStatCapped(Stat.Slayer)));
        TestInput.Wait(21);
        Assert.Equal(stays ? (1, ally) : (0, 0), (hero.followerController.GetCompanionCount(), Ally()));
        TestInput.Wait(20);
        Assert.Equal((1, ally), (hero.followerController.GetCompanionCount(), Ally()));
        jewel.Object.DestroyNow();
        Assert.Equal((0, 0), (hero.followerController.GetCompanionCount(), Ally()));

        float Ally() => hero.stats.GetActualStatCapped(Stat.AllyDamage) - before;
    }

    /// <summary>Bosses without a spawner, like the raider, don't drop anything extra.</summary>
    [Theory]
    [InlineData(1, "")]
    [InlineData(2, "BlankPage")]
    [InlineData(5, "AugmentShard BeastSoul BlankPage")]
    public void Topaz_adds_loot_to_goblins_and_bosses_of_the_open_world(int star, string found)
    {
        SceneObject.Create("World").Add<WorldManager>();
        CreateEffect(JewelFamily.Topaz, star);
        var (goblin, boss, raider) =
            (AddTarget(kind: EnemyGenericType.LootGoblin), AddTarget(kind: EnemyGenericType.BossMob), AddTarget(kind: EnemyGenericType.BossMob));
        boss.spawner = SceneObject.Create("Spawner").Add<Spawner>();
        hero.OnEnemyKill.Raise(raider);
        Assert.Empty(Drops());
        hero.OnEnemyKill.Raise(boss);
        for (int i = 0; i < 100; i++)
            hero.OnEnemyKill.Raise(goblin);
        Assert.Equal(found, string.Join(' ', Drops()));

        static IEnumerable<string> Drops() =>
            Scene.FindAll<ItemDropController>().Select(drop => drop.currencyType.Value.ToString()).Distinct().Order();
    }
}
