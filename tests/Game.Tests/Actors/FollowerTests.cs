using System.Numerics;

namespace Game.Tests;

public class FollowerTests
{
    private readonly PlayerController hero = ArmedHero.Create();
    private readonly QVFollowerController followers;

    public FollowerTests()
    {
        followers = hero.Object.Get<QVFollowerController>() ?? hero.Object.Add<QVFollowerController>();
        GameLoop.Step(0.1);
    }

    /// <summary>Spawns an imp. There is no navigation mesh, so it walks straight to its position.</summary>
    private QVFollowerController.Follower Spawn(MinionData? minion = null)
    {
        var minionObject = SceneObject.Create("Imp");
        minionObject.Add<QVFollower>().minionData = minion ?? new() { attackCooldown = 1, attackRange = 3, moveToTargetSpeed = 8 };
        return followers.Spawnfollower(minionObject, poofOnSpawn: false);
    }

    /// <summary>The expected offsets are relative to the hero, who looks along the z axis.</summary>
    [Theory]
    [InlineData(1, 0, -1, -3.6)]
    [InlineData(2, 0, -4, -3.6)]
    [InlineData(2, 1, 2, -3.6)]
    [InlineData(6, 0, -5.5, -3.6)]
    [InlineData(6, 5, -1, -5.6)]
    public void Followers_stand_in_rows_behind_the_hero(int count, int index, float right, float forward)
    {
        for (int i = 0; i < count; i++)
            Spawn();
        TestInput.Wait(4);
        var offset = followers.followers[index].transform.Position - hero.Transform.Position;
        Assert.InRange(Vector3.Distance(offset.Flat(), new(right, 0, forward)), 0, 0.3f);
    }

    [Fact]
    public void Followers_attack_the_heros_target()
    {
        var enemy = TestGame.AddEnemy(new(0, 0, 5), health: 100000);
        var imp = Spawn();
        imp.power = 100;
        hero.cachedDamage = 50;
        hero.inCombat = true;
        hero.targeter.activeTargets.Add(enemy);
        float before = enemy.HealthLost();
        TestInput.WaitUntil(() => enemy.HealthLost() > before);
        Assert.Equal(enemy, followers.activeTargetForFollowers);
    }

    [Theory]
    [InlineData("DirePackWolf")]
    [InlineData("MinionSkeletonMage")]
    public void Followers_play_the_idle_animation_between_attacks(string key)
    {
        var leader = HeroGround.Enter();
        leader.AttackDisabledByAnActiveTalent = true;
        var minion = leader.followerController.Spawnfollower(Templates.Get(key)!).followerComponent;
        var enemy = TestGame.AddEnemy(leader.Transform.Position + leader.Transform.Forward * 3, 1e9f);
        int attacks = 0;
        minion.OnAttackStart += _ => attacks++;
        TestInput.WaitUntil(() =>
        {
            leader.inCombat = true;
            leader.targeter.activeTargets.Add(enemy);
            return attacks == 2;
        });
        TestInput.Wait(1.5);
        Assert.Equal("Idle", minion.actor!.animator.animatorComponent!.CurrentState().Name);
    }

    /// <summary>If all followers stood in front of the enemy, some couldn't reach it.</summary>
    [Fact]
    public void Followers_surround_their_target()
    {
        var leader = HeroGround.Enter();
        leader.AttackDisabledByAnActiveTalent = true;
        for (int i = 0; i < 5; i++)
            leader.followerController.Spawnfollower(Templates.Get("DirePackBoar")!);
        var forward = leader.Transform.Forward * 3;
        var enemy = TestGame.AddEnemy(leader.Transform.Position + forward, 1e9f);
        for (int frame = 0; frame < 500; frame++)
        {
            leader.inCombat = true;
            leader.targeter.activeTargets.Add(enemy);
            GameLoop.Step(1 / 60.0);
        }
        Assert.InRange(leader.followerController.followers.Count(boar => Vector3.Dot(boar.transform.Position - enemy.Transform.Position, forward) > 0), 2, 4);
    }

    [Fact]
    public void Dragon_summoned_by_a_ring_attacks_the_heros_target()
    {
        var enemy = TestGame.AddEnemy(new(0, 0, 5), health: 1e9f);
        hero.Give("DragonRing", ItemRank.Eternal);
        hero.cachedDamage = 50;
        hero.inCombat = true;
        hero.targeter.activeTargets.Add(enemy);
        TestInput.WaitUntil(() => enemy.HealthLost() > 0);
    }

    [Theory]
    [InlineData(0, 100)]
    [InlineData(50, 150)]
    public void Ally_damage_stat_raises_damage_of_followers(float allyDamage, float expected)
    {
        var enemy = TestGame.AddEnemy(new(0, 0, 5));
        hero.stats.SetStat(Stat.AllyDamage, allyDamage);
        followers.FollowerDealDamage(enemy, 100, "Imp");
        Assert.Equal(expected, enemy.HealthLost(), 0.5f);
    }

    [Fact]
    public void Destroyed_follower_leaves_the_formation()
    {
        int despawned = 0;
        followers.OnFollowerDespawn += () => despawned++;
        var (first, second) = (Spawn(), Spawn());
        first.followerComponent.Object.Destroy();
        TestInput.Wait(0.1);
        Assert.Equal([second], followers.followers);
        followers.DeleteFollower(second);
        Assert.Equal((0, 1), (followers.GetCompanionCount(), despawned));
    }
}
