using System.Numerics;

namespace Game;

/// <summary>Base class of traps. A <see cref="TrapController"/> triggers them.</summary>
public abstract class WorldTrap : Component
{
    private const float HitRadiusSquared = 2;
    private const float HitSeconds = 2;

    /// <summary>Damage as a percentage of the hero's maximum health. 0 kills him.</summary>
    public float damagePercent;

    protected static PlayerController? Hero => ST.Hero;

    /// <summary>Triggers the trap once.</summary>
    public abstract void Executed();

    /// <summary>Triggers the trap once. Can be called by content.</summary>
    public void Execute() => Executed();

    protected void Hurt(PlayerController hero)
    {
        if (damagePercent > 0)
            hero.TakeDamage(damagePercent / 100 * hero.stats.GetActualStatCapped(Stat.MaxHp), ignoreArmor: true);
        else
            hero.EnvironmentalDeath("Trap");
    }

    /// <summary>Called when a projectile of the trap ends. Damages the hero if he is close to that position.</summary>
    public void TrapOnHit(ProjectileActors projectileActors, Vector3 vector3, SceneObject? hitPrefab)
    {
        if (!ST.GameplayManager.IsInGame())
            return;
        if (projectileActors.receiver is PlayerController { isDead: false } hero && Vector3.DistanceSquared(hero.center.Position, vector3) < HitRadiusSquared)
            Hurt(hero);
        ShowHit(hitPrefab, vector3);
    }

    protected static void ShowHit(SceneObject? hit, Vector3 position)
    {
        if (hit.Alive())
            ST.GameplayManager.ShowVfx(hit, position, Quaternion.Identity, HitSeconds);
    }
}
