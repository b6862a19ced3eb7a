using System.Numerics;

namespace Game;

/// <summary>Launches, moves and ends projectiles, including those that orbit an actor.</summary>
public partial class ProjectileManager : Component
{
    private const float UpdateInterval = 0.0225f;

    /// <summary>Seconds until the object of an ended projectile can be used again. During this time, its trail fades.</summary>
    private const float ReturnDelay = 1.5f;

    private const float AppearSeconds = 0.25f;
    private const float MaxAppearDelay = 0.2f;
    private const float DisappearSeconds = 0.2f;

    private readonly List<ZavikProjectile> activeProjectiles = [];
    private readonly List<ZavikProjectile> activeOrbitProjectiles = [];
    private readonly Dictionary<SceneObject, ProjectilePool> projectilePools = [];
    private readonly Queue<(double Due, ProjectilePool Pool, PooledProjectile Projectile)> returning = new();
    private double nextUpdateTime;

    /// <summary>Seconds of flight time since the last update.</summary>
    private float flown;

    /// <summary>All projectiles in flight, including those in an orbit.</summary>
    internal IEnumerable<ZavikProjectile> ActiveProjectiles => activeProjectiles.Concat(activeOrbitProjectiles);

    private static Transform? World => ST.WorldManager.OrNull()?.Transform;

    protected override void Created() => RootManager.projectileManager = this;

    protected override void Frame()
    {
        RunOrbitProjectiles();
        while (returning.TryPeek(out var next) && Time.Now >= next.Due)
        {
            returning.Dequeue();
            if (next.Projectile.gameObject.Alive())
                next.Pool.Return(next.Projectile);
        }
        flown += Time.Step * Pace;
        if (Time.Now < nextUpdateTime)
            return;
        // Divide a long frame into several steps. Otherwise projectiles could fly through actors.
        int steps = Math.Max(1, (int)MathF.Round(flown / Time.FixedStep));
        for (int i = 0; i < steps; i++)
            RunGuidedProjectiles(flown / steps);
        flown = 0;
        foreach (var pool in projectilePools.Values)
            pool.CleanupCheck();
        nextUpdateTime = Time.Now + UpdateInterval;
    }

    /// <summary>Launches a projectile. Does nothing if the caster, the receiver or the template is missing.</summary>
    public void AddGuidedProjectile(ProjectileOrder projectileOrder)
    {
        var (caster, receiver) = projectileOrder.actors;
        if (!caster.Alive() || !receiver.Alive())
            return;
        var direction = (receiver.Transform.Position - caster.Transform.Position).Unit();
        var facing = Rotations.Look(direction == Vector3.Zero ? Vector3.UnitZ : direction);
        if (GetPooledProjectile(
            projectileOrder.projectilePrefab, projectileOrder.projectileSpawnPosition, facing, projectileOrder.animatedAppear) is not { } pooled)
            return;
        // Traps use their victim as the caster.
        pooled.SetDangerous(caster.team == CharacterTeam.Enemy || ReferenceEquals(caster, receiver));
        activeProjectiles.Add(new()
        {
            pooledProjectile = pooled,
            startPosition = projectileOrder.projectileSpawnPosition,
            targetPosition = projectileOrder.isGuided ? receiver.centerTransform.Position : projectileOrder.nonGuidedTargetPosition,
            order = projectileOrder,
        });
    }

    /// <summary>Launches a projectile that orbits an actor. Returns null if the template is missing.</summary>
    public ZavikProjectile? AddOrbitProjectile(OrbitOrder order)
    {
        var position = order.bindingActor.Transform.Position;
        if (GetPooledProjectile(order.projectilePrefab, position, Quaternion.Identity, order.animatedAppear) is not { } pooled)
            return null;
        pooled.SetDangerous(order.bindingActor.team == CharacterTeam.Enemy);
        var projectile = new ZavikProjectile
        {
            pooledProjectile = pooled,
            isOrbitProjectile = true,
            startPosition = position + order.bindingOffset,
            orbitOrder = order,
        };
        activeOrbitProjectiles.Add(projectile);
        return projectile;
    }

    /// <summary>Launches several copies of a projectile, spread like a fan.</summary>
    /// <param name="arcDegree">Degrees between the first and the last projectile.</param>
    /// <param name="offsetFromCenter">Distance from the center at which the projectiles start.</param>
    public void SpawnRadialProjectile(
        int projectileCount, float angleOffset, float arcDegree, ProjectileOrder order, float distance, float offsetFromCenter, Vector3 centerPosition,
        Vector3 upOffset, Vector3 casterDirection)
    {
        foreach (var (start, end) in GetRadialProjectilePositions(
            projectileCount, angleOffset, arcDegree, distance, offsetFromCenter, centerPosition, upOffset, casterDirection))
            AddGuidedProjectile(order with { projectileSpawnPosition = start, nonGuidedTargetPosition = end });
    }

    /// <summary>Returns the start and end position of each projectile in a fan.</summary>
    public List<(Vector3 start, Vector3 end)> GetRadialProjectilePositions(
        int projectileCount, float angleOffset, float arcDegree, float distance, float offsetFromCenter, Vector3 centerPosition, Vector3 upOffset,
        Vector3 casterDirection)
    {
        var rays = new List<(Vector3, Vector3)>();
        var forward = Rotations.Look(casterDirection);
        float step = projectileCount > 1 ? arcDegree / (projectileCount - 1) : 0;
        for (int i = 0; i < projectileCount; i++)
        {
            var direction = Vector3.Transform(Vector3.UnitZ, forward * Rotations.FromEuler(0, step * (i - (projectileCount - 1) / 2f) + angleOffset, 0));
            var start = centerPosition + direction * offsetFromCenter + upOffset;
            rays.Add((start, start + direction * distance));
        }
        return rays;
    }

    /// <summary>Ends the projectiles of a team that are inside a rotated box. Their hit actions are still called.</summary>
    /// <param name="bounds">Size of the box.</param>
    public void EndProjectilesInBounds(Vector3 center, Vector3 bounds, Quaternion rotation, CharacterTeam casterTeam)
    {
        var back = Quaternion.Inverse(rotation);
        foreach (var projectile in activeProjectiles)
        {
            if (projectile.order.actors.caster.team != casterTeam || !projectile.pooledProjectile.gameObject.Alive())
                continue;
            var position = Vector3.Abs(Vector3.Transform(projectile.pooledProjectile.gameObject.Transform.Position - center, back));
            if (position.X <= bounds.X / 2 && position.Y <= bounds.Y / 2 && position.Z <= bounds.Z / 2)
                projectile.markedForDeletion = true;
        }
    }

    /// <summary>Removes the projectiles of an actor, without calling their hit actions.</summary>
    public void KillProjectilesCastFrom(QVActor actor)
    {
        foreach (var projectile in activeProjectiles)
        {
            if (!ReferenceEquals(projectile.order.actors.caster, actor))
                continue;
            projectile.order.actionOnHit = null;
            projectile.order.scatterCount = 0;
            projectile.markedForDeletion = projectile.isCanceled = true;
        }
    }

    public bool HasProjectilesCastFrom(QVActor actor)
    {
        foreach (var projectile in activeProjectiles)
            if (ReferenceEquals(projectile.order.actors.caster, actor))
                return true;
        return false;
    }

    public void KillOrbitsCastFrom(QVActor actor)
    {
        foreach (var projectile in activeOrbitProjectiles)
            projectile.markedForDeletion |= ReferenceEquals(projectile.orbitOrder.bindingActor, actor);
    }

    public void KillOrbitsWithTag(string tag)
    {
        foreach (var projectile in activeOrbitProjectiles)
            projectile.markedForDeletion |= projectile.orbitOrder.tag == tag;
    }

    private PooledProjectile? GetPooledProjectile(SceneObject? template, Vector3 position, Quaternion rotation, bool appears)
    {
        if (!template.Alive())
            return null;
        if (!projectilePools.TryGetValue(template, out var pool))
            projectilePools[template] = pool = new(template);
        var projectile = pool.Get();
        // Otherwise the trail would start here instead of at the first position in flight.
        projectile.SetTrail(false);
        var transform = projectile.gameObject.Transform;
        transform.Position = position;
        transform.Rotation = rotation;
        foreach (var system in projectile.particles)
            system.Play(withChildren: false);
        projectile.gameObject.Active = true;
        if (appears)
        {
            // The object may still be growing if it was used a moment ago.
            Tweens.Finish(transform);
            transform.TweenScale(transform.LocalScale, AppearSeconds).From(Vector3.Zero).Delay(Rng.Between(0, MaxAppearDelay));
        }
        return projectile;
    }

    private void DeadProjectile(ZavikProjectile projectile)
    {
        var pooled = projectile.pooledProjectile;
        if (pooled.gameObject.Alive())
        {
            pooled.DetachTrail(World);
            if (projectile.isOrbitProjectile)
                pooled.gameObject.Get<TouchTriggerer>()?.Reset();
            var template = projectile.isOrbitProjectile ? projectile.orbitOrder.projectilePrefab : projectile.order.projectilePrefab;
            returning.Enqueue((Time.Now + ReturnDelay, projectilePools[template!], pooled));
            if (projectile.isOrbitProjectile || projectile.isCanceled)
                Shrink(pooled);
            else
                pooled.gameObject.Active = false;
        }
        (projectile.isOrbitProjectile ? activeOrbitProjectiles : activeProjectiles).Remove(projectile);
    }

    /// <summary>Hides a projectile that disappears without hitting anything.</summary>
    private static void Shrink(PooledProjectile pooled)
    {
        var transform = pooled.gameObject.Transform;
        Tweens.Finish(transform);
        var size = transform.LocalScale;
        foreach (var system in pooled.particles)
            system.StopEmitting();
        transform.TweenScale(0, DisappearSeconds).OnEnd(() =>
        {
            pooled.gameObject.Active = false;
            transform.LocalScale = size;
        });
    }
}
