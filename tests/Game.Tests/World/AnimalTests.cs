using System.Numerics;

namespace Game.Tests;

public class AnimalTests
{
    [Fact]
    public void Animal_repeats_its_patrol_and_stops_to_eat()
    {
        TestGame.StartWithHero();
        var patrol = SceneObject.Create("Round").Add<AnimalPatrol>();
        patrol.animalType = AnimalType.Cat;
        foreach (var (position, animation) in new[]
        {
            (new Vector3(20, 0, 20), AnimalPatrolPointAnimation.Walk), (new(24, 0, 20), AnimalPatrolPointAnimation.Eat),
            (new(24, 0, 24), AnimalPatrolPointAnimation.Walk)
        })
        {
            var point = SceneObject.Create("Point", patrol.Transform).Add<PatrolPoint>();
            point.Transform.Position = position;
            point.animationType = animation;
            patrol.patrolPoints.Add(point);
        }

        for (int round = 0; round < 2; round++)
        {
            TestInput.WaitUntil(() => patrol.currentPointIndex == 1);
            var position = patrol.animalInstance!.Transform.Position;
            Assert.InRange(Vector3.Distance(position, new(24, 0, 20)), 0, 0.3f);

            double pause = TestInput.WaitUntil(() => patrol.animalInstance.Transform.Position != position);
            Assert.InRange(pause, 9, 12.1);
            // Afterward, the animal walks on from there.
            Assert.InRange(Vector3.Distance(patrol.animalInstance.Transform.Position, position), 0, 0.3f);
            TestInput.WaitUntil(() => patrol.currentPointIndex == 0);
        }
    }
}
