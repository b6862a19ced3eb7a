using System.Numerics;

namespace Game;

/// <summary>Base class of weapons that hit all enemies in an area in front of the owner.</summary>
public abstract class QVMeleeWeapon : QVWeapon
{
    private const float HitVfxSeconds = 1.15f;

    /// <summary>Size of the hit effect if only one enemy is hit.</summary>
    private const float SingleHitVfxSize = 1.15f;

    /// <summary>The trail behind the blade.</summary>
    public SceneObject? slashVfx;

    /// <summary>Shown on each enemy that is hit.</summary>
    public SceneObject? hitVfx;

    protected Vector3 OwnerPosition => owner.Transform.Position;

    /// <summary>Returns the radius of an attack, which grows with the owner's range.</summary>
    protected float SweepRadius(float factor) => factor * MathF.Sqrt(owner.targeter.targetDistance);

    /// <summary>Hits all enemies within a sphere. Returns whether there were any.</summary>
    protected bool Sweep(Vector3 center, float radius)
    {
        var hitEnemies = ST.GameplayManager.GetEnemiesInArea(center, radius);
        foreach (var enemy in hitEnemies)
        {
            DealDamage(enemy);
            ShowHit(enemy, hitEnemies.Count);
        }
        return hitEnemies.Count > 0;
    }

    /// <param name="hitCount">Number of enemies hit by the same attack. The more there are, the smaller the visual effect on each of them.</param>
    protected void ShowHit(QVActor enemy, int hitCount = 1)
    {
        if (hitVfx is null)
            return;
        var position = enemy.center.Position + Vector3.UnitY;
        var direction = (enemy.Transform.Position - OwnerPosition).Flat();
        ST.GameplayManager.ShowVfx(hitVfx, position, direction == Vector3.Zero ? Quaternion.Identity : Rotations.Look(direction), HitVfxSeconds,
            MathF.Max(0.55f, SingleHitVfxSize / MathF.Pow(hitCount, 0.35f)) * GameplayManager.HitVfxSize(hitCount));
    }

    /// <param name="isMirrored">Whether the swing goes in the opposite direction.</param>
    protected void Slash(Vector3 position, Quaternion rotation, float seconds, bool isMirrored = false)
    {
        if (slashVfx is null)
            return;
        var slash = ST.GameplayManager.ShowVfx(slashVfx, position, rotation, seconds);
        if (isMirrored)
            slash.LocalScale *= new Vector3(-1, 1, 1);
    }
}
