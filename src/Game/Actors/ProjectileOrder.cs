using System.Numerics;

namespace Game;

/// <summary>Who has launched a projectile, and at whom.</summary>
public record struct ProjectileActors(QVActor caster, QVActor receiver);

/// <summary>The launch of a projectile. A value: change your copy as you like.</summary>
public struct ProjectileOrder(
    bool isGuided, SceneObject? projectilePrefab, Vector3 projectileSpawnPosition, ProjectileActors actors, Action<ProjectileActors, Vector3>? actionOnHit,
    float travelSpeed = 25, float arcHeight = 0, float sideArcHeight = 0, Vector3 nonGuidedTargetPosition = default, bool animatedAppear = false,
    float sineFrequency = 0, float sineAmplitude = 0, ZavikEase easing = ZavikEase.Linear, float easingMagnitude = 1, int ricochet = 0,
    ScatterType scatterType = ScatterType.Circular, int scatterCount = 0, int scatterProjectileCount = 0, float scatterStartRadius = 0,
    float scatterProjectileDistance = 0, float projectileHitRadiusSqr = 1, SceneObject? scatterPrefab = null, float scatterSpeed = 25, float lifeTime = 0,
    bool useTransformPositionForTargetPos = false, Vector3 useTransformPositionForTargetPosOffset = default)
{
    /// <summary>Follows the receiver; else it flies to <see cref="nonGuidedTargetPosition"/>.</summary>
    public bool isGuided = isGuided;

    /// <summary>What is shown; also the key of its pool.</summary>
    public SceneObject? projectilePrefab = projectilePrefab;

    public Vector3 projectileSpawnPosition = projectileSpawnPosition;
    public Vector3 nonGuidedTargetPosition = nonGuidedTargetPosition;

    /// <summary>Both must be there at the launch.</summary>
    public ProjectileActors actors = actors;

    /// <summary>Called once at the end, with the place.</summary>
    public Action<ProjectileActors, Vector3>? actionOnHit = actionOnHit;

    /// <summary>The way is covered at 2.5 times this speed.</summary>
    public float travelSpeed = travelSpeed;

    public float arcHeight = arcHeight;
    public float sideArcHeight = sideArcHeight;

    /// <summary>Grows out of nothing.</summary>
    public bool animatedAppear = animatedAppear;

    /// <summary>Wobbles per second, and how far to the side.</summary>
    public float sineFrequency = sineFrequency;

    public float sineAmplitude = sineAmplitude;

    public ZavikEase easing = easing;

    /// <summary>Exactly 1 flies evenly, whatever the easing.</summary>
    public float easingMagnitude = easingMagnitude;

    /// <summary>How many further enemies it jumps to.</summary>
    public int ricochet = ricochet;

    public ScatterType scatterType = scatterType;

    /// <summary>Generations of children still to come.</summary>
    public int scatterCount = scatterCount;

    /// <summary>Children per generation.</summary>
    public int scatterProjectileCount = scatterProjectileCount;

    public float scatterStartRadius = scatterStartRadius;
    public float scatterProjectileDistance = scatterProjectileDistance;

    /// <summary>Squared; less than 1 counts as 1.</summary>
    public float projectileHitRadiusSqr = projectileHitRadiusSqr;

    public SceneObject? scatterPrefab = scatterPrefab;
    public float scatterSpeed = scatterSpeed;

    /// <summary>Seconds after which a guided projectile ends where it is; 0 has no limit.</summary>
    public float lifeTime = lifeTime;

    /// <summary>Goes for the receiver's feet and an offset instead of his centre.</summary>
    public bool useTransformPositionForTargetPos = useTransformPositionForTargetPos;

    public Vector3 useTransformPositionForTargetPosOffset = useTransformPositionForTargetPosOffset;
}

/// <summary>A body that circles around somebody.</summary>
public struct OrbitOrder
{
    public SceneObject? projectilePrefab;
    public float orbitRadius;
    public bool isBackwards;

    /// <summary>Whom the body belongs to and with whom it ends.</summary>
    public QVActor bindingActor;

    public Vector3 bindingOffset;

    /// <summary>The middle of the circle.</summary>
    public Transform bindingTransform;

    /// <summary>Degrees at the start.</summary>
    public float angleOffset;

    public float travelSpeed;
    public bool animatedAppear;

    // Up and down, in radians per second.
    public float sineFrequency;
    public float sineAmplitude;

    // In and out, in radians per second.
    public float sineFrequencySideWay;
    public float sineAmplitudeSideWay;

    /// <summary>Seconds; 0 has no limit.</summary>
    public float lifeTime;

    public ZavikEase easing;
    public float easingMagnitude;

    /// <summary>The group that <see cref="ProjectileManager.KillOrbitsWithTag"/> ends.</summary>
    public string? tag;

    /// <summary>Goes on around a dead owner.</summary>
    public bool ignoreRemovalOnDeath;
}
