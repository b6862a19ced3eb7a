using System.Numerics;

namespace Game;

/// <summary>A projectile in flight or in an orbit.</summary>
public sealed class ZavikProjectile
{
    public PooledProjectile pooledProjectile = null!;
    public Vector3 startPosition;
    public Vector3 targetPosition;

    /// <summary>Seconds since the launch: game time in an orbit, otherwise flight time. A double, because projectiles can orbit the hero for days.</summary>
    public double timeSinceStarted;

    public ProjectileOrder order;
    public OrbitOrder orbitOrder;
    public bool isOrbitProjectile;

    /// <summary>Whether the projectile ends with the next update.</summary>
    public bool markedForDeletion;

    /// <summary>Whether the projectile ends without hitting anything.</summary>
    public bool isCanceled;
}
