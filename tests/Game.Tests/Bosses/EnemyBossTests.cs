using System.Numerics;

namespace Game.Tests;

/// <summary>Tests what all bosses have in common, using a boss without attacks.</summary>
public class EnemyBossTests
{
    private readonly PlayerController hero = EnemyField.Start();
    private readonly EnemyBoss boss = CreateBoss(new(0, 0, 10));

    private static EnemyBoss CreateBoss(Vector3 position)
    {
        var bossObject = SceneObject.Create("Boss");
        bossObject.Active = false;
        bossObject.Transform.Position = position;
        bossObject.Add<CapsuleCollider>().Height = 4;
        var boss = bossObject.Add<DefaultBossTemplate>();
        boss.type = EnemyType.BossGravemaw;
        boss.genericType = EnemyGenericType.BossMob;
        boss.baseSpeed = 3;
        bossObject.Active = true;
        ST.EnemyManager.activeEnemies.Add(boss);
        TestInput.Wait(0.1);
        TestGame.SetHealth(boss, 1000);
        return boss;
    }

    private float Health => boss.stats.GetActualStatCapped(Stat.CurrentHp);

    [Fact]
    public void Attacked_boss_only_wakes_up_if_the_hero_is_near()
    {
        hero.Transform.Position = new(0, 0, -33);
        hero.DealDamage(boss, 100);
        Assert.Equal((900, false), (Health, boss.engaged));
        hero.Transform.Position = new(0, 0, -32);
        hero.DealDamage(boss, 100);
        Assert.Equal((true, hero), (boss.engaged, boss.activeTarget));
    }

    [Fact]
    public void Sleeping_boss_returns_to_its_position()
    {
        boss.Transform.Position += Vector3.UnitY * -4;
        TestInput.Wait(0.1);
        Assert.Equal(new(0, 0, 10), boss.Transform.Position);
    }

    [Fact]
    public void Damage_staggers_the_boss_who_then_takes_double_damage()
    {
        hero.DealDamage(boss, 50);
        Assert.Equal(0.95f, boss.currentStagger, 3);
        hero.DealDamage(boss, 50);
        Assert.Equal((true, 1), (boss.isStaggered, boss.currentStagger));
        hero.DealDamage(boss, 50);
        Assert.Equal(800, Health);

        Assert.InRange(TestInput.WaitUntil(() => !boss.isStaggered), 6.9, 7.1);
        hero.DealDamage(boss, 60);
        Assert.Equal((740, 0), (Health, boss.currentStagger));
        TestInput.Wait(10.1);
        hero.DealDamage(boss, 20);
        Assert.Equal(0.38f, boss.currentStagger, 3);
    }

    [Fact]
    public void Stagger_removes_the_projectiles_of_the_boss()
    {
        ST.ProjectileManager.AddGuidedProjectile(
            new(isGuided: false, Templates.Get("FoeShotFrost"), boss.Transform.Position, new(boss, hero), actionOnHit: null, 1));
        TestInput.Wait(0.1);
        Assert.True(ST.ProjectileManager.HasProjectilesCastFrom(boss));
        boss.InCombat(hero, alsopullCloseEnemies: false);
        boss.ForcedStagger();
        TestInput.Wait(0.1);
        Assert.False(ST.ProjectileManager.HasProjectilesCastFrom(boss));
    }

    [Fact]
    public void Boss_turns_berserk_at_half_health_but_not_while_staggered()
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
    public void Immune_boss_cannot_be_staggered()
    {
        boss.stunImmune = true;
        Assert.False(boss.ForcedStagger());
        boss.stunImmune = false;
        boss.SetImmune(true);
        Assert.False(boss.ForcedStagger());
        boss.SetImmune(false);
        Assert.True(boss.ForcedStagger());
        Assert.False(boss.ForcedStagger());
    }

    [Fact]
    public void Boss_does_not_die_if_the_hero_is_dead()
    {
        ST.GameplayManager.gameMode = GameMode.BossTower;
        boss.InCombat(hero, alsopullCloseEnemies: false);
        boss.stats.SetStat(Stat.CurrentHp, 0);
        hero.isDead = true;
        boss.Die();
        TestInput.Wait(0.1);
        Assert.Equal((1, false), (Health, boss.isDead));
    }

    [Fact]
    public void Boss_reappears_only_after_the_hero_has_revived()
    {
        boss.InCombat(hero, alsopullCloseEnemies: false);
        hero.isDead = true;
        TestInput.Wait(4);
        Assert.Equal((false, false), (boss.engaged, boss.Object.Active));
        hero.isDead = false;
        TestInput.WaitUntil(() => boss.Object.Active, 3);
    }

    [Fact]
    public void World_number_does_not_raise_boss_damage()
    {
        ST.GameplayManager.activeWorldLevel = 4;
        boss.damageMultiplier = 1.5f;
        Assert.Equal(boss.stats.GetActualStatCapped(Stat.AllDamage) * 1.5f, boss.GetDamage());
    }

    [Theory]
    [InlineData(200, 200)]
    [InlineData(2000, 307.8f)]
    public void Raid_boss_cannot_kill_the_hero_with_one_hit(float strength, float damage)
    {
        TestGame.SetHealth(hero, 1000);
        hero.stats.SetStat(Stat.Armor, 0);
        boss.stats.SetStat(Stat.AllDamage, strength);
        GuildController.WeakenBoss(boss, hero);
        Assert.Equal(damage, boss.GetDamage(), 0.1f);
    }

    [Fact]
    public void Fighting_boss_is_neither_thrown_into_the_air_nor_hidden()
    {
        hero.DealDamage(boss, 1);
        var body = boss.Object.Add<Body>();
        boss.rb = body;
        body.Velocity = Vector3.UnitY * 20;
        TestInput.Wait(0.5);
        Assert.True(boss.Transform.Position.Y < 2.5f, "The boss was thrown into the air.");
        boss.HideByDistance(true);
        Assert.True(boss.Object.Active);
    }

    [Fact]
    public void Bosses_killed_in_the_same_frame_all_die()
    {
        var other = CreateBoss(new(20, 0, 10));
        boss.DieInstantly();
        other.DieInstantly();
        TestInput.Wait(0.1);
        Assert.Equal((true, true), (boss.isDead, other.isDead));
    }

    [Fact]
    public void Hiding_another_boss_does_not_end_the_fight()
    {
        var other = CreateBoss(new(0, 0, 30));
        boss.InCombat(hero, alsopullCloseEnemies: false);
        other.HideByDistance(true);
        Assert.Same(boss, ST.GameplayManager.activeBossFight);
        boss.Object.DestroyNow();
        Assert.False(ST.GameplayManager.activeBossFight.Alive());
        TestInput.Wait(2);
        Assert.Equal(hero.Transform, ST.CameraManager.Camera(CameraState.Default).Follow);
    }
}
