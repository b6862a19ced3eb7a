namespace Game;

/// <summary>Where an animal comes by, and what it does there.</summary>
public partial class PatrolPoint : Component
{
    public AnimalPatrolPointAnimation animationType;

    /// <summary>For whoever places it; the kind of pause decides.</summary>
    public float waitTime;
}
