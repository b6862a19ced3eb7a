namespace Game;

/// <summary>A point on the path of an animal, and what the animal does there.</summary>
public class PatrolPoint : Component
{
    public AnimalPatrolPointAnimation animationType;

    /// <summary>Has no effect. The duration depends on <see cref="animationType"/>.</summary>
    public float waitTime;
}
