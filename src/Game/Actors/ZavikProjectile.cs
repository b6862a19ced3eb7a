using System.Numerics;

namespace Game;

/// <summary>A projectile in flight or a body in orbit.</summary>
public sealed class ZavikProjectile
{
    public PooledProjectile pooledProjectile = null!;
    public Vector3 startPosition;
    public Vector3 targetPosition;

    /// <summary>Seconds of flight. What circles the hero does so for days.</summary>
    public double timeSinceStarted;

    public ProjectileOrder order;
    public OrbitOrder orbitOrder;
    public bool isOrbitProjectile;

    /// <summary>Ends at the next tick.</summary>
    public bool markedForDeletion;
}
