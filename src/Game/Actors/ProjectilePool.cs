using System.Numerics;

namespace Game;

/// <summary>A projectile's object, used again and again.</summary>
public sealed class PooledProjectile(SceneObject gameObject)
{
    public SceneObject gameObject { get; } = gameObject;

    /// <summary>It fades where the projectile has ended and comes back for the next flight.</summary>
    public TrailRenderer? trail { get; } = gameObject.GetInChildren<TrailRenderer>();

    public List<ParticleSystem> particles { get; } = gameObject.GetAllInChildren<ParticleSystem>();

    /// <summary>Higher up nothing can strike the hero, and where a lob lands has its own mark.</summary>
    private const float LowEnough = 2.6f;

    /// <summary>So deep a shot dips into a slope over which it flies.</summary>
    private const float Dip = 1;

    /// <summary>On the ground below it, while it comes for the hero.</summary>
    private SceneObject? ring;

    private bool isDangerous;

    /// <summary>Own shots and those of foes can share a template.</summary>
    public void SetDangerous(bool value)
    {
        if (isDangerous == value)
            return;
        isDangerous = value;
        foreach (var system in particles)
            system.SortingOrder += isDangerous ? ParticleSystem.OverWarnings : -ParticleSystem.OverWarnings;
        if (isDangerous)
            ring = ST.ContentManager.InstantiatePrefabNonAsync("FoeShotRing", gameObject.Transform.Position, parent: gameObject.Transform);
        else
            ring.OrNull()?.Destroy();
    }

    /// <param name="floor">The height of those it is meant for, where there is no land.</param>
    public void KeepRingOnGround(float floor)
    {
        if (!ring.Alive())
            return;
        var place = gameObject.Transform.Position;
        float ground = Terrain.HeightAt(place with { Y = floor });
        // It would climb a cliff with a shot that flies on inside.
        ring.Active = place.Y - ground is > -Dip and < LowEnough;
        ring.Transform.Position = place with { Y = ground };
    }

    private bool HasOwnTrail => trail.Alive() && !ReferenceEquals(trail.Object, gameObject);

    public void SetTrail(bool emits)
    {
        if (trail.Alive())
            trail.Emits = emits;
    }

    /// <summary>Leaves the trail in the world.</summary>
    public void DetachTrail(Transform? world)
    {
        SetTrail(false);
        if (HasOwnTrail)
            trail!.Transform.SetParent(world);
    }

    public void AttachTrail()
    {
        SetTrail(false);
        if (!HasOwnTrail || ReferenceEquals(trail!.Transform.Parent, gameObject.Transform))
            return;
        trail.Transform.SetParent(gameObject.Transform);
        trail.Transform.LocalPosition = Vector3.Zero;
    }

    public void Destroy()
    {
        if (HasOwnTrail)
            trail!.Object.Destroy();
        gameObject.Destroy();
    }
}

/// <summary>The idle projectiles of one template.</summary>
public sealed class ProjectilePool(SceneObject projectilePrefab)
{
    /// <summary>Seconds without use after which idle projectiles go.</summary>
    private const float PoolInactiveThreshold = 300;

    private readonly Queue<PooledProjectile> availableProjectiles = new();
    private float timeSinceLastUsed;

    public PooledProjectile Get()
    {
        timeSinceLastUsed = 0;
        while (availableProjectiles.TryDequeue(out var idle))
        {
            // A scene may have gone with it.
            if (!idle.gameObject.Alive())
                continue;
            idle.AttachTrail();
            foreach (var system in idle.particles)
                system.StopAndClear(false);
            return idle;
        }
        return new(projectilePrefab.Instantiate(ST.WorldManager.OrNull()?.Transform));
    }

    public void Return(PooledProjectile projectile) => availableProjectiles.Enqueue(projectile);

    public void CleanupCheck()
    {
        timeSinceLastUsed += Time.Step;
        if (timeSinceLastUsed < PoolInactiveThreshold)
            return;
        timeSinceLastUsed = 0;
        while (availableProjectiles.TryDequeue(out var idle))
            idle.Destroy();
    }
}
