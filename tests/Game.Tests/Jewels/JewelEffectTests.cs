using System.Numerics;

namespace Game.Tests;

/// <summary>Each eternal jewel beside a fighting hero.</summary>
public class JewelEffectTests
{
    private readonly PlayerController hero = Armed.Hero();

    private JewelEffect Wear(JewelFamily family, int star, int level = 100)
    {
        var definition = ST.GameplayManager.jewelsController.GetJewelDefinition(ItemRank.Eternal, family)!;
        var effect = (JewelEffect)SceneObject.Create("Jewel", hero.Transform).Add(definition.SpecialEffectType!);
        effect.Initialize(star, level, definition);
        return effect;
    }

    /// <summary>The hero's running number of this attack decides who joins in.</summary>
    private void Attack(int count, float damage = 100)
    {
        (hero.attackCount, hero.cachedDamage) = (count - 1, damage);
        hero.OnAttackHitEvent();
    }

    private Enemy Face(float distance = 3, float health = 100_000, EnemyGenericType kind = EnemyGenericType.NormalMob)
    {
        var enemy = Playing.AddEnemy(hero.Transform.Position + new Vector3(0, 0, distance), health, kind);
        hero.targeter.activeTargets.Add(enemy);
        return enemy;
    }

    [Fact]
    public void Numbers_come_from_the_highest_star_that_names_them_and_grow_with_the_level()
    {
        var young = Wear(JewelFamily.Spinel, 2, 50);
        Assert.True(young.TryGetSpecialParam("lightningStrikeDamagePercent", out float whole));
        Assert.True(young.TryGetSpecialParam("lightningStrikeAttackCount", out float count));
        Assert.False(young.TryGetSpecialParam("lightningStrikeStunChance", out float none));
        Assert.Equal((100, 10, 0), (whole, count, none));
        Assert.True(Wear(JewelFamily.Topaz, 2, 50).TryGetSpecialParam("topazGoblinPagesDropChance", out float half));
        Assert.Equal(12.5f, half);
        Assert.True(Wear(JewelFamily.Spinel, 5).TryGetSpecialParam("lightningStrikeDamagePercent", out float full));
        Assert.Equal(150, full);
        Log.Clear();
        young.Initialize(5, 100, young.Definition);
        Assert.Equal((2, 1), (young.Star, Log.Entries.Count(entry => entry.Level == LogLevel.Error)));
    }

    [Theory]
    [InlineData(JewelFamily.Sunstone, 12)]
    [InlineData(JewelFamily.Bloodstone, 8)]
    [InlineData(JewelFamily.Cinnabar, 8)]
    [InlineData(JewelFamily.Spinel, 10)]
    [InlineData(JewelFamily.Carnelian, 10)]
    [InlineData(JewelFamily.Garnet, 12)]
    [InlineData(JewelFamily.Emerald, 10)]
    public void It_strikes_at_its_attack_and_more_with_all_stars(JewelFamily family, int attack)
    {
        Rng.Seed(3);
        hero.stats.SetStat(Stat.Armor, 5000);
        float done = 0;
        hero.OnDamageDone += (_, amount, source) => done += source?.EndsWith($"Jewel_{family}") == true ? amount : 0;
        float few = Damage(0), many = Damage(5);
        Assert.InRange(few, 1, many - 1);

        float Damage(int star)
        {
            var enemy = Face();
            var jewel = Wear(family, star);
            Attack(attack - 1);
            Playing.Run(0.5);
            Assert.Equal(0, done);
            Attack(attack);
            Playing.Run(7);
            jewel.Object.DestroyNow();
            enemy.Object.DestroyNow();
            hero.targeter.activeTargets.Clear();
            (float all, done) = (done, 0);
            return all;
        }
    }

    /// <summary>Else a faster hero, or a star that asks for fewer attacks, would call it more rarely.</summary>
    [Theory]
    [InlineData(JewelFamily.Bloodstone, 8, 5)]
    [InlineData(JewelFamily.Cinnabar, 8, 3.25)]
    [InlineData(JewelFamily.Carnelian, 10, 5)]
    [InlineData(JewelFamily.Garnet, 6, 3)]
    public void An_attack_during_its_pause_is_made_up_for_right_after(JewelFamily family, int attack, double pause)
    {
        int hits = 0;
        hero.OnDamageDone += (_, _, source) => hits += source?.EndsWith($"Jewel_{family}") == true ? 1 : 0;
        Face();
        Wear(family, 0);
        Attack(attack);
        Playing.Run(pause - 0.1);
        Attack(2 * attack);
        Playing.Run(0.2);
        int before = hits;
        Attack(2 * attack + 1);
        Playing.Run(3.2);
        Assert.True(hits > before);
        before = hits;
        Playing.Run(pause);
        Attack(2 * attack + 2);
        Playing.Run(3.2);
        Assert.Equal(before, hits);
    }

    [Fact]
    public void Hydras_rise_from_the_ground()
    {
        Wear(JewelFamily.Sunstone, 0);
        Attack(12);
        var hydra = Scene.FindAll<Animator>().Single(body => body.Object.Name.Contains("Hydra"));
        Assert.Equal(hero.Transform.Position.Y, hydra.Transform.Position.Y, 0.01f);
    }

    [Fact]
    public void The_next_hydra_rises_as_soon_as_the_last_one_has_gone()
    {
        Wear(JewelFamily.Sunstone, 2);
        Attack(12);
        Playing.Run(11.9);
        Attack(24);
        Playing.Run(0.2);
        Assert.Equal(0, Hydras());
        Attack(25);
        Assert.Equal(1, Hydras());

        static int Hydras() => Scene.FindAll<Animator>().Count(body => body.Object.Name.Contains("Hydra"));
    }

    [Fact]
    public void The_black_hole_holds_everybody_but_bosses_and_lets_go_with_the_jewel()
    {
        var (small, boss) = (Face(), Face(4, kind: EnemyGenericType.BossMob));
        var jewel = Wear(JewelFamily.Carnelian, 2);
        Attack(10);
        Playing.Run(1.5);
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
    public void Whoever_a_black_hole_takes_out_of_something_else_fights_on_afterwards(string interrupted)
    {
        var hero = EnemyField.Start(EnemyType.Wolf);
        var wolf = EnemyField.Add(EnemyType.Wolf, new(0, 0, 6));
        wolf.InCombat(hero, false);
        if (interrupted == "leap")
            Playing.RunUntil(() => wolf.disablingKnockback);
        else if (interrupted == "ice")
            wolf.coreAbilities.Freeze(2);
        else
            Swallow(2);
        Playing.Run(0.3);
        Swallow(3);
        Playing.Run(1);
        Assert.True(wolf.disablingKnockback && wolf.rb.IsKinematic);
        Playing.Run(3);
        int hits = 0;
        hero.OnGetHit += _ => hits++;
        Playing.Run(10);
        Assert.True(hits > 0 && !wolf.rb.IsKinematic);

        void Swallow(float seconds)
        {
            var hole = SceneObject.Create("Hole").Add<JewelEternalCarnelian.BlackHoleAttractor>();
            hole.Init(new(0, 3, 6), seconds);
            hole.TryAdd(wolf);
        }
    }

    [Fact]
    public void Whoever_hangs_inside_others_in_a_black_hole_falls_beside_them()
    {
        EnemyField.Start(EnemyType.GolemEarth);
        var golems = Enumerable.Range(0, 6).Select(i => EnemyField.Add(EnemyType.GolemEarth, new(3 * i, 0, 12))).ToList();
        for (int i = 0; i < 5; i++)
        {
            var hole = SceneObject.Create("Hole").Add<JewelEternalCarnelian.BlackHoleAttractor>();
            hole.Init(new(0, 3, 12), 2);
            golems.ForEach(hole.TryAdd);
            Playing.Run(3.5);
            Assert.All(golems, golem => Assert.InRange(golem.Transform.Position.Length(), 0, 25));
        }
    }

    [Fact]
    public void Poison_takes_armor_once_and_the_jewel_gives_it_back()
    {
        var enemy = Face();
        enemy.stats.SetStat(Stat.Armor, 200);
        var jewel = Wear(JewelFamily.Cinnabar, 2);
        for (int i = 0; i < 2; i++)
        {
            Attack(8);
            Playing.Run(4);
        }
        Assert.Equal(150, enemy.stats.GetActualStatCapped(Stat.Armor));
        jewel.Object.DestroyNow();
        Assert.Equal(200, enemy.stats.GetActualStatCapped(Stat.Armor));
    }

    [Theory]
    [InlineData(1, 20, 0, false)]
    [InlineData(3, 40, 5, false)]
    [InlineData(5, 40, 5, true)]
    public void The_commander_comes_goes_and_strengthens(int star, float ally, float slayer, bool stays)
    {
        hero.Object.GetOrAdd<QVFollowerController>();
        Playing.Run(0.1);
        float before = hero.stats.GetActualStatCapped(Stat.AllyDamage);
        var jewel = Wear(JewelFamily.Ruby, star);
        Assert.Equal((1, ally, slayer), (hero.followerController.GetCompanionCount(), Ally(), hero.stats.GetActualStatCapped(Stat.Slayer)));
        Playing.Run(21);
        Assert.Equal(stays ? (1, ally) : (0, 0), (hero.followerController.GetCompanionCount(), Ally()));
        Playing.Run(20);
        Assert.Equal((1, ally), (hero.followerController.GetCompanionCount(), Ally()));
        jewel.Object.DestroyNow();
        Assert.Equal((0, 0), (hero.followerController.GetCompanionCount(), Ally()));

        float Ally() => hero.stats.GetActualStatCapped(Stat.AllyDamage) - before;
    }

    /// <summary>Goblins and bosses of the world; who comes otherwise has nothing more.</summary>
    [Theory]
    [InlineData(1, "")]
    [InlineData(2, "BlankPage")]
    [InlineData(5, "AugmentShard BeastSoul BlankPage")]
    public void Topaz_finds_more(int star, string found)
    {
        SaveManager.options = new();
        SceneObject.Create("World").Add<WorldManager>();
        Wear(JewelFamily.Topaz, star);
        var (goblin, boss, raider) = (Face(kind: EnemyGenericType.LootGoblin), Face(kind: EnemyGenericType.BossMob), Face(kind: EnemyGenericType.BossMob));
        boss.spawner = SceneObject.Create("Spawner").Add<Spawner>();
        hero.OnEnemyKill!(raider);
        Assert.Empty(Drops());
        hero.OnEnemyKill(boss);
        for (int i = 0; i < 100; i++)
            hero.OnEnemyKill(goblin);
        Assert.Equal(found, string.Join(' ', Drops()));

        static IEnumerable<string> Drops() =>
            Scene.FindAll<ItemDropController>().Select(drop => drop.currencyType.Value.ToString()).Distinct().Order();
    }
}
