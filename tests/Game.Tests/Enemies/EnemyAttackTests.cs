using System.Numerics;

namespace Game.Tests;

public class EnemyAttackTests
{
    /// <summary>One of each way to move, and each kind of blow and shot.</summary>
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
    public void The_blow_comes_when_the_wind_up_is_over_and_hits(EnemyType type)
    {
        var hero = EnemyField.Start(type);
        var enemy = EnemyField.Add(type, new(type == EnemyType.Bud ? 2.8f : 5, 0, 0));
        enemy.InCombat(hero, false);
        bool hasStruck = false, isHurt = false;
        enemy.OnAttackHit += _ => hasStruck = true;
        hero.OnGetHit += _ => isHurt = true;
        Playing.RunUntil(() => enemy.isAttacking);
        var attack = enemy.GetAttackDetail()!.data.attack;
        Assert.Equal(attack.castTime + 0.1, Playing.RunUntil(() => hasStruck), 0.1);
        Playing.RunUntil(() => isHurt, 3);
        Playing.Run(0.1);
        Assert.Contains(Audio.Played, static sound => sound.Clip is "swing" or "lob");
    }

    [Fact]
    public void Who_stands_outside_the_picture_comes_in_before_he_shoots()
    {
        var hero = EnemyField.Start(EnemyType.SkeletonMage);
        ST.CameraManager.BindAllCameras(hero.Transform);
        Playing.Run(3);
        var camera = GameCamera.World!;
        var mage = EnemyField.Add(EnemyType.SkeletonMage, camera.Transform.Right.Flat() * 9);
        Assert.False(camera.ToViewport(mage.Transform.Position).X < 1);
        mage.InCombat(hero, false);
        Playing.RunUntil(() => mage.isAttacking);
        Assert.InRange(camera.ToViewport(mage.Transform.Position).X, 0, 1);
    }

    [Fact]
    public void Attacks_repeat_rest_and_take_turns()
    {
        var hero = EnemyField.Start(EnemyType.Skeleton);
        var enemy = EnemyField.Add(EnemyType.Skeleton, new(2.5f, 0, 0));
        enemy.enemyAttackData!.attackSequence = new()
        {
            [0] = Attack(new() { repeat = 2, cooldown = 1, squaredRange = 25, castTime = 0.5f }),
            [1] = Attack(new() { type = EnemyAttackType.Range, cooldown = 3, squaredRange = 25, castTime = 0.5f }),
        };
        var turns = new List<(int Attack, double Time)>();
        enemy.OnAttackHit += _ => turns.Add((enemy.currentAttackIndex, Time.Now));
        enemy.InCombat(hero, false);
        Playing.RunUntil(() => turns.Count == 5);

        Assert.Equal([0, 0, 1, 0, 0], turns.Select(t => t.Attack));
        var pauses = turns.Zip(turns.Skip(1), (a, b) => b.Time - a.Time).ToList();
        Assert.All([0, 1, 3], i => Assert.Equal(2, pauses[i], 0.25));
        Assert.Equal(4, pauses[2], 0.25);
    }

    /// <summary>Its mark has run out meanwhile: a second one warns of it.</summary>
    [Theory]
    [InlineData(0.05)]
    [InlineData(0.6)]
    public void Ice_holds_back_a_blow_and_it_is_wound_up_anew(double at)
    {
        var hero = EnemyField.Start(EnemyType.Wolf);
        var wolf = EnemyField.Add(EnemyType.Wolf, new(3, 0, 0));
        int blows = 0;
        wolf.OnAttackHit += _ => blows++;
        wolf.InCombat(hero, false);
        Playing.RunUntil(() => wolf.isAttacking);
        Playing.Run(at);
        wolf.coreAbilities.Freeze(2);
        Playing.Run(1.9);
        Assert.Equal(0, blows);
        Playing.RunUntil(() => !wolf.isFrozen);
        Assert.Equal(wolf.GetAttackDetail()!.data.attack.castTime + 0.1, Playing.RunUntil(() => blows == 1), 0.1);
    }

    [Fact]
    public void A_target_that_has_moved_on_is_missed()
    {
        var hero = EnemyField.Start(EnemyType.SkeletonMage);
        var mage = EnemyField.Add(EnemyType.SkeletonMage, new(9, 0, 0));
        mage.InCombat(hero, false);
        bool isAimed = false;
        mage.OnAttackHit += _ => isAimed = true;
        Playing.RunUntil(() => isAimed);
        hero.OnGetHit += _ => Assert.Fail("He was not there any more.");
        hero.Transform.Position = new(0, 0, 4);
        mage.AttackDisabledByAnActiveTalent = true;
        Playing.Run(3);
    }

    [Theory]
    [InlineData(1.4f, 1)]
    [InlineData(1.5f, 0)]
    public void A_falling_shot_hurts_near_its_mark_and_takes_it_away(float distance, int hits)
    {
        var hero = EnemyField.Start(EnemyType.MiniBossEarthGolem);
        var golem = EnemyField.Add(EnemyType.MiniBossEarthGolem, new(9, 0, 0));
        var rockfall = golem.enemyAttackData!.attackSequence[3];
        var oneStone = rockfall.data.attack.rangedAttackDefinition with { projectileCountAtSameTime = 1, waves = 1 };
        var attack = new EnemyAttack { type = EnemyAttackType.Range, squaredRange = 100, rangedAttackDefinition = oneStone };
        golem.enemyAttackData.attackSequence = new() { [0] = new() { projectilePrefab = rockfall.projectilePrefab, data = new() { attack = attack } } };
        golem.InCombat(hero, false);
        DangerZoneSnapper? mark = null;
        Playing.RunUntil(() => (mark = Scene.FindFirst<DangerZoneSnapper>()) is not null);
        hero.OnGetHit += _ => hits--;
        Playing.RunUntil(() =>
        {
            hero.Transform.Position = mark!.Transform.Position.WithY(0) + new Vector3(distance, 0, 0);
            return !mark.Alive();
        });
        Assert.Equal(0, hits);
    }

    [Theory]
    [InlineData(EnemyType.Blossom, 0)]
    [InlineData(EnemyType.MiniBossWerewolf, 3)]
    public void The_mark_of_a_falling_shot_is_full_when_that_meets_him(EnemyType type, int attack)
    {
        var hero = EnemyField.Start(type);
        var chest = SceneObject.Create("Chest", hero.Transform).Transform;
        chest.LocalPosition = Vector3.UnitY;
        hero.centerTransform = chest;
        var enemy = EnemyField.Add(type, new(8, 0, 0));
        enemy.enemyAttackData!.attackSequence = new([KeyValuePair.Create(0, enemy.enemyAttackData.attackSequence[attack])]);
        enemy.InCombat(hero, false);
        bool isHurt = false;
        hero.OnGetHit += _ => isHurt = true;
        float oldest = 0;
        Playing.RunUntil(() =>
        {
            if (!isHurt)
                oldest = Scene.FindAll<WarningMark>().Select(static mark => mark.filling.Filled).DefaultIfEmpty().Max();
            return isHurt;
        });
        Assert.InRange(oldest, 0.96f, 1);
    }

    [Fact]
    public void A_shot_lands_with_its_own_effect_when_the_next_attack_has_its_turn()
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
        mage.InCombat(hero, false);
        Playing.RunUntil(() => mage.currentAttackIndex == 1);
        bool isHit = false;
        hero.OnGetHit += _ => isHit = true;
        Playing.RunUntil(() => isHit, 3);
        Assert.Equal((2, 1), (Scene.FindAll<Spinning>().Count, Scene.FindAll<PointLight>().Count));
    }

    private static EnemyAttackDataSetter.EnemyAttackStruct Attack(EnemyAttack attack) => new() { data = new() { attack = attack } };
}
