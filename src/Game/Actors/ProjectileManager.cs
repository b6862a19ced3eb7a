using System.Numerics;

namespace Game;

/// <summary>Launches, moves and ends all projectiles and orbiting bodies in one loop.</summary>
public partial class ProjectileManager : Component
{
    protected override void Created() => RootManager.projectileManager = this;

    /// <summary>Launches one projectile, guided or not.</summary>
    [NotBuilt]
    public void AddGuidedProjectile(ProjectileOrder projectileOrder) => NotBuilt.Report();

    /// <summary>Starts an orbiting body; null without a template.</summary>
    [NotBuilt]
    public ZavikProjectile? AddOrbitProjectile(OrbitOrder order)
    {
        NotBuilt.Report();
        return null;
    }

    /// <summary>Launches a fan of copies of one order.</summary>
    [NotBuilt]
    public void SpawnRadialProjectile(
        int projectileCount, float angleOffset, float arcDegree, ProjectileOrder order, float distance, float offsetFromCenter, Vector3 centerPosition,
        Vector3 upOffset, Vector3 casterDirection) => NotBuilt.Report();

    /// <summary>Start and end of each ray of a fan.</summary>
    [NotBuilt]
    public List<(Vector3 start, Vector3 end)> GetRadialProjectilePositions(
        int projectileCount, float angleOffset, float arcDegree, float distance, float offsetFromCenter, Vector3 centerPosition, Vector3 upOffset,
        Vector3 casterDirection)
    {
        NotBuilt.Report();
        return [];
    }

    /// <summary>Ends the projectiles of a team in a turned box; their hits still happen.</summary>
    [NotBuilt]
    public void EndProjectilesInBounds(Vector3 center, Vector3 bounds, Quaternion rotation, CharacterTeam casterTeam) => NotBuilt.Report();

    /// <summary>Lets an actor's projectiles vanish without effect.</summary>
    [NotBuilt]
    public void KillProjectilesCastFrom(QVActor actor) => NotBuilt.Report();

    [NotBuilt]
    public void KillOrbitsCastFrom(QVActor actor) => NotBuilt.Report();

    [NotBuilt]
    public void KillOrbitsWithTag(string tag) => NotBuilt.Report();
}
