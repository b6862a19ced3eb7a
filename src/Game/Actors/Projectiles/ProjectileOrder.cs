using System.Numerics;

namespace Game;

/// <summary>The actor that launched a projectile, and its target.</summary>
public record struct ProjectileActors(QVActor caster, QVActor receiver);

/// <summary>Describes a projectile to be launched. This is a struct, so each copy can be changed without affecting others.</summary>
public struct ProjectileOrder(
    bool isGuided, SceneObject? projectilePrefab, Vector3 projectileSpawnPosition, ProjectileActors actors, Action<ProjectileActors, Vector3>? actionOnHit,
    float travelSpeed = 25, float arcHeight = 0, float sideArcHeight = 0, Vector3 nonGuidedTargetPosition = default, bool animatedAppear = false,
    float sineFrequency = 0, float sineAmplitude = 0, ZavikEase easing = ZavikEase.Linear, float easingMagnitude = 1, int ricochet = 0,
    ScatterType scatterType = ScatterType.Circular, int scatterCount = 0, int scatterProjectileCount = 0, float scatterStartRadius = 0,
    float scatterProjectileDistance = 0, float projectileHitRadiusSqr = 1, SceneObject? scatterPrefab = null, float scatterSpeed = 25, float lifeTime = 0,
    bool useTransformPositionForTargetPos = false, Vector3 useTransformPositionForTargetPosOffset = default)
{
    /// <summary>Whether the projectile follows the receiver. Otherwise it flies to <see cref="nonGuidedTargetPosition"/>.</summary>
    public bool isGuided = isGuided;

    /// <summary>Template of the projectile. Projectiles with the same template share a pool.</summary>
    public SceneObject? projectilePrefab = projectilePrefab;

    public Vector3 projectileSpawnPosition = projectileSpawnPosition;
    public Vector3 nonGuidedTargetPosition = nonGuidedTargetPosition;

    /// <summary>Both actors must exist when the projectile is launched.</summary>
    public ProjectileActors actors = actors;

    /// <summary>
    /// Called once when the projectile ends, even if it hasn't reached its target, but not if it is removed. The second argument is its position.
    /// </summary>
    public Action<ProjectileActors, Vector3>? actionOnHit = actionOnHit;

    /// <summary>Speed of the projectile. 1 is 1.5 units per second.</summary>
    public float travelSpeed = travelSpeed;

    public float arcHeight = arcHeight;
    public float sideArcHeight = sideArcHeight;

    /// <summary>Whether the projectile grows when it appears.</summary>
    public bool animatedAppear = animatedAppear;

    /// <summary>Number of sideways swings per second of flight time.</summary>
    public float sineFrequency = sineFrequency;

    /// <summary>How far the projectile swings to each side, in units.</summary>
    public float sineAmplitude = sineAmplitude;

    public ZavikEase easing = easing;

    /// <summary>Strength of the easing. At exactly 1, there is no easing and the projectile flies at constant speed.</summary>
    public float easingMagnitude = easingMagnitude;

    /// <summary>Number of additional enemies that the projectile jumps to. Only works for the hero's projectiles.</summary>
    public int ricochet = ricochet;

    public ScatterType scatterType = scatterType;

    /// <summary>Number of times that the projectile, and then its pieces, split.</summary>
    public int scatterCount = scatterCount;

    /// <summary>Number of pieces into which each projectile splits.</summary>
    public int scatterProjectileCount = scatterProjectileCount;

    public float scatterStartRadius = scatterStartRadius;
    public float scatterProjectileDistance = scatterProjectileDistance;

    /// <summary>Squared distance from the target at which the projectile hits. Values below 1 count as 1.</summary>
    public float projectileHitRadiusSqr = projectileHitRadiusSqr;

    public SceneObject? scatterPrefab = scatterPrefab;
    public float scatterSpeed = scatterSpeed;

    /// <summary>Seconds of flight time after which a guided projectile ends, even if it hasn't reached its target. 0 for no limit.</summary>
    public float lifeTime = lifeTime;

    /// <summary>Whether to aim at the receiver's feet plus an offset instead of its center.</summary>
    public bool useTransformPositionForTargetPos = useTransformPositionForTargetPos;

    public Vector3 useTransformPositionForTargetPosOffset = useTransformPositionForTargetPosOffset;
}

/// <summary>Describes a projectile that orbits an actor.</summary>
public struct OrbitOrder
{
    public SceneObject? projectilePrefab;
    public float orbitRadius;
    public bool isBackwards;

    /// <summary>Owner of the projectile. The projectile ends when its owner dies, unless <see cref="ignoreRemovalOnDeath"/> is set.</summary>
    public QVActor bindingActor;

    public Vector3 bindingOffset;

    /// <summary>Center of the orbit.</summary>
    public Transform bindingTransform;

    /// <summary>Initial angle in degrees.</summary>
    public float angleOffset;

    public float travelSpeed;
    public bool animatedAppear;

    // Movement up and down: frequency in radians per second, and distance in units.
    public float sineFrequency;
    public float sineAmplitude;

    // Movement toward the center and away from it: frequency in radians per second, and distance in units.
    public float sineFrequencySideWay;
    public float sineAmplitudeSideWay;

    /// <summary>Seconds until the projectile ends, or 0 for no limit.</summary>
    public float lifeTime;

    // Not used by the game.
    public ZavikEase easing;
    public float easingMagnitude;

    /// <summary>Identifies a group of projectiles for <see cref="ProjectileManager.KillOrbitsWithTag"/>.</summary>
    public string? tag;

    /// <summary>Whether the projectile continues after its owner's death.</summary>
    public bool ignoreRemovalOnDeath;
}
