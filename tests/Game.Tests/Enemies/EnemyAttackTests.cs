using System.Numerics;

namespace Game.Tests;

public class EnemyAttackTests
{
    /// <summary>The enemies cover all kinds of movement, melee attacks and projectiles.</summary>
    [Theory]
    [InlineData(EnemyType.Wolf)]
    [InlineData(EnemyType.Skeleton)]
    [InlineData(EnemyType.Spiderling)]
    [InlineData(EnemyType.Gazy)]
    [InlineData(EnemyType.Snakelet)]
    [InlineData(EnemyType.Creep)]
    [InlineData(EnemyType.Bud)]
    [InlineData(EnemyType.GolemEarth)]
    [InlineData(EnemyType.SkeletonMage)]
    [InlineData(EnemyType.Creepster)]
    [InlineData(EnemyType.Spirit)]
    public void Attack_hits_when_its_cast_time_is_over(EnemyType type)
    {
        var hero = EnemyField.Start(type);
        var enemy = EnemyField.Add(type, new(type == EnemyType.Bud ? 2.8f : 5, 0, 0));
        enemy.InCombat(hero, alsopullCloseEnemies: false);
        bool hasAttacked = false, isHurt = false;
        enemy.OnAttackHit += _ => hasAttacked = true;
        hero.OnGetHit += _ => isHurt = true;
        TestInput.WaitUntil(() => enemy.isAttacking);
        var attack = enemy.GetAttackDetail()!.data.attack;
        Assert.Equal(attack.castTime + 0.1, TestInput.WaitUntil(() => hasAttacked), 0.1);
        TestInput.WaitUntil(() => isHurt, 3);
        TestInput.Wait(0.1);
        Assert.Contains(Audio.Played, static sound => sound.Clip is "swing" or "lob");
    }

    /// <summary>A red line around a red body would hardly be visible.</summary>
    [Theory]
    [InlineData(EnemyType.Skeleton, false)]
    [InlineData(EnemyType.Demon, true)]
    public void Enemy_in_a_crowd_is_marked_until_it_strikes(EnemyType type, bool isRed)
    {
        var hero = EnemyField.Start(type);
        ST.CameraManager.Enabled = false;
        CameraRig.Crowding = 1;
        var enemy = EnemyField.Add(type, new(5, 0, 0));
        enemy.InCombat(hero, alsopullCloseEnemies: false);
        bool hasStruck = false;
        enemy.OnAttackHit += _ => hasStruck = true;
        TestInput.WaitUntil(() => enemy.isAttacking);
        TestInput.Wait(0.2);
        var mark = enemy.rendererComponent!.Mark;
        Assert.Equal((true, !isRed), (mark.A > 0, mark == WarningMark.Danger));
        TestInput.WaitUntil(() => hasStruck);
        TestInput.Wait(0.2);
        Assert.Equal(0, enemy.rendererComponent!.Mark.A);
    }

    [Fact]
    public void Enemy_below_the_hero_on_a_steep_slope_comes_close_enough_to_attack_and_shows_where()
    {
        var hero = EnemyField.Start(EnemyType.GolemEarth);
        var ground = Scene.Roots.First(static root => root.Name == "Ground").Transform;
        ground.Rotation = Rotations.FromEuler(0, 0, -40);
        ground.Position = -0.5f * ground.Up;
        var enemy = EnemyField.Add(EnemyType.GolemEarth, new(5, -4, 0));
        enemy.InCombat(hero, alsopullCloseEnemies: false);
        TestInput.WaitUntil(() => enemy.isAttacking);
        // At the height of the enemy, the danger zone would be hidden in the slope.
        TestInput.Wait(0.2);
        Assert.Equal(hero.Transform.Position.Y, Scene.FindFirst<WarningMark>()!.Transform.Position.Y, 0.2f);
    }

    [Fact]
    public void Enemy_beside_a_bridge_shows_its_danger_zone_above_the_planks()
    {
        const float height = 1.2f;
        var hero = EnemyField.Start(EnemyType.GolemEarth);
        var bridge = SceneObject.Create("Bridge");
        bridge.Layer = Layer.Ground;
        bridge.Transform.Position = new(0, height - 0.1f, 0);
        bridge.Add<BoxCollider>().Size = new(2, 0.2f, 20);
        hero.Transform.Position = new(0, height, 0);
        EnemyField.Add(EnemyType.GolemEarth, new(3, 0, 0)).InCombat(hero, alsopullCloseEnemies: false);
        TestInput.WaitUntil(static () => Scene.FindFirst<WarningMark>() is not null);
        Assert.InRange(Scene.FindFirst<WarningMark>()!.Transform.Position.Y, height + 0.05f, height + 0.1f);
    }

    [Fact]
    public void Strike_cracks_the_ground_in_front_of_the_enemy_even_if_the_hero_has_escaped_uphill()
    {
        var hero = EnemyField.Start(EnemyType.GolemEarth);
        var hill = SceneObject.Create("Hill");
        hill.Layer = Layer.Ground;
        hill.Transform.Position = new(-10, 2, 0);
        hill.Add<BoxCollider>().Size = new(4);
        var enemy = EnemyField.Add(EnemyType.GolemEarth, new(5, 0, 0));
        enemy.InCombat(hero, alsopullCloseEnemies: false);
        bool hasStruck = false;
        enemy.OnAttackHit += _ => hasStruck = true;
        TestInput.WaitUntil(() => enemy.isAttacking);
        hero.Transform.Position = new(-10, 4, 0);
        TestInput.WaitUntil(() => hasStruck);
        TestInput.Wait(0.1);
        Assert.Equal(0, Scene.FindAll<GroundShape>().Single(static shape => shape.Picture == GroundPicture.Cracks).Transform.Position.Y, 0.1f);
    }

    [Fact]
    public void Enemy_outside_the_screen_comes_into_view_before_it_shoots()
    {
        var hero = EnemyField.Start(EnemyType.SkeletonMage);
        ST.CameraManager.BindAllCameras(hero.Transform);
        TestInput.Wait(3);
        var camera = GameCamera.World!;
        var mage = EnemyField.Add(EnemyType.SkeletonMage, camera.Transform.Right.Flat() * 9);
        Assert.False(camera.ToViewport(mage.Transform.Position).X < 1);
        mage.InCombat(hero, alsopullCloseEnemies: false);
        TestInput.WaitUntil(() => mage.isAttacking);
        Assert.InRange(camera.ToViewport(mage.Transform.Position).X, 0, 1);
    }

    [Fact]
    public void Attacks_follow_their_order_repeats_and_cooldowns()
    {
        var hero = EnemyField.Start(EnemyType.Skeleton);
        var enemy = EnemyField.Add(EnemyType.Skeleton, new(2.5f, 0, 0));
        enemy.enemyAttackData!.attackSequence = new()
        {
            [0] = Attack(new() { repeat = 2, cooldown = 1, squaredRange = 25, castTime = 0.5f }),
            [1] = Attack(new() { type = EnemyAttackType.Range, cooldown = 3, squaredRange = 25, castTime = 0.5f }),
        };
        var attacks = new List<(int Attack, double Time)>();
        enemy.OnAttackHit += _ => attacks.Add((enemy.currentAttackIndex, Time.Now));
        enemy.InCombat(hero, alsopullCloseEnemies: false);
        TestInput.WaitUntil(() => attacks.Count == 5);

        Assert.Equal([0, 0, 1, 0, 0], attacks.Select(t => t.Attack));
        var pauses = attacks.Zip(attacks.Skip(1), (a, b) => b.Time - a.Time).ToList();
        Assert.All([0, 1, 3], i => Assert.Equal(2, pauses[i], 0.25));
        Assert.Equal(4, pauses[2], 0.25);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Hit_enemy_recoils_during_and_between_its_attacks(bool isAttacking)
    {
        var hero = EnemyField.Start(EnemyType.Skeleton);
        var enemy = TestGame.SetHealth(EnemyField.Add(EnemyType.Skeleton, new(2, 0, 0)), 1e6f);
        enemy.InCombat(hero, alsopullCloseEnemies: false);
        TestInput.WaitUntil(() => isAttacking ? enemy.isAttacking : enemy.isAttackOnCooldown);
        hero.DealDamage(enemy, 1);
        TestInput.Wait(0.1);
        var body = enemy.animator.animatorComponent!;
        Assert.Contains(Enumerable.Range(0, Animator.LayerCount), layer => body.CurrentState(layer).Name == "GetHit");
        Assert.Equal(isAttacking, enemy.isAttacking);
    }

    [Fact]
    public void Enemy_that_leaps_at_the_hero_hits_him_once()
    {
        var hero = EnemyField.Start(EnemyType.Wolf);
        int hits = 0;
        hero.OnGetHitProvidesDamage += _ => hits++;
        EnemyField.Add(EnemyType.Wolf, new(6, 0, 0)).InCombat(hero, alsopullCloseEnemies: false);
        TestInput.WaitUntil(() => hits > 0);
        TestInput.Wait(0.5);
        Assert.Equal(1, hits);
    }

    [Theory]
    [InlineData(EnemyType.Wolf, false)]
    [InlineData(EnemyType.GolemEarth, false)]
    [InlineData(EnemyType.Gazer, false)]
    [InlineData(EnemyType.Gazer, true)]
    public void Danger_zone_disappears_when_the_enemy_dies_or_is_frozen(EnemyType type, bool isFrozen)
    {
        var hero = EnemyField.Start(type);
        var enemy = EnemyField.Add(type, new(3, 0, 0));
        enemy.InCombat(hero, alsopullCloseEnemies: false);
        TestInput.WaitUntil(() => enemy.isAttacking);
        TestInput.Wait(0.2);
        Assert.Equal(1, CountZones());
        if (isFrozen)
            enemy.coreAbilities.Freeze(1);
        else
            enemy.DieInstantly();
        TestInput.Wait(0.05);
        Assert.Equal(0, CountZones());

        static int CountZones() => Scene.FindAll<WarningMark>(includeInactive: false).Count + Scene.FindAll<RectangularDangerZoneController>().Count;
    }

    [Fact]
    public void Black_hole_interrupts_the_attack_of_an_enemy()
    {
        var hero = EnemyField.Start(EnemyType.GolemEarth);
        var golem = EnemyField.Add(EnemyType.GolemEarth, new(3, 0, 0));
        golem.InCombat(hero, alsopullCloseEnemies: false);
        TestInput.WaitUntil(() => golem.isAttacking);
        TestInput.Wait(0.2);
        SceneObject.Create("Hole").Add<JewelEternalCarnelian.BlackHoleAttractor>().TryAdd(golem);
        Assert.False(golem.isAttacking);
        Assert.Null(Scene.FindFirst<WarningMark>());
        // The slow wind-up is over.
        Assert.Equal(1, golem.animator.animatorComponent!.Speed);
    }

    [Fact]
    public void Wolf_thrown_during_its_leap_no_longer_flies_toward_the_hero()
    {
        var hero = EnemyField.Start(EnemyType.Wolf);
        var wolf = EnemyField.Add(EnemyType.Wolf, new(7, 0, 0));
        wolf.InCombat(hero, alsopullCloseEnemies: false);
        TestInput.WaitUntil(() => wolf.disablingKnockback && wolf.rb.Velocity.Length() > 10);
        wolf.BeginThrow(hero);
        TestInput.Wait(0.1);
        Assert.Equal(0, wolf.rb.Velocity.Flat().Length(), 0.1f);
    }

    [Fact]
    public void Frozen_enemy_keeps_its_pose_when_it_is_hit()
    {
        var hero = EnemyField.Start(EnemyType.Wolf);
        var wolf = EnemyField.Add(EnemyType.Wolf, new(15, 0, 0));
        TestGame.SetHealth(wolf, 1e6f);
        wolf.InCombat(hero, alsopullCloseEnemies: false);
        TestInput.Wait(0.5);
        wolf.coreAbilities.Freeze(2);
        var skeleton = wolf.GetInChildren<Skeleton>()!;
        TestInput.Wait(0.2);
        var pose = skeleton.Pose.ToArray();
        hero.DealDamage(wolf, 1);
        TestInput.Wait(0.5);
        Assert.Equal(pose, skeleton.Pose);
    }

    /// <summary>These enemies keep their direction at the end of the wind-up. The hero runs past them after the start of the second attack.</summary>
    [Theory]
    [InlineData(EnemyType.Reaper, "SideWays")]
    [InlineData(EnemyType.Cactuar, "Shockwave")]
    [InlineData(EnemyType.BigWorm, "Breath")]
    [InlineData(EnemyType.WormQueen, "Breath")]
    public void Enemy_thrown_during_its_attack_turns_to_the_hero_in_the_next_one(EnemyType type, string tag)
    {
        var hero = EnemyField.Start(type);
        var enemy = EnemyField.Add(type, new(5, 0, 0));
        var attack = enemy.enemyAttackData!.attackSequence.Values.First(attack => attack.data.attack.overrideTag == tag);
        enemy.enemyAttackData.attackSequence = new([KeyValuePair.Create(0, attack)]);
        enemy.InCombat(hero, alsopullCloseEnemies: false);
        TestInput.WaitUntil(() => enemy.isAttacking);
        TestInput.Wait(attack.data.attack.castTime * 0.45);
        enemy.RestartWindUp();
        TestInput.WaitUntil(() => enemy.isAttacking);
        TestInput.Wait(attack.data.attack.castTime * 0.46);
        hero.Transform.Position = new(10, 0, 0);
        TestInput.Wait(0.05);
        Assert.Equal(1, enemy.Transform.Forward.X, 0.1f);
    }

    /// <summary>The danger zone ends while the enemy is frozen, so the attack has to begin again with a new one.</summary>
    [Theory]
    [InlineData(0.05)]
    [InlineData(0.6)]
    public void Frozen_enemy_starts_its_attack_again_after_thawing(double secondsIntoAttack)
    {
        var hero = EnemyField.Start(EnemyType.Wolf);
        var wolf = EnemyField.Add(EnemyType.Wolf, new(3, 0, 0));
        int hits = 0;
        wolf.OnAttackHit += _ => hits++;
        wolf.InCombat(hero, alsopullCloseEnemies: false);
        TestInput.WaitUntil(() => wolf.isAttacking);
        TestInput.Wait(secondsIntoAttack);
        wolf.coreAbilities.Freeze(2);
        TestInput.Wait(1.9);
        Assert.Equal(0, hits);
        TestInput.WaitUntil(() => !wolf.isFrozen);
        Assert.Equal(wolf.GetAttackDetail()!.data.attack.castTime + 0.1, TestInput.WaitUntil(() => hits == 1), 0.1);
    }

    [Fact]
    public void Projectile_misses_a_target_that_has_moved_away()
    {
        var hero = EnemyField.Start(EnemyType.SkeletonMage);
        var mage = EnemyField.Add(EnemyType.SkeletonMage, new(9, 0, 0));
        mage.InCombat(hero, alsopullCloseEnemies: false);
        bool isAimed = false;
        mage.OnAttackHit += _ => isAimed = true;
        TestInput.WaitUntil(() => isAimed);
        bool isHit = false;
        hero.OnGetHit += _ => isHit = true;
        hero.Transform.Position = new(0, 0, 4);
        mage.AttackDisabledByAnActiveTalent = true;
        TestInput.Wait(3);
        Assert.False(isHit);
    }

    [Theory]
    [InlineData(1.4f, 1)]
    [InlineData(1.5f, 0)]
    public void Falling_projectile_only_hits_inside_its_danger_zone(float distance, int hits)
    {
        var hero = EnemyField.Start(EnemyType.MiniBossEarthGolem);
        var golem = EnemyField.Add(EnemyType.MiniBossEarthGolem, new(9, 0, 0));
        var rockfall = golem.enemyAttackData!.attackSequence[3];
        var oneStone = rockfall.data.attack.rangedAttackDefinition with { projectileCountAtSameTime = 1, waves = 1 };
        var attack = new EnemyAttack { type = EnemyAttackType.Range, squaredRange = 100, rangedAttackDefinition = oneStone };
        golem.enemyAttackData.attackSequence = new() { [0] = new() { projectilePrefab = rockfall.projectilePrefab, data = new() { attack = attack } } };
        golem.InCombat(hero, alsopullCloseEnemies: false);
        DangerZoneSnapper? zone = null;
        TestInput.WaitUntil(() => (zone = Scene.FindFirst<DangerZoneSnapper>()) is not null);
        hero.OnGetHit += _ => hits--;
        TestInput.WaitUntil(() =>
        {
            hero.Transform.Position = zone!.Transform.Position.WithY(0) + new Vector3(distance, 0, 0);
            return !zone.Alive();
        });
        Assert.Equal(0, hits);
    }

    [Theory]
    [InlineData(EnemyType.Blossom, 0)]
    [InlineData(EnemyType.MiniBossWerewolf, 3)]
    public void Danger_zone_is_full_when_a_falling_projectile_hits(EnemyType type, int attack)
    {
        var hero = EnemyField.Start(type);
        var chest = SceneObject.Create("Chest", hero.Transform).Transform;
        chest.LocalPosition = Vector3.UnitY;
        hero.centerTransform = chest;
        var enemy = EnemyField.Add(type, new(8, 0, 0));
        enemy.enemyAttackData!.attackSequence = new([KeyValuePair.Create(0, enemy.enemyAttackData.attackSequence[attack])]);
        enemy.InCombat(hero, alsopullCloseEnemies: false);
        bool isHurt = false;
        hero.OnGetHit += _ => isHurt = true;
        float fill = 0;
        TestInput.WaitUntil(() =>
        {
            if (!isHurt)
                fill = Scene.FindAll<WarningMark>().Select(static zone => zone.filling.Filled).DefaultIfEmpty().Max();
            return isHurt;
        });
        Assert.InRange(fill, 0.96f, 1);
    }

    [Fact]
    public void Projectile_keeps_its_own_hit_effect_after_the_next_attack_begins()
    {
        var hero = EnemyField.Start(EnemyType.SkeletonMage);
        var mage = EnemyField.Add(EnemyType.SkeletonMage, new(9, 0, 0));
        var bolt = mage.enemyAttackData!.attackSequence[0];
        var (flash, claws) = (SceneObject.Create("Flash").Add<Spinning>(), SceneObject.Create("Claws").Add<PointLight>());
        bolt.targetActorOnHitVfx = flash.Object;
        mage.enemyAttackData.attackSequence = new()
        {
            [0] = bolt,
            [1] = new() { data = new() { attack = new() { squaredRange = 100, castTime = 5 } }, targetActorOnHitVfx = claws.Object },
        };
        mage.InCombat(hero, alsopullCloseEnemies: false);
        TestInput.WaitUntil(() => mage.currentAttackIndex == 1);
        bool isHit = false;
        hero.OnGetHit += _ => isHit = true;
        TestInput.WaitUntil(() => isHit, 3);
        Assert.Equal((2, 1), (Scene.FindAll<Spinning>().Count, Scene.FindAll<PointLight>().Count));
    }

    private static EnemyAttackDataSetter.EnemyAttackStruct Attack(EnemyAttack attack) => new() { data = new() { attack = attack } };
}
