using System.Numerics;

namespace Game.Tests;

public class TargeterTests
{
    private readonly PlayerController hero = TestGame.StartWithHero();
    private readonly Targeter targeter;
    private readonly List<QVActor> acquired = [];

    public TargeterTests()
    {
        targeter = hero.Object.Add<Targeter>();
        targeter.targetDistance = 100;
        targeter.OnTargetAcquired += acquired.Add;
    }

    private static IEnumerable<TargetCircle> Circles => Scene.FindAll<TargetCircle>();

    [Fact]
    public void Targeter_picks_the_nearest_visible_enemies()
    {
        Enemy far = TestGame.AddEnemy(new(0, 0, 8)), near = TestGame.AddEnemy(new(3, 0, 0)), hidden = TestGame.AddEnemy(new(-2, 0, 0));
        var wall = SceneObject.Create("Wall");
        wall.Layer = Layer.Obstacle;
        wall.Transform.Position = new(-1, 1, 0);
        wall.Add<BoxCollider>().Size = new(0.2f, 4, 2);
        TestInput.Wait(0.1);
        Assert.Equal([near], acquired);
        Assert.Equal(near.Transform.Position.WithY(0.075f), Assert.Single(Circles).Transform.Position);

        wall.Destroy();
        TestInput.Wait(0.1);
        Assert.Equal([near, hidden], acquired);
        targeter.maxTargetCount = 3;
        TestInput.Wait(0.1);
        Assert.Equal([far, near, hidden], targeter.activeTargets.OrderByDescending(t => t.Transform.Position.Z).ThenByDescending(t => t.Transform.Position.X));
        Assert.Equal(3, Circles.Count());

        near.isDead = true;
        hidden.Object.Destroy();
        far.Transform.Position = new(0, 0, 10.1f);
        TestInput.Wait(0.1);
        // The squared hitbox radius (1) is added to the squared range (100), so the targeter reaches 10.05 units.
        Assert.NotEqual([far], targeter.activeTargets);
        far.Transform.Position = new(0, 0, 10.04f);
        TestInput.Wait(0.1);
        Assert.Equal([far], targeter.activeTargets);
        Assert.Equal(0, targeter.timePassedSinceNoTargets);
        far.isDead = true;
        TestInput.Wait(1);
        Assert.InRange(targeter.timePassedSinceNoTargets, 0.9f, 1.1f);
        targeter.maxTargetCount = 0;
        TestInput.Wait(0.1);
        Assert.Equal((0, 0f), (Scene.FindAll<TargetCircle>(includeInactive: true).Count, targeter.timePassedSinceNoTargets));
    }

    [Fact]
    public void Hero_sees_a_small_enemy_in_front_of_a_wall()
    {
        var small = TestGame.AddEnemy(new(0, 0.25f, 3), colliderHeight: 0.5f);
        var wall = SceneObject.Create("Wall");
        wall.Layer = Layer.Obstacle;
        wall.Transform.Position = new(0, 1, 5);
        wall.Add<BoxCollider>().Size = new(4, 4, 0.2f);
        TestInput.Wait(0.1);
        Assert.Equal([small], acquired);
    }

    [Fact]
    public void Equally_near_enemy_does_not_replace_the_target()
    {
        var first = TestGame.AddEnemy(new(0, 0, 5));
        TestInput.Wait(0.1);
        TestGame.AddEnemy(new(0, 0, -5));
        TestInput.Wait(0.1);
        Assert.Equal([first], acquired);
    }
}
