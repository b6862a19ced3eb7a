using System.Numerics;

namespace Game;

/// <summary>Keeps the nearest visible enemies as the actor's targets.</summary>
public partial class Targeter : Component
{
    public TargetingStyle targetingStyle = TargetingStyle.Closest;

    /// <summary>The range, squared.</summary>
    public float targetDistance = 10;

    public int maxTargetCount = 1;

    [NotAuthored] public QVActor owner = null!;

    /// <summary>Others only read it.</summary>
    public readonly HashSet<QVActor> activeTargets = [];

    [NotAuthored] public float timePassedSinceNoTargets;

    /// <summary>The hero has taken a new target.</summary>
    public event Action<QVActor>? OnTargetAcquired;

    /// <summary>None when no target exists.</summary>
    [NotBuilt]
    public Vector3? GetCenterOfTargets()
    {
        NotBuilt.Report();
        return null;
    }
}
