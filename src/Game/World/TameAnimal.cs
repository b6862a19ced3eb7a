using System.Numerics;

namespace Game;

/// <summary>A tame animal on a small round about its place. Whoever needs a round with a shape of its own takes <see cref="AnimalPatrol"/>.</summary>
public sealed class TameAnimal : Component
{
    public AnimalType animalType;
    public float radius = 5;

    /// <summary>It keeps its height instead of the land's: for what swims.</summary>
    public bool swims;

    protected override void Created()
    {
        // A copy of a live one has its round already.
        if (Get<AnimalPatrol>() is not null)
            return;
        AnimalPatrolPointAnimation[] stops = swims
            ? [default]
            : [AnimalPatrolPointAnimation.Eat, AnimalPatrolPointAnimation.Walk, AnimalPatrolPointAnimation.Rest, AnimalPatrolPointAnimation.Idle];
        var round = new List<PatrolPoint>();
        for (int i = 0; i < 5; i++)
        {
            var point = SceneObject.Create("Point", Transform);
            point.Transform.LocalPosition = Vector3.Transform(new(0, 0, radius * (i % 2 == 0 ? 1 : 0.75f)), Rotations.Yaw(i * 72));
            if (!swims)
                point.Add<Grounded>();
            round.Add(point.Add<PatrolPoint>());
            round[^1].animationType = swims ? AnimalPatrolPointAnimation.Walk : stops[i % stops.Length];
        }
        var patrol = Object.Add<AnimalPatrol>();
        (patrol.animalType, patrol.patrolPoints) = (animalType, round);
    }
}
