using System.Numerics;

namespace Game;

/// <summary>What the attacks of many kinds have in common. Each answers a target only; ask before.</summary>
public partial class Enemy
{
    /// <summary>Set from the wind-up of a leap to its landing.</summary>
    [NotAuthored] public bool isJumping;

    /// <summary>Where the leap lands.</summary>
    [NotAuthored] public Vector3 cachedPos;

    /// <summary>The ground around the enemy, as wide as the present attack strikes.</summary>
    [NotBuilt]
    protected void MarkAround(float castTime) => NotBuilt.Report();

    /// <summary>A strip ahead that turns with the enemy.</summary>
    /// <param name="growing">Reaches its length only at the end.</param>
    /// <param name="angle">Beside the facing, in degrees.</param>
    [NotBuilt]
    protected void MarkAhead(float castTime, float length = 10, float width = 1.25f, bool growing = false, float angle = 0) => NotBuilt.Report();

    /// <summary>Full damage to the target if it stands in the marked circle, with the attack's ground effect.</summary>
    [NotBuilt]
    protected void Burst(float effectScale = 1) => NotBuilt.Report();

    /// <summary>What a projectile of this enemy does where it ends.</summary>
    protected Action<ProjectileActors, Vector3> HitWithin(float sqrHitRadius, SceneObject? hitVfx) =>
        (actors, place) => ProjectileOnHit(actors, place, null, sqrHitRadius, hitVfx);

    /// <summary>Projectiles evenly over an arc around the facing. The order names everything but the flight: caster and target are filled in.</summary>
    /// <param name="direction">None: the facing.</param>
    [NotBuilt]
    protected void FireAround(ProjectileOrder order, int count, float arc, float distance, float offset, Vector3? direction = null) => NotBuilt.Report();

    /// <summary>Crouches toward the walkable place nearest to a wish, marks it and keeps still until <see cref="Leap"/>.</summary>
    [NotBuilt]
    protected void PrepareLeap(Vector3 wish) => NotBuilt.Report();

    /// <summary>Jumps to the marked place; a target within 2.5 units of the landing takes full damage.</summary>
    /// <param name="landed">After the blow, if the enemy can still fight.</param>
    [NotBuilt]
    protected void Leap(SceneObject smashVfx, Action? landed = null) => NotBuilt.Report();
}
