using System.Numerics;

namespace Game;

/// <summary>A weapon that shoots.</summary>
[NotBuilt]
public partial class QVRangedWeapon : QVWeapon
{
    /// <summary>Where projectiles start.</summary>
    public Transform projectileInstantiatePoint = null!;

    /// <summary>Also shown in the hand before the shot.</summary>
    public SceneObject? projectilePrefab;

    public ParticleSystem? onFireVfx;
    public SceneObject? onHitVfx;

    /// <summary>The weapon deals its damage another way.</summary>
    public bool onDefaultGuidedAttackDamageDealDisabled;

    /// <summary>The order of the last shot.</summary>
    [NotAuthored] public ProjectileOrder cachedProjectileOrder;

    [NotBuilt]
    public void AddGuidedProjectile(
        QVActor target, float travelSpeed, float arcHeight, float sideArcHeight, bool isGuided, float sideArcSlytheryFreq, float sideArcSlytheryAmp,
        ZavikEase ease, float easeMagnitude, bool updateCacheOrder) =>
        NotBuilt.Report();

    /// <summary>One plain projectile at every target.</summary>
    [NotBuilt]
    public void DefaultRangedAttack() => NotBuilt.Report();

    [NotBuilt]
    protected virtual void ProjectileOnHit(ProjectileActors actors, Vector3 hitPosition) => NotBuilt.Report();
}
