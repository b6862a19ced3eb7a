using System.Numerics;

namespace Game.Tests;

public class FollowerTests
{
    private readonly PlayerController hero = Armed.Hero();
    private readonly QVFollowerController followers;

    public FollowerTests()
    {
        followers = hero.Object.Get<QVFollowerController>() ?? hero.Object.Add<QVFollowerController>();
        GameLoop.Step(0.1);
    }

    /// <summary>Without ways to find it goes straight to its place.</summary>
    private QVFollowerController.Follower Call(MinionData? minion = null)
    {
        var body = SceneObject.Create("Imp");
        body.Add<QVFollower>().minionData = minion ?? new() { attackCooldown = 1, attackRange = 3, moveToTargetSpeed = 8 };
        return followers.Spawnfollower(body, poofOnSpawn: false);
    }

    /// <summary>Places are told from the hero, who looks along z: to the right, and ahead.</summary>
    [Theory]
    [InlineData(1, 0, -1, -3.6)]
    [InlineData(2, 0, -4, -3.6)]
    [InlineData(2, 1, 2, -3.6)]
    [InlineData(6, 0, -5.5, -3.6)]
    [InlineData(6, 5, -1, -5.6)]
    public void They_stand_in_rows_behind_the_hero(int count, int index, float aside, float ahead)
    {
        for (int i = 0; i < count; i++)
            Call();
        Playing.Run(4);
        var place = followers.followers[index].transform.Position - hero.Transform.Position;
        Assert.InRange(Vector3.Distance(place.Flat(), new(aside, 0, ahead)), 0, 0.3f);
    }

    [Fact]
    public void They_strike_the_heros_enemy_for_him()
    {
        var enemy = Playing.AddEnemy(new(0, 0, 5), health: 100000);
        var imp = Call();
        imp.power = 100;
        hero.cachedDamage = 50;
        hero.inCombat = true;
        hero.targeter.activeTargets.Add(enemy);
        float before = enemy.Lost();
        Playing.RunUntil(() => enemy.Lost() > before);
        Assert.Equal(enemy, followers.activeTargetForFollowers);
    }

    /// <summary>No statue, and nobody who runs on the spot.</summary>
    [Theory]
    [InlineData("DirePackWolf")]
    [InlineData("MinionSkeletonMage")]
    public void Between_two_blows_they_breathe(string key)
    {
        var leader = HeroGround.Enter();
        leader.AttackDisabledByAnActiveTalent = true;
        var minion = leader.followerController.Spawnfollower(Templates.Get(key)!).followerComponent;
        var enemy = Playing.AddEnemy(leader.Transform.Position + leader.Transform.Forward * 3, 1e9f);
        int blows = 0;
        minion.OnAttackStart += _ => blows++;
        Playing.RunUntil(() =>
        {
            leader.inCombat = true;
            leader.targeter.activeTargets.Add(enemy);
            return blows == 2;
        });
        Playing.Run(1.5);
        Assert.Equal("Idle", minion.actor!.animator.animatorComponent!.CurrentState().Name);
    }

    /// <summary>In a heap before it some would never reach it.</summary>
    [Fact]
    public void They_stand_all_around_their_enemy()
    {
        var leader = HeroGround.Enter();
        leader.AttackDisabledByAnActiveTalent = true;
        for (int i = 0; i < 5; i++)
            leader.followerController.Spawnfollower(Templates.Get("DirePackBoar")!);
        var ahead = leader.Transform.Forward * 3;
        var enemy = Playing.AddEnemy(leader.Transform.Position + ahead, 1e9f);
        for (int frame = 0; frame < 500; frame++)
        {
            leader.inCombat = true;
            leader.targeter.activeTargets.Add(enemy);
            GameLoop.Step(1 / 60.0);
        }
        Assert.InRange(leader.followerController.followers.Count(boar => Vector3.Dot(boar.transform.Position - enemy.Transform.Position, ahead) > 0), 2, 4);
    }

    [Fact]
    public void The_small_dragon_of_an_eternal_ring_spits_fire_at_the_heros_enemy()
    {
        var enemy = Playing.AddEnemy(new(0, 0, 5), health: 1e9f);
        hero.Give("DragonRing", ItemRank.Eternal);
        hero.cachedDamage = 50;
        hero.inCombat = true;
        hero.targeter.activeTargets.Add(enemy);
        Playing.RunUntil(() => enemy.Lost() > 0);
    }

    [Theory]
    [InlineData(0, 100)]
    [InlineData(50, 150)]
    public void The_heros_bond_with_his_allies_raises_their_damage(float allyDamage, float expected)
    {
        var enemy = Playing.AddEnemy(new(0, 0, 5));
        hero.stats.SetStat(Stat.AllyDamage, allyDamage);
        followers.FollowerDealDamage(enemy, 100, "Imp");
        Assert.Equal(expected, enemy.Lost(), 0.5f);
    }

    [Fact]
    public void One_that_is_gone_leaves_the_formation()
    {
        int gone = 0;
        followers.OnFollowerDespawn += () => gone++;
        var (first, second) = (Call(), Call());
        first.followerComponent.Object.Destroy();
        Playing.Run(0.1);
        Assert.Equal([second], followers.followers);
        followers.DeleteFollower(second);
        Assert.Equal((0, 1), (followers.GetCompanionCount(), gone));
    }
}
