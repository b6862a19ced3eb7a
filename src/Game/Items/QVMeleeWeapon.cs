using System.Numerics;

namespace Game;

/// <summary>A weapon that sweeps through whoever stands before its wielder.</summary>
public abstract class QVMeleeWeapon : QVWeapon
{
    private const float HitVfxLife = 1.15f;

    /// <summary>Light of a hit on a single victim.</summary>
    private const float FullLight = 1.15f;

    /// <summary>The trail of the blade.</summary>
    public SceneObject? slashVfx;

    /// <summary>On everybody who is hit.</summary>
    public SceneObject? hitVfx;

    protected Vector3 OwnerPlace => owner.Transform.Position;

    /// <summary>Farther reach widens the sweep, too.</summary>
    protected float SweepRadius(float factor) => factor * MathF.Sqrt(owner.targeter.targetDistance);

    /// <summary>Hits everybody in the sphere; false when there was nobody.</summary>
    protected bool Sweep(Vector3 center, float radius)
    {
        var struck = ST.GameplayManager.GetEnemiesInArea(center, radius);
        foreach (var enemy in struck)
        {
            DealDamage(enemy);
            ShowHit(enemy, struck.Count);
        }
        return struck.Count > 0;
    }

    /// <param name="victims">One blow has so much light: many victims share it.</param>
    protected void ShowHit(QVActor enemy, int victims = 1)
    {
        if (hitVfx is null)
            return;
        var place = enemy.center.Position + Vector3.UnitY;
        var way = (enemy.Transform.Position - OwnerPlace).Flat();
        ST.GameplayManager.ShowVfx(hitVfx, place, way == Vector3.Zero ? Quaternion.Identity : Rotations.Look(way), HitVfxLife,
            MathF.Max(0.55f, FullLight / MathF.Pow(victims, 0.35f)));
    }

    /// <param name="isMirrored">A blow from the other side.</param>
    protected void Slash(Vector3 place, Quaternion rotation, float life, bool isMirrored = false)
    {
        if (slashVfx is null)
            return;
        var slash = ST.GameplayManager.ShowVfx(slashVfx, place, rotation, life);
        if (isMirrored)
            slash.LocalScale *= new Vector3(-1, 1, 1);
    }
}
