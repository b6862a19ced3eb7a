using System.Numerics;

namespace Game.Tests;

public class EnemyTests
{
    private readonly PlayerController hero = EnemyField.Start(
        EnemyType.Wolf, EnemyType.Bud, EnemyType.PracticeDummy, EnemyType.EternalRiftCrate, EnemyType.MiniBossWerewolf, EnemyType.Spiderling);

    [Theory]
    [InlineData(7.9f, 7.9f, true)]
    [InlineData(8.2f, 8.2f, false)]
    [InlineData(7.9f, 12, false)]
    public void Enemy_notices_a_hero_who_stays_near(float firstDistance, float laterDistance, bool isNoticed)
    {
        var bud = EnemyField.Add(EnemyType.Bud, new(firstDistance, 0, 0));
        TestInput.Wait(1);
        Assert.Equal(EnemyState.Idle, bud.state);
        hero.Transform.Position = new(firstDistance - laterDistance, 0, 0);
        TestInput.Wait(0.5);
        Assert.Equal((isNoticed ? EnemyState.Combat : EnemyState.Idle, isNoticed ? hero : null), (bud.state, bud.activeTarget));
    }

    [Fact]
    public void New_enemy_plays_its_spawn_animation()
    {
        var wolf = EnemyField.Create(EnemyType.Wolf, new(30, 0, 0));
        Assert.Equal("Spawn", wolf.animator.animatorComponent!.CurrentState().Name);
        TestInput.WaitUntil(() => wolf.state == EnemyState.Idle);
        Assert.Equal("Idle", wolf.animator.animatorComponent.CurrentState().Name);
    }

    [Fact]
    public void Attacked_enemy_alerts_its_neighbors_but_not_theirs()
    {
        Enemy[] row = [.. Enumerable.Range(0, 3).Select(i => EnemyField.Create(EnemyType.Bud, new(30 + 3.5f * i, 0, 0)))];
        TestInput.WaitUntil(() => row[2].state == EnemyState.Idle);
        hero.DealDamage(row[0], 1);
        Assert.Equal([EnemyState.Combat, EnemyState.Combat, EnemyState.Idle], row.Select(e => e.state));
    }

    [Fact]
    public void Enemy_waits_while_the_hero_is_immune()
    {
        var wolf = EnemyField.Add(EnemyType.Wolf, new(8, 0, 0));
        wolf.InCombat(hero, alsopullCloseEnemies: false);
        hero.immunity.Set(this, true);
        TestInput.Wait(3);
        Assert.Equal(wolf.animationName_Idle, wolf.animator.GetCurrentAnim());
        hero.immunity.Set(this, false);
        TestInput.Wait(0.1);
        Assert.True(wolf.isAttacking);
    }

    [Fact]
    public void Attack_on_an_area_hits_the_visible_body_of_an_enemy()
    {
        var spiderling = EnemyField.Add(EnemyType.Spiderling, new(10, 0, 0));
        const float legLength = 0.9f;
        Assert.True(((CapsuleCollider)spiderling.col).Radius < legLength / 2);
        Assert.Equal([spiderling], ST.GameplayManager.GetEnemiesInArea(new(6, 1, 0), 4 - legLength));
        Assert.Empty(ST.GameplayManager.GetEnemiesInArea(new(6, 1, 0), 4 - 2 * legLength));
    }

    /// <summary>Creates a crowd that attacks the hero, and waits until it surrounds him.</summary>
    private List<Enemy> CreateCrowd()
    {
        var crowd = Enumerable.Range(0, 20)
            .Select(i => EnemyField.Create(EnemyType.Spiderling, Vector3.Transform(new(0, 0, 6 + i * 0.3f), Rotations.Yaw(i * 50)))).ToList();
        crowd.ForEach(enemy => enemy.InCombat(hero, alsopullCloseEnemies: false));
        TestInput.Wait(7);
        return crowd;
    }

    [Fact]
    public void Crowd_surrounds_the_hero_instead_of_becoming_one_lump()
    {
        const float bodyWidth = 1;
        var places = CreateCrowd().ConvertAll(enemy => enemy.Transform.Position);
        Assert.All(places, place => Assert.InRange(place.Length(), 2, 6));
        Assert.All(places, (place, i) => Assert.DoesNotContain(places[..i], other => Vector3.Distance(place, other) < bodyWidth));
    }

    [Fact]
    public void Enemy_that_has_waited_behind_others_walks_with_steps_after_the_fight()
    {
        var enemy = CreateCrowd().Find(static enemy => enemy.pathfinder!.IsWaiting)!;
        enemy.StopMoving();
        enemy.SetState(EnemyState.Idle);
        enemy.StartMoving(EnemyMovement.Walk, new(0, 0, 20));
        Assert.Equal(enemy.animationName_Walk, enemy.animator.GetCurrentAnim());
    }

    [Fact]
    public void Enemy_hit_by_an_immune_hero_does_not_walk_in_place()
    {
        var wolf = EnemyField.Add(EnemyType.Wolf, new(20, 0, 0));
        TestGame.SetHealth(wolf, 1e9f);
        hero.immunity.Set(this, true);
        for (int i = 0; i < 100; i++)
        {
            hero.DealDamage(wolf, 1);
            TestInput.Wait(0.1);
        }
        TestInput.Wait(0.5);
        Assert.Equal(wolf.pathfinder!.Velocity != Vector3.Zero, wolf.animator.GetCurrentAnim() == wolf.animationName_Walk);
    }

    [Fact]
    public void Rooted_enemy_returns_to_its_idle_animation_when_the_hero_steps_back()
    {
        var bud = EnemyField.Add(EnemyType.Bud, new(3, 0, 0));
        bud.InCombat(hero, alsopullCloseEnemies: false);
        TestInput.WaitUntil(() => bud.isAttacking);
        hero.Transform.Position = new(-8, 0, 0);
        TestInput.WaitUntil(() => !bud.isAttacking);
        TestInput.Wait(0.5);
        Assert.Equal(bud.animationName_Idle, bud.animator.GetCurrentAnim());
    }

    [Fact]
    public void Slowed_enemy_takes_slower_steps()
    {
        var wolf = EnemyField.Add(EnemyType.Wolf, new(20, 0, 0));
        wolf.InCombat(hero, alsopullCloseEnemies: false);
        TestInput.Wait(0.1);
        float steps = wolf.animator.animatorComponent!.GetFloat("MoveSpeed");
        wolf.SetSlow(30, 3);
        TestInput.Wait(0.1);
        Assert.InRange(wolf.animator.animatorComponent.GetFloat("MoveSpeed") / steps, 0.3f, 0.8f);
    }

    [Theory]
    [InlineData(EnemyGenericType.EliteMob, true)]
    [InlineData(EnemyGenericType.BossMob, false)]
    public void Bosses_cannot_be_slowed(EnemyGenericType kind, bool isSlowed)
    {
        var wolf = EnemyField.Add(EnemyType.Wolf, new(20, 0, 0));
        wolf.genericType = kind;
        float speed = wolf.stats.GetUnCappedStat(Stat.MovementSpeed);
        wolf.SetSlow(30, 3);
        Assert.Equal(isSlowed, wolf.stats.GetUnCappedStat(Stat.MovementSpeed) < speed);
    }

    [Theory]
    [InlineData(1, 19.7f, 25.5f)]
    [InlineData(2, 24.2f, 31.2f)]
    [InlineData(3, 27.9f, 36.1f)]
    public void Enemy_led_too_far_away_runs_home_and_cannot_be_hurt(int world, float maxTargetDistance, float maxHomeDistance)
    {
        ST.GameplayManager.activeWorldLevel = world;
        var spawner = SceneObject.Create("Spawner").Add<Spawner>();
        spawner.spawnerList.Add(new() { enemyType = EnemyType.Wolf });
        var wolf = EnemyField.Add(EnemyType.Wolf, default);
        wolf.spawner = spawner;
        wolf.InCombat(hero, alsopullCloseEnemies: false);
        hero.Transform.Position = new(maxTargetDistance - 0.2f, 0, 0);
        TestInput.Wait(0.1);
        Assert.Equal(EnemyState.Combat, wolf.state);

        // Far from home, enemies turn back even if the hero is near.
        TestInput.WaitUntil(() =>
        {
            hero.Transform.Position = wolf.Transform.Position + new Vector3(6, 0, 0);
            return wolf.state == EnemyState.Flee;
        });
        Assert.InRange(wolf.Transform.Position.X, maxHomeDistance - 0.1f, maxHomeDistance + 1);
        hero.DealDamage(wolf, 1e6f);
        Assert.Equal((false, false, null), (wolf.isDead, wolf.CanBeTargeted, wolf.activeTarget));

        TestInput.WaitUntil(() => wolf.state == EnemyState.Idle, 4.5);
        TestInput.Wait(0.5);
        Assert.InRange(wolf.Transform.Position.Length(), 0, 4);
    }

    [Fact]
    public void Enemy_hit_while_chasing_the_hero_stops_briefly_and_still_runs_home()
    {
        var wolf = EnemyField.Add(EnemyType.Wolf, default);
        wolf.spawner = SceneObject.Create("Spawner").Add<Spawner>();
        wolf.InCombat(hero, alsopullCloseEnemies: false);
        hero.Transform.Position = new(19, 0, 0);
        TestInput.WaitUntil(() => wolf.Transform.Position.X > 6);
        hero.DealDamage(wolf, 0.1f);
        TestInput.Wait(0.2);
        Assert.True(wolf.Transform.Position.X < 6.2f);
        hero.Transform.Position = new(60, 0, 0);
        TestInput.Wait(0.1);
        Assert.Equal(EnemyState.Flee, wolf.state);
        TestInput.WaitUntil(() => wolf.state == EnemyState.Idle, 4.5);
        Assert.InRange(wolf.Transform.Position.Length(), 0, 4);
    }

    [Fact]
    public void Enemy_hit_just_before_the_hero_dies_waits_too()
    {
        var wolf = EnemyField.Add(EnemyType.Wolf, new(12, 0, 0));
        wolf.InCombat(hero, alsopullCloseEnemies: false);
        TestInput.Wait(0.5);
        hero.DealDamage(wolf, 1);
        hero.isDead = true;
        TestInput.Wait(0.2);
        var position = wolf.Transform.Position;
        TestInput.Wait(1);
        Assert.Equal(position, wolf.Transform.Position);
    }

    [Fact]
    public void Enemies_wait_while_the_hero_is_dead()
    {
        var wolf = EnemyField.Add(EnemyType.Wolf, new(12, 0, 0));
        wolf.InCombat(hero, alsopullCloseEnemies: false);
        TestInput.Wait(0.5);
        hero.isDead = true;
        TestInput.Wait(0.1);
        var position = wolf.Transform.Position;
        TestInput.Wait(1);
        Assert.Equal(position, wolf.Transform.Position);
        hero.isDead = false;
        TestInput.Wait(0.5);
        Assert.Equal(position, wolf.Transform.Position);
        TestInput.WaitUntil(() => wolf.isAttacking, 4);
    }

    [Fact]
    public void Enemy_thrown_into_the_air_lands_although_the_hero_is_dead()
    {
        var wolf = EnemyField.Add(EnemyType.Wolf, new(12, 0, 0));
        wolf.rb.AddVelocity(new(0, 10, 0));
        TestInput.Wait(0.3);
        Assert.True(wolf.Transform.Position.Y > 1);
        hero.isDead = true;
        TestInput.Wait(2);
        Assert.Equal(0, wolf.Transform.Position.Y, 0.05f);
    }

    [Fact]
    public void Health_and_damage_depend_on_level_and_type()
    {
        var wolf = EnemyField.Add(EnemyType.Wolf, new(50, 0, 0), 40);
        var chief = EnemyField.Add(EnemyType.MiniBossWerewolf, new(60, 0, 0), 40);
        var crate = EnemyField.Add(EnemyType.EternalRiftCrate, new(70, 0, 0), 40);
        Assert.Equal(GameProgressConfig.CalculateMobHp(EnemyGenericType.NormalMob, 40), wolf.stats.GetActualStatCapped(Stat.MaxHp));
        Assert.Equal(GameProgressConfig.CalculateMobHp(EnemyGenericType.EliteMob, 40) * 1.2, chief.stats.GetActualStatCapped(Stat.MaxHp), 1);
        Assert.Equal(GameProgressConfig.CalculateMobDamage(EnemyGenericType.EliteMob, 40) * 1.2, chief.GetDamage(), 1);
        Assert.Equal(10, crate.stats.GetActualStatCapped(Stat.MaxHp));

        // From the fourth world on, damage is multiplied by the world number.
        float normalDamage = wolf.GetDamage();
        ST.GameplayManager.activeWorldLevel = 4;
        Assert.Equal(normalDamage * 4, wolf.GetDamage());
        ST.GameplayManager.gameMode = GameMode.BossTower;
        Assert.Equal(normalDamage, wolf.GetDamage());
    }

    [Fact]
    public void Death_raises_events_is_counted_and_removes_the_body()
    {
        var events = new List<string>();
        var manager = ST.EnemyManager;
        manager.OnEnemyDeath += _ => events.Add("all");
        hero.OnEnemyKill += _ => events.Add("hero");
        var wolf = EnemyField.Add(EnemyType.Wolf, new(6, 0, 0));
        ((QVActor)wolf).OnDeath += () => events.Add("actor");
        wolf.OnDeath += () => events.Add("own");
        hero.DealDamage(wolf, 1e9f, new(canCrit: false, canTriggerBloodVfx: true, canLifeSteal: false, canKnockback: true, FloatingTextType.Normal));

        Assert.Equal(["actor", "all", "hero", "own"], events);
        Assert.Equal((0, 1), (manager.GetActiveEnemyCount(), ST.SaveManager.playerProgressData.GetStatistics(Statistics.EnemiesKilled)));
        TestInput.Wait(2.9);
        Assert.True(wolf.Alive());
        TestInput.Wait(0.2);
        Assert.False(wolf.Alive());

        var summoned = manager.InstantiateEnemy(EnemyType.Wolf, default, Quaternion.Identity, parent: null, 1, isSummoned: true);
        summoned.DieInstantly();
        Assert.Equal(1, ST.SaveManager.playerProgressData.GetStatistics(Statistics.EnemiesKilled));
    }

    [Fact]
    public void Training_dummy_of_a_spawner_heals_instead_of_dying()
    {
        var dummy = EnemyField.Create(EnemyType.PracticeDummy, new(6, 0, 0));
        dummy.spawner = SceneObject.Create("Spawner").Add<Spawner>();
        TestInput.Wait(2);
        hero.DealDamage(dummy, 1e9f);
        Assert.Equal((false, 100), (dummy.isDead, dummy.CurrentHealthPercent));
    }

    [Theory]
    [InlineData(EnemyType.Wolf, 3)]
    [InlineData(EnemyType.Wolf, 7)]
    [InlineData(EnemyType.Spider, 6)]
    public void Enemy_that_was_attacking_when_the_hero_died_does_not_freeze_in_its_pose(EnemyType type, float distance)
    {
        var hero = EnemyField.Start(type);
        var enemy = EnemyField.Add(type, new(distance, 0, 0));
        enemy.InCombat(hero, alsopullCloseEnemies: false);
        TestInput.WaitUntil(() => enemy.isAttacking);
        TestInput.Wait(0.5);
        hero.disabledByUi = true;
        TestInput.Wait(3);
        Assert.Equal("Idle", enemy.animator.animatorComponent!.CurrentState().Name);
    }

    /// <summary>The rift brings enemies that are stuck to the hero.</summary>
    [Theory]
    [InlineData(EnemyType.Wolf)]
    [InlineData(EnemyType.Bud)]
    public void Enemy_moved_to_another_place_stands_on_the_ground(EnemyType type)
    {
        var enemy = EnemyField.Add(type, new(30, 0, 0));
        enemy.AppearAt(new(40, 0, 0));
        TestInput.Wait(1);
        Assert.Equal(0, enemy.Transform.Position.Y, 0.05f);
    }

    [Fact]
    public void Distant_enemy_is_hidden_and_idle_when_it_reappears()
    {
        var wolf = EnemyField.Add(EnemyType.Wolf, new(41, 0, 0));
        var far = EnemyField.Add(EnemyType.Wolf, new(42, 0, 0));
        TestInput.Wait(1.1);
        Assert.Equal((true, false), (wolf.Object.Active, far.Object.Active));
        hero.Transform.Position = new(5, 0, 0);
        TestInput.Wait(1.1);
        Assert.Equal((true, EnemyState.Idle), (far.Object.Active, far.state));
        // The enemy hasn't been hurt, so it has no visible health bar.
        Assert.False(far.hpBar!.Object.Active);
    }

    [Theory]
    [InlineData(2, -5, 8, 3)]
    [InlineData(2, -5, 5, 5)]
    [InlineData(2, 7, 5, 12)]
    [InlineData(4, 7, 5, 5)]
    public void Remote_setting_changes_enemy_levels_in_its_world(int world, int change, int level, int expected)
    {
        ST.GameplayManager.activeWorldLevel = world;
        ST.EnemyManager.world2_enemy_level_adjustment = change;
        Assert.Equal(expected, EnemyField.Create(EnemyType.Wolf, default, level).level);
        Assert.Equal(level, EnemyField.Create(EnemyType.EternalRiftCrate, default, level).level);
    }

    [Fact]
    public void Enemy_type_must_be_loaded_before_enemies_can_be_created()
    {
        var wolf = EnemyField.Create(EnemyType.Wolf, default);
        ST.EnemyManager.UnloadAllEnemyPrefabs();
        GameLoop.Step(0.1);
        Assert.False(wolf.Alive());
        var error = Assert.Throws<InvalidOperationException>(() => EnemyField.Create(EnemyType.Wolf, default));
        Assert.Contains("Wolf", error.Message);

        // The same type is requested twice, and again with all other types of the world.
        var loads = new[]
        {
            ST.EnemyManager.LoadEnemyPrefab(EnemyType.Wolf), ST.EnemyManager.LoadEnemyPrefab(EnemyType.Wolf), ST.WorldManager.LoadWorldEnemyPrefabs()
        };
        TestInput.WaitUntil(() => loads.All(l => l.IsCompleted), 5);
        Assert.All(loads, l => Assert.True(l.IsCompletedSuccessfully));
        EnemyField.Create(EnemyType.BossElderDragon, default);
    }
}
