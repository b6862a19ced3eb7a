using System.Numerics;

namespace Game;

/// <summary>A tame animal that walks around its original position. For other paths, use <see cref="AnimalPatrol"/>.</summary>
public sealed class TameAnimal : Component
{
    public AnimalType animalType;
    public float radius = 5;

    /// <summary>Whether the animal stays at its height instead of on the ground.</summary>
    public bool swims;

    protected override void Created()
    {
        // Copies of an initialized object already have a path.
        if (Get<AnimalPatrol>() is not null)
            return;
        AnimalPatrolPointAnimation[] stops = swims
            ? [default]
            : [AnimalPatrolPointAnimation.Eat, AnimalPatrolPointAnimation.Walk, AnimalPatrolPointAnimation.Rest, AnimalPatrolPointAnimation.Idle];
        var path = new List<PatrolPoint>();
        for (int i = 0; i < 5; i++)
        {
            var point = SceneObject.Create("Point", Transform);
            point.Transform.LocalPosition = Vector3.Transform(new(0, 0, radius * (i % 2 == 0 ? 1 : 0.75f)), Rotations.Yaw(i * 72));
            if (!swims)
                point.Add<Grounded>();
            path.Add(point.Add<PatrolPoint>());
            path[^1].animationType = swims ? AnimalPatrolPointAnimation.Walk : stops[i % stops.Length];
        }
        var patrol = Object.Add<AnimalPatrol>();
        patrol.animalType = animalType;
        patrol.patrolPoints = path;
    }
}
