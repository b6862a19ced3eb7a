using System.Numerics;

namespace Game.Tests;

/// <summary>What all bosses share, with one that has no attacks.</summary>
public class EnemyBossTests
{
    private readonly PlayerController hero = EnemyField.Start();
    private readonly EnemyBoss boss = Add(new(0, 0, 10));

    private static EnemyBoss Add(Vector3 place)
    {
        var made = SceneObject.Create("Boss");
        made.Active = false;
        made.Transform.Position = place;
        made.Add<CapsuleCollider>().Height = 4;
        var boss = made.Add<DefaultBossTemplate>();
        (boss.type, boss.genericType, boss.baseSpeed) = (EnemyType.BossGravemaw, EnemyGenericType.BossMob, 3);
        made.Active = true;
        ST.EnemyManager.activeEnemies.Add(boss);
        Playing.Run(0.1);
        Playing.SetHealth(boss, 1000);
        return boss;
    }

    private float Health => boss.stats.GetActualStatCapped(Stat.CurrentHp);

    [Fact]
    public void Only_who_stands_near_its_place_wakes_it()
    {
        hero.Transform.Position = new(0, 0, -33);
        hero.DealDamage(boss, 100);
        Assert.Equal((900, false), (Health, boss.engaged));
        hero.Transform.Position = new(0, 0, -32);
        hero.DealDamage(boss, 100);
        Assert.Equal((true, hero), (boss.engaged, boss.activeTarget));
    }

    [Fact]
    public void Asleep_it_comes_back_out_of_the_ground()
    {
        boss.Transform.Position += Vector3.UnitY * -4;
        Playing.Run(0.1);
        Assert.Equal(new(0, 0, 10), boss.Transform.Position);
    }

    [Fact]
    public void Blows_fill_the_meter_and_what_comes_after_counts_twice()
    {
        hero.DealDamage(boss, 50);
        Assert.Equal(0.95f, boss.currentStagger, 3);
        hero.DealDamage(boss, 50);
        Assert.Equal((true, 1), (boss.isStaggered, boss.currentStagger));
        hero.DealDamage(boss, 50);
        Assert.Equal(800, Health);

        Assert.InRange(Playing.RunUntil(() => !boss.isStaggered), 6.9, 7.1);
        hero.DealDamage(boss, 60);
        Assert.Equal((740, 0), (Health, boss.currentStagger));
        Playing.Run(10.1);
        hero.DealDamage(boss, 20);
        Assert.Equal(0.38f, boss.currentStagger, 3);
    }

    [Fact]
    public void Half_its_health_makes_it_berserk_but_not_while_it_is_stunned()
    {
        hero.DealDamage(boss, 100);
        Assert.True(boss.isStaggered);
        hero.DealDamage(boss, 250);
        Assert.Equal((400, false), (Health, boss.isBerserk));
        boss.FinishStagger();
        hero.DealDamage(boss, 1);
        Assert.True(boss.isBerserk);
    }

    [Fact]
    public void Protected_it_cannot_be_stunned()
    {
        boss.stunImmune = true;
        Assert.False(boss.ForcedStagger());
        (boss.stunImmune, boss.isImmune) = (false, true);
        Assert.False(boss.ForcedStagger());
        boss.isImmune = false;
        Assert.True(boss.ForcedStagger());
        Assert.False(boss.ForcedStagger());
    }

    [Fact]
    public void A_dead_hero_wins_nothing()
    {
        ST.GameplayManager.gameMode = GameMode.BossTower;
        boss.InCombat(hero, false);
        boss.stats.SetStat(Stat.CurrentHp, 0);
        hero.isDead = true;
        boss.Die();
        Playing.Run(0.1);
        Assert.Equal((1, false), (Health, boss.isDead));
    }

    [Fact]
    public void It_does_not_lie_down_on_the_hero_whom_it_has_beaten()
    {
        boss.InCombat(hero, false);
        hero.isDead = true;
        Playing.Run(4);
        Assert.Equal((false, false), (boss.engaged, boss.Object.Active));
        hero.isDead = false;
        Playing.RunUntil(() => boss.Object.Active, 3);
    }

    [Fact]
    public void In_the_fourth_world_it_strikes_as_hard_as_its_level_says()
    {
        ST.GameplayManager.activeWorldLevel = 4;
        boss.damageMultiplier = 1.5f;
        Assert.Equal(boss.stats.GetActualStatCapped(Stat.AllDamage) * 1.5f, boss.GetDamage());
    }

    [Theory]
    [InlineData(200, 200)]
    [InlineData(2000, 307.8f)]
    public void In_a_raid_it_does_not_kill_at_one_blow(float strength, float blow)
    {
        Playing.SetHealth(hero, 1000);
        hero.stats.SetStat(Stat.Armor, 0);
        boss.stats.SetStat(Stat.AllDamage, strength);
        GuildController.SoftenBlows(boss, hero);
        Assert.Equal(blow, boss.GetDamage(), 0.1f);
    }

    [Fact]
    public void In_a_fight_neither_a_slope_nor_the_distance_takes_it_away()
    {
        hero.DealDamage(boss, 1);
        var body = boss.Object.Add<Body>();
        boss.rb = body;
        body.Velocity = Vector3.UnitY * 20;
        Playing.Run(0.5);
        Assert.True(boss.Transform.Position.Y < 2.5f, "It flies.");
        boss.HideByDistance(true);
        Assert.True(boss.Object.Active);
    }

    [Fact]
    public void Another_boss_that_goes_to_rest_does_not_end_this_fight()
    {
        var other = Add(new(0, 0, 30));
        boss.InCombat(hero, false);
        other.HideByDistance(true);
        Assert.Same(boss, ST.GameplayManager.activeBossFight);
        boss.Object.DestroyNow();
        Assert.False(ST.GameplayManager.activeBossFight.Alive());
        Assert.Equal(hero.Transform, ST.CameraManager.Camera(CameraState.Default).Follow);
    }
}
