using System.Numerics;

namespace Game;

/// <summary>A projectile's object, used again and again.</summary>
public sealed class PooledProjectile(SceneObject gameObject)
{
    public SceneObject gameObject { get; } = gameObject;
}

/// <summary>A projectile in flight or a body in orbit.</summary>
public sealed class ZavikProjectile
{
    public PooledProjectile pooledProjectile = null!;
    public Vector3 startPosition;
    public Vector3 targetPosition;
    public float timeSinceStarted;
    public ProjectileOrder order;
    public OrbitOrder orbitOrder;
    public bool isOrbitProjectile;
    public bool markedForDeletion;
}
