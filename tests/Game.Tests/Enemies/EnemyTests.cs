using System.Numerics;

namespace Game.Tests;

public class EnemyTests
{
    private readonly PlayerController hero = EnemyField.Start(
        EnemyType.Wolf, EnemyType.Bud, EnemyType.PracticeDummy, EnemyType.EternalRiftCrate, EnemyType.MiniBossWerewolf);

    [Theory]
    [InlineData(7.9f, 7.9f, true)]
    [InlineData(8.2f, 8.2f, false)]
    [InlineData(7.9f, 12, false)]
    public void A_hero_is_noticed_who_stays_near(float atFirst, float later, bool isNoticed)
    {
        var bud = EnemyField.Add(EnemyType.Bud, new(atFirst, 0, 0));
        Playing.Run(1);
        Assert.Equal(EnemyState.Idle, bud.state);
        hero.Transform.Position = new(atFirst - later, 0, 0);
        Playing.Run(0.5);
        Assert.Equal((isNoticed ? EnemyState.Combat : EnemyState.Idle, isNoticed ? hero : null), (bud.state, bud.activeTarget));
    }

    [Fact]
    public void A_blow_calls_the_neighbours_but_not_theirs()
    {
        Enemy[] row = [.. Enumerable.Range(0, 3).Select(i => EnemyField.Create(EnemyType.Bud, new(30 + 3.5f * i, 0, 0)))];
        Playing.RunUntil(() => row[2].state == EnemyState.Idle);
        hero.DealDamage(row[0], 1);
        Assert.Equal([EnemyState.Combat, EnemyState.Combat, EnemyState.Idle], row.Select(e => e.state));
    }

    [Fact]
    public void Before_a_hero_who_is_immune_it_stands_and_waits()
    {
        var wolf = EnemyField.Add(EnemyType.Wolf, new(8, 0, 0));
        wolf.InCombat(hero, false);
        hero.isImmune = true;
        Playing.Run(3);
        Assert.Equal(wolf.animationName_Idle, wolf.animator.GetCurrentAnim());
        hero.isImmune = false;
        Playing.Run(0.1);
        Assert.True(wolf.isAttacking);
    }

    [Fact]
    public void Led_too_far_away_it_runs_home_where_nobody_can_hurt_it()
    {
        var spawner = SceneObject.Create("Spawner").Add<Spawner>();
        spawner.spawnerList.Add(new() { enemyType = EnemyType.Wolf });
        var wolf = EnemyField.Add(EnemyType.Wolf, default);
        wolf.spawner = spawner;
        wolf.InCombat(hero, false);
        hero.Transform.Position = new(19, 0, 0);
        Playing.Run(0.1);
        Assert.Equal(EnemyState.Combat, wolf.state);

        // 26 from home is too far in the first world, although the hero is near.
        Playing.RunUntil(() =>
        {
            hero.Transform.Position = wolf.Transform.Position + new Vector3(6, 0, 0);
            return wolf.state == EnemyState.Flee;
        });
        Assert.InRange(wolf.Transform.Position.X, 25.4f, 26.5f);
        hero.DealDamage(wolf, 1e6f);
        Assert.Equal((false, false, null), (wolf.isDead, wolf.CanBeTargeted, wolf.activeTarget));

        Playing.RunUntil(() => wolf.state == EnemyState.Idle, 4.5);
        Playing.Run(0.5);
        Assert.InRange(wolf.Transform.Position.Length(), 0, 4);
    }

    [Fact]
    public void Struck_while_it_goes_too_far_it_still_runs_home()
    {
        var wolf = EnemyField.Add(EnemyType.Wolf, default);
        wolf.spawner = SceneObject.Create("Spawner").Add<Spawner>();
        wolf.InCombat(hero, false);
        hero.Transform.Position = new(19, 0, 0);
        Playing.RunUntil(() => wolf.Transform.Position.X > 6);
        hero.DealDamage(wolf, 0.1f);
        hero.Transform.Position = new(60, 0, 0);
        Playing.Run(0.1);
        Assert.Equal(EnemyState.Flee, wolf.state);
        Playing.RunUntil(() => wolf.state == EnemyState.Idle, 4.5);
        Assert.InRange(wolf.Transform.Position.Length(), 0, 4);
    }

    [Fact]
    public void Who_was_struck_as_the_hero_fell_waits_too()
    {
        var wolf = EnemyField.Add(EnemyType.Wolf, new(12, 0, 0));
        wolf.InCombat(hero, false);
        Playing.Run(0.5);
        hero.DealDamage(wolf, 1);
        hero.isDead = true;
        Playing.Run(0.2);
        var place = wolf.Transform.Position;
        Playing.Run(1);
        Assert.Equal(place, wolf.Transform.Position);
    }

    [Fact]
    public void While_the_hero_is_dead_all_wait()
    {
        var wolf = EnemyField.Add(EnemyType.Wolf, new(12, 0, 0));
        wolf.InCombat(hero, false);
        Playing.Run(0.5);
        hero.isDead = true;
        Playing.Run(0.1);
        var place = wolf.Transform.Position;
        Playing.Run(1);
        Assert.Equal(place, wolf.Transform.Position);
        hero.isDead = false;
        Playing.Run(0.5);
        Assert.Equal(place, wolf.Transform.Position);
        Playing.RunUntil(() => wolf.isAttacking, 4);
    }

    [Fact]
    public void Strength_follows_level_and_rank()
    {
        var wolf = EnemyField.Add(EnemyType.Wolf, new(50, 0, 0), 40);
        var chief = EnemyField.Add(EnemyType.MiniBossWerewolf, new(60, 0, 0), 40);
        var crate = EnemyField.Add(EnemyType.EternalRiftCrate, new(70, 0, 0), 40);
        Assert.Equal(GameProgressConfig.CalculateMobHp(EnemyGenericType.NormalMob, 40), wolf.stats.GetActualStatCapped(Stat.MaxHp));
        Assert.Equal(GameProgressConfig.CalculateMobHp(EnemyGenericType.EliteMob, 40) * 1.2, chief.stats.GetActualStatCapped(Stat.MaxHp), 1);
        Assert.Equal(GameProgressConfig.CalculateMobDamage(EnemyGenericType.EliteMob, 40) * 1.2, chief.GetDamage(), 1);
        Assert.Equal(10, crate.stats.GetActualStatCapped(Stat.MaxHp));

        // From the fourth world on they strike as many times harder.
        float usual = wolf.GetDamage();
        ST.GameplayManager.activeWorldLevel = 4;
        Assert.Equal(usual * 4, wolf.GetDamage());
        ST.GameplayManager.gameMode = GameMode.BossTower;
        Assert.Equal(usual, wolf.GetDamage());
    }

    [Fact]
    public void A_death_is_told_counted_and_the_body_goes()
    {
        var told = new List<string>();
        var manager = ST.EnemyManager;
        manager.OnEnemyDeath += _ => told.Add("all");
        hero.OnEnemyKill += _ => told.Add("hero");
        var wolf = EnemyField.Add(EnemyType.Wolf, new(6, 0, 0));
        ((QVActor)wolf).OnDeath += () => told.Add("actor");
        wolf.OnDeath += () => told.Add("own");
        hero.DealDamage(wolf, 1e9f, new(false, true, false, true, FloatingTextType.Normal));

        Assert.Equal(["actor", "all", "hero", "own"], told);
        Assert.Equal((0, 1), (manager.GetActiveEnemyCount(), ST.SaveManager.playerProgressData.GetStatistics(Statistics.EnemiesKilled)));
        Playing.Run(2.9);
        Assert.True(wolf.Alive());
        Playing.Run(0.2);
        Assert.False(wolf.Alive());

        var called = manager.InstantiateEnemy(EnemyType.Wolf, default, Quaternion.Identity, null, 1, isSummoned: true);
        called.DieInstantly();
        Assert.Equal(1, ST.SaveManager.playerProgressData.GetStatistics(Statistics.EnemiesKilled));
    }

    [Fact]
    public void A_dummy_of_a_spawner_heals_instead_of_dying()
    {
        var dummy = EnemyField.Create(EnemyType.PracticeDummy, new(6, 0, 0));
        dummy.spawner = SceneObject.Create("Spawner").Add<Spawner>();
        Playing.Run(2);
        hero.DealDamage(dummy, 1e9f);
        Assert.Equal((false, 100), (dummy.isDead, dummy.CurrentHealthPercent));
    }

    [Fact]
    public void Who_is_far_away_is_hidden_and_comes_back_idle()
    {
        var wolf = EnemyField.Add(EnemyType.Wolf, new(41, 0, 0));
        var far = EnemyField.Add(EnemyType.Wolf, new(42, 0, 0));
        Playing.Run(1.1);
        Assert.Equal((true, false), (wolf.Object.Active, far.Object.Active));
        hero.Transform.Position = new(5, 0, 0);
        Playing.Run(1.1);
        Assert.Equal((true, EnemyState.Idle), (far.Object.Active, far.state));
        // Nobody has struck it.
        Assert.False(far.hpBar!.Object.Active);
    }

    [Theory]
    [InlineData(2, -5, 8, 3)]
    [InlineData(2, -5, 5, 5)]
    [InlineData(2, 7, 5, 12)]
    [InlineData(4, 7, 5, 5)]
    public void Worlds_can_be_made_harder_from_afar(int world, int change, int level, int expected)
    {
        ST.GameplayManager.activeWorldLevel = world;
        ST.EnemyManager.world2_enemy_level_adjustment = change;
        Assert.Equal(expected, EnemyField.Create(EnemyType.Wolf, default, level).level);
        Assert.Equal(level, EnemyField.Create(EnemyType.EternalRiftCrate, default, level).level);
    }

    [Fact]
    public void A_type_must_be_loaded_and_is_forgotten_with_its_world()
    {
        var wolf = EnemyField.Create(EnemyType.Wolf, default);
        ST.EnemyManager.UnloadAllEnemyPrefabs();
        GameLoop.Step(0.1);
        Assert.False(wolf.Alive());
        var error = Assert.Throws<InvalidOperationException>(() => EnemyField.Create(EnemyType.Wolf, default));
        Assert.Contains("Wolf", error.Message);

        // Asked for twice at once, and by a whole world.
        var loads = new[]
        {
            ST.EnemyManager.LoadEnemyPrefab(EnemyType.Wolf), ST.EnemyManager.LoadEnemyPrefab(EnemyType.Wolf), ST.WorldManager.LoadWorldEnemyPrefabs()
        };
        Playing.RunUntil(() => loads.All(l => l.IsCompleted), 5);
        Assert.All(loads, l => Assert.True(l.IsCompletedSuccessfully));
        EnemyField.Create(EnemyType.BossElderDragon, default);
    }
}
