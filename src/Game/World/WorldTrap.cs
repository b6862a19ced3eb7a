using System.Numerics;

namespace Game;

/// <summary>Something built to hurt the hero. A <see cref="TrapController"/> fires it.</summary>
public abstract partial class WorldTrap : Component
{
    private const float HitRadiusSquared = 2;
    private const float HitLife = 2;

    /// <summary>Percent of his full health that it costs; 0 kills.</summary>
    public float damagePercent;

    protected static PlayerController? Hero => ST.Hero;

    /// <summary>Fires once.</summary>
    public abstract void Executed();

    /// <summary>For content: fires once.</summary>
    public void Execute() => Executed();

    protected void Hurt(PlayerController hero)
    {
        if (damagePercent > 0)
            hero.TakeDamage(damagePercent / 100 * hero.stats.GetActualStatCapped(Stat.MaxHp), ignoreArmor: true);
        else
            hero.EnvironmentalDeath("Trap");
    }

    /// <summary>Where a shot of the trap ends.</summary>
    public void TrapOnHit(ProjectileActors projectileActors, Vector3 vector3, SceneObject? hitPrefab)
    {
        if (!ST.GameplayManager.IsInGame())
            return;
        if (projectileActors.receiver is PlayerController { isDead: false } hero && Vector3.DistanceSquared(hero.center.Position, vector3) < HitRadiusSquared)
            Hurt(hero);
        ShowHit(hitPrefab, vector3);
    }

    protected static void ShowHit(SceneObject? hit, Vector3 place)
    {
        if (hit.Alive())
            ST.GameplayManager.ShowVfx(hit, place, Quaternion.Identity, HitLife);
    }
}
