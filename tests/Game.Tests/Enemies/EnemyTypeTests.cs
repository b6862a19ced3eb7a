using System.Numerics;

namespace Game.Tests;

/// <summary>Tests enemies with special attacks, minions or rewards.</summary>
public class EnemyTypeTests
{
    public static TheoryData<EnemyType> WithSpecialAttacks =>
    [
        EnemyType.Gloom, EnemyType.Grim, EnemyType.Wraith, EnemyType.Reaper, EnemyType.Phantom, EnemyType.Shade, EnemyType.Shadow, EnemyType.ShadowKing,
        EnemyType.Spirit, EnemyType.Specter, EnemyType.SnakeNaga, EnemyType.SnakeKing, EnemyType.BigWorm,
        EnemyType.WormQueen, EnemyType.Treant, EnemyType.ElderEnt,
        EnemyType.AncientEnt, EnemyType.Spider, EnemyType.Arachne, EnemyType.Arachnid, EnemyType.Gazer, EnemyType.Gazmos, EnemyType.Gazmoth, EnemyType.Devil,
        EnemyType.ImpLord, EnemyType.Cactuar, EnemyType.Creepking,
    ];

    /// <summary>The hero keeps moving to random positions around the enemy until he is hit. Missing content would be logged as an error.</summary>
    [Theory]
    [MemberData(nameof(WithSpecialAttacks))]
    public void Special_attacks_show_a_danger_zone_and_hurt_the_hero(EnemyType type)
    {
        var hero = EnemyField.Start(type);
        hero.Object.Tag = "Player";
        hero.Object.Add<SphereCollider>();
        hero.Object.Layer = Layer.Player;
        hero.Object.Add<CapsuleCollider>().Height = 2;
        Log.Clear();
        Rng.Seed(1);
        var enemy = EnemyField.Add(type, new(4, 0, 0));
        // Keep only the special attacks.
        enemy.enemyAttackData!.attackSequence = new(enemy.enemyAttackData.attackSequence.Values.Where(a => a.data.attack.type == EnemyAttackType.Override)
            .Select((attack, i) => KeyValuePair.Create(i, attack)));
        Assert.NotEmpty(enemy.enemyAttackData.attackSequence);
        enemy.InCombat(hero, alsopullCloseEnemies: false);
        bool isWarned = false;
        int hits = 0;
        hero.OnGetHit += _ => hits++;
        double nextMove = Time.Now + 3;
        TestInput.WaitUntil(() =>
        {
            if (Time.Now > nextMove)
            {
                hero.Transform.Position = enemy.Transform.Position + new Vector3(Rng.Between(2, 7), 0, 0).RotateVector(Rng.Between(0, 360));
                nextMove = Time.Now + 1.3;
            }
            isWarned |= Scene.FindFirst<DangerZoneSnapper>() is not null || Scene.FindFirst<RectangularDangerZoneController>() is not null;
            return isWarned && hits > 0;
        }, 300);
        enemy.Die();
        TestInput.Wait(6);
        Check.NoErrors();
        Assert.Null(Scene.FindFirst<FlamethrowerController>(includeInactive: false) is { Object.SurvivesSceneLoads: false } remaining ? remaining.Name : null);
    }

    /// <summary>The enemy faces away from the hero when it starts the attack. The hero steps aside at the end of the cast time.</summary>
    [Theory]
    [InlineData(EnemyType.Gazer, "ExplodeTarget", 3.3f, 1)]
    [InlineData(EnemyType.Gazer, "ExplodeTarget", 3.7f, 0)]
    [InlineData(EnemyType.Reaper, "SideWays", 0, 1)]
    [InlineData(EnemyType.Reaper, "SideWays", 1.7f, 0)]
    [InlineData(EnemyType.Shadow, "GenericAttackCaller", 0, 1)]
    public void Special_attacks_only_hit_inside_their_danger_zone(EnemyType type, string tag, float offset, int hits)
    {
        var hero = EnemyField.Start(type);
        var enemy = EnemyField.Add(type, new(0, 0, 3));
        ST.ProjectileManager.KillOrbitsCastFrom(enemy);
        var attacks = enemy.enemyAttackData!.attackSequence;
        var testedAttack = attacks.Values.First(attack => attack.data.attack.overrideTag == tag);
        enemy.enemyAttackData.attackSequence = new([KeyValuePair.Create(0, testedAttack)]);
        hero.OnGetHit += _ => hits--;
        enemy.InCombat(hero, alsopullCloseEnemies: false);
        TestInput.WaitUntil(() => enemy.isAttacking);
        TestInput.Wait(testedAttack.data.attack.castTime);
        hero.Transform.Position = new(offset, 0, 0);
        TestInput.Wait(1);
        Assert.Equal(0, hits);
    }

    /// <summary>The hero stands where one of the two danger zones has stopped.</summary>
    [Fact]
    public void Danger_zones_that_chase_the_hero_explode_in_the_end()
    {
        var hero = EnemyField.Start(EnemyType.Gazmoth);
        var moth = (EnemyGazmoth)EnemyField.Add(EnemyType.Gazmoth, new(9, 0, 0));
        moth.enemyAttackData!.attackSequence = new([KeyValuePair.Create(0, moth.enemyAttackData.attackSequence[1])]);
        int hits = 0;
        hero.OnGetHit += _ => hits++;
        moth.InCombat(hero, alsopullCloseEnemies: false);
        TestInput.WaitUntil(() => moth.moveZones);
        TestInput.WaitUntil(() => !moth.moveZones);
        hero.Transform.Position = Scene.FindFirst<WarningMark>()!.Transform.Position;
        TestInput.Wait(1);
        Assert.Equal(1, hits);
    }

    [Theory]
    [InlineData(EnemyType.Treant)]
    [InlineData(EnemyType.Arachnid)]
    public void Leap_has_a_danger_zone_until_the_enemy_lands(EnemyType type)
    {
        var hero = EnemyField.Start(type);
        var enemy = EnemyField.Add(type, new(5, 0, 0));
        enemy.InCombat(hero, alsopullCloseEnemies: false);
        TestInput.WaitUntil(() => enemy.isJumping);
        double lastSeen = 0;
        TestInput.WaitUntil(() =>
        {
            if (Scene.FindFirst<WarningMark>() is not null)
                lastSeen = Time.Now;
            return !enemy.isJumping;
        });
        Assert.InRange(Time.Now - lastSeen, 0, 0.12);
    }

    [Fact]
    public void Second_beam_does_not_hit_a_hero_who_has_moved_away()
    {
        var hero = EnemyField.Start(EnemyType.Gazmos);
        hero.Object.Tag = "Player";
        hero.Object.Layer = Layer.Player;
        hero.Object.Add<CapsuleCollider>().Height = 2;
        var eye = (EnemyGazmos)EnemyField.Add(EnemyType.Gazmos, new(5, 0, 0));
        int hits = 0;
        hero.OnGetHit += _ => hits++;
        eye.InCombat(hero, alsopullCloseEnemies: false);
        TestInput.WaitUntil(() => eye.beam.Object.Active);
        TestInput.WaitUntil(() => !eye.beam.Object.Active);
        Assert.InRange(hits, 5, 8);
        TestInput.WaitUntil(() => eye.isAttacking);
        TestInput.WaitUntil(() => eye.turningDisabled);
        hero.Transform.Position = new(10, 0, 0);
        hits = 0;
        TestInput.Wait(1);
        Assert.Equal((true, 0), (eye.beam.Object.Active, hits));
    }

    [Theory]
    [InlineData(EnemyType.Gazmos)]
    [InlineData(EnemyType.BigWorm)]
    [InlineData(EnemyType.Devil)]
    public void Beams_and_breaths_end_when_the_enemy_is_frozen(EnemyType type)
    {
        var hero = EnemyField.Start(type);
        var enemy = EnemyField.Add(type, new(5, 0, 0));
        enemy.InCombat(hero, alsopullCloseEnemies: false);
        TestInput.WaitUntil(IsBurning);
        enemy.coreAbilities.Freeze(1);
        TestInput.Wait(0.05);
        Assert.False(IsBurning());

        static bool IsBurning() =>
            Scene.FindFirst<FlamethrowerController>(includeInactive: false) is not null || Scene.FindFirst<TouchTriggerer>(includeInactive: false) is not null;
    }

    [Fact]
    public void Enemy_killed_during_a_leap_falls_to_the_ground()
    {
        var hero = EnemyField.Start(EnemyType.Treant);
        var tree = EnemyField.Add(EnemyType.Treant, new(5, 0, 0));
        tree.InCombat(hero, alsopullCloseEnemies: false);
        TestInput.WaitUntil(() => tree.Transform.Position.Y > 2);
        tree.DieInstantly();
        TestInput.Wait(0.9);
        Assert.Equal(0, tree.bodyTransform.Position.Y, 0.1f);
    }

    [Theory]
    [InlineData(EnemyType.Arachnid)]
    [InlineData(EnemyType.Gazmoth)]
    public void Enemy_killed_during_its_special_attack_fires_no_more_projectiles(EnemyType type)
    {
        var hero = EnemyField.Start(type);
        var enemy = EnemyField.Add(type, new(5, 0, 0));
        var attacks = enemy.enemyAttackData!.attackSequence;
        enemy.enemyAttackData.attackSequence = new([KeyValuePair.Create(0, attacks.Values.First(a => a.data.attack.type == EnemyAttackType.Override))]);
        enemy.InCombat(hero, alsopullCloseEnemies: false);
        TestInput.WaitUntil(() => enemy.attackCount > 0);
        enemy.DieInstantly();
        TestInput.Wait(0.1);
        double end = Time.Now + 1.5;
        TestInput.WaitUntil(() =>
        {
            Assert.Empty(ST.ProjectileManager.ActiveProjectiles);
            return Time.Now > end;
        });
    }

    [Theory]
    [InlineData(3.4f, 1)]
    [InlineData(3.5f, 0)]
    public void Killed_bomb_explodes_after_a_delay_and_hurts_a_nearby_hero(float distance, int hits)
    {
        var hero = EnemyField.Start(EnemyType.Bomb);
        var bomb = EnemyField.Add(EnemyType.Bomb, new(distance, 0, 0));
        hero.OnGetHit += _ => hits--;
        bomb.Die();
        bomb.Die();
        TestInput.Wait(1.4);
        // The danger zone must be as large as the explosion.
        Assert.Equal(hits > 0, Scene.FindFirst<WarningMark>()!.Transform.Scale.X / 2 > distance);
        TestInput.Wait(0.1);
        Assert.False(bomb.isDead);
        Assert.Equal(1.6, 1.5 + TestInput.WaitUntil(() => bomb.isDead), 0.05);
        Assert.Equal(0, hits);
        TestInput.Wait(0.1);
        Assert.Contains(Audio.Played, static sound => sound.Clip == "explosion");
    }

    [Fact]
    public void Orbiting_guards_exist_only_while_their_owner_is_active()
    {
        EnemyField.Start(EnemyType.Reaper);
        var reaper = EnemyField.Add(EnemyType.Reaper, new(30, 0, 0));
        TestInput.Wait(0.2);
        Assert.Equal(2, CountGuards());
        reaper.Object.Active = false;
        TestInput.Wait(0.3);
        Assert.Equal(0, CountGuards());
        reaper.Object.Active = true;
        TestInput.Wait(0.2);
        Assert.Equal(2, CountGuards());

        static int CountGuards() => Scene.FindAll<TouchTriggerer>().Count;
    }

    [Fact]
    public void Enemy_leaves_minions_behind_only_if_it_dies_in_combat()
    {
        var hero = EnemyField.Start(EnemyType.Haunt);
        EnemyField.Add(EnemyType.Haunt, new(30, 0, 0)).Die();
        Assert.Empty(ST.EnemyManager.activeEnemies);
        var haunt = EnemyField.Add(EnemyType.Haunt, new(5, 0, 0));
        haunt.InCombat(hero, alsopullCloseEnemies: false);
        haunt.Die();
        Assert.Equal([EnemyType.Soul, EnemyType.Soul], ST.EnemyManager.activeEnemies.Select(e => e.type));
    }

    [Theory]
    [InlineData(EnemyType.DustCreatureSmall, CurrencyType.ForgingDust, 10)]
    [InlineData(EnemyType.DustCreatureLarge, CurrencyType.ForgingDust, 37)]
    [InlineData(EnemyType.GoldCreatureMedium, CurrencyType.Gold, 7500)]
    public void Larger_treasure_creatures_drop_more(EnemyType type, CurrencyType currency, int amount)
    {
        EnemyField.Start(type);
        EnemyField.Add(type, new(30, 0, 0)).Die();
        var drop = Assert.Single(Scene.FindAll<ItemDropController>());
        Assert.Equal((currency, amount), ((CurrencyType)drop.currencyType, (int)drop.currencyAmount));
    }

    [Fact]
    public void Crate_can_be_broken_once_it_has_appeared_and_drops_its_power_up()
    {
        var hero = EnemyField.Start(EnemyType.EternalRiftCrate);
        var crate = (EnemyEternalRiftCrate)EnemyField.Create(EnemyType.EternalRiftCrate, new(5, 0, 0));
        crate.SetPowerUpToSpawn(PowerUpType.Magnet);
        TestInput.Wait(0.5);
        hero.DealDamage(crate, 100);
        Assert.False(crate.isDead);
        TestInput.Wait(0.3);
        hero.DealDamage(crate, 100);
        Assert.True(crate.isDead);
        Assert.NotNull(Scene.FindFirst<OnPickUpTrigger>());
        TestInput.Wait(3.5);
        Assert.False(crate.Alive());
    }

    [Fact]
    public void Loot_goblin_runs_when_hit_and_drops_its_loot_when_killed()
    {
        var hero = EnemyField.Start(EnemyType.LootGoblin);
        var goblin = (EnemyLootGoblin)EnemyField.Add(EnemyType.LootGoblin, new(5, 0, 0), 10);
        TestInput.Wait(3);
        Assert.Equal(5, goblin.Transform.Position.X, 0.1f);
        hero.DealDamage(goblin, 1);
        Assert.InRange(TestInput.WaitUntil(() => !goblin.wait), 0.9, 2.1);
        TestInput.Wait(2);
        Assert.InRange(Vector3.Distance(new(5, 0, 0), goblin.Transform.Position), 4, 40);
        goblin.Die();
        TestInput.WaitUntil(() => !ST.EnemyManager.activeEnemies.Contains(goblin), 5);
        Assert.InRange(Scene.FindAll<ItemDropController>().Count, 10, 36);
    }

    [Fact]
    public void Death_of_a_loot_goblin_does_not_keep_another_one_from_running()
    {
        var hero = EnemyField.Start(EnemyType.LootGoblin);
        var goblins = new[] { -5, 5 }.Select(x => (EnemyLootGoblin)EnemyField.Add(EnemyType.LootGoblin, new(x, 0, 0))).ToArray();
        foreach (var goblin in goblins)
            hero.DealDamage(goblin, 1);
        Assert.True(goblins[1].wait);
        goblins[0].Die();
        TestInput.WaitUntil(() => !goblins[1].wait, 2.1);
    }

    [Fact]
    public void Loot_goblin_keeps_running_after_a_freeze()
    {
        var hero = EnemyField.Start(EnemyType.LootGoblin);
        var goblin = (EnemyLootGoblin)EnemyField.Add(EnemyType.LootGoblin, new(5, 0, 0), 10);
        TestInput.Wait(1);
        hero.DealDamage(goblin, 1);
        TestInput.WaitUntil(() => !goblin.wait);
        goblin.coreAbilities.Freeze(0.5f);
        TestInput.Wait(0.6);
        var position = goblin.Transform.Position;
        TestInput.Wait(1);
        Assert.True(Vector3.Distance(position, goblin.Transform.Position) > 2);
    }

    [Fact]
    public void Loot_goblin_that_falls_into_an_abyss_returns()
    {
        EnemyField.Start(EnemyType.LootGoblin);
        var abyss = SceneObject.Create("Abyss");
        abyss.Layer = Layer.FallToDeath;
        abyss.Transform.Position = new(40, 0, 0);
        var abyssCollider = abyss.Add<BoxCollider>();
        abyssCollider.IsTrigger = true;
        abyssCollider.Size = new(20, 2, 20);
        var goblin = EnemyField.Add(EnemyType.LootGoblin, new(5, 0, 0));
        TestInput.Wait(0.5);
        goblin.pathfinder!.Teleport(abyss.Transform.Position);
        TestInput.Wait(0.1);
        Assert.Equal(5, goblin.Transform.Position.X, 0.1f);
    }

    [Fact]
    public void Loot_goblin_appears_to_high_level_heroes_up_to_five_times_a_day()
    {
        EnemyField.Start(EnemyType.Wolf, EnemyType.LootGoblin);
        var manager = ST.EnemyManager;
        int count = 0;
        manager.OnLimitedGoblinSpawn += _ => count++;
        ST.GameplayManager.playerLevelController.playerLevel = 79;
        TestInput.Wait(61);
        SimulateManySpawns();
        Assert.Equal(0, count);
        ST.GameplayManager.playerLevelController.playerLevel = 100;
        for (int i = 0; i < 7; i++)
        {
            SimulateManySpawns();
            Assert.Equal(Math.Min(i + 1, 5), count);
            TestInput.Wait(30.1);
        }
        Assert.Equal(120, manager.activeEnemies[0].level);

        // For every enemy that spawns, the chance for a goblin is 1 in 5,000.
        void SimulateManySpawns()
        {
            for (int i = 0; i < 100_000; i++)
                manager.HandleLootGoblinSpawn(default, Quaternion.Identity);
        }
    }

    [Fact]
    public void Poison_of_dead_scorpions_starts_with_a_delay_and_does_not_stack()
    {
        var hero = EnemyField.Start(EnemyType.ScorpionKing);
        foreach (float x in (float[])[1, -1])
            EnemyField.Add(EnemyType.ScorpionKing, new(x, 0, 1));
        hero.Object.Tag = "Player";
        hero.Object.Add<SphereCollider>();
        int hits = 0;
        float totalDamage = 0, hitDamage = 0;
        foreach (var king in ST.EnemyManager.activeEnemies.ToArray())
        {
            hitDamage = king.GetDamage();
            king.Transform.Position = hero.Transform.Position;
            king.Die();
        }
        hero.OnGetHitProvidesDamage += damage =>
        {
            hits++;
            totalDamage += damage;
        };
        TestInput.Wait(0.7);
        Assert.Equal(0, hits);
        TestInput.Wait(3.4);
        Assert.InRange(hits, 6, 11);
        Assert.InRange(totalDamage, hitDamage, hitDamage * 5);
    }
}
