using System.Numerics;

namespace Game;

/// <summary>The object of a projectile. It is reused for later projectiles.</summary>
public sealed class PooledProjectile(SceneObject gameObject)
{
    public SceneObject gameObject { get; } = gameObject;

    /// <summary>
    /// The trail, or null if there is none. When the projectile ends, its trail stays in place to fade, and is attached again for the next flight.
    /// </summary>
    public TrailRenderer? trail { get; } = gameObject.GetInChildren<TrailRenderer>();

    public List<ParticleSystem> particles { get; } = gameObject.GetAllInChildren<ParticleSystem>();

    private readonly List<MeshRenderer> models = gameObject.GetAllInChildren<MeshRenderer>();

    /// <summary>Width in units of the red ring around projectiles in a crowd.</summary>
    private const float BandWidth = 0.07f;

    /// <summary>
    /// Maximum height in units above the ground at which the warning ring is visible. Higher projectiles can't hit the hero, and those that fly in an arc have
    /// a danger zone where they land.
    /// </summary>
    private const float MaxRingHeight = 2.6f;

    /// <summary>How many units a projectile can be below the surface of a slope before its warning ring is hidden.</summary>
    private const float MaxRingDepth = 1;

    /// <summary>Opacity of the warning ring if there are few enemies, and in the densest crowd.</summary>
    private const float RingAlpha = 0.9f, CrowdedRingAlpha = 0.35f;

    /// <summary>Warning ring on the ground below the projectile. Null if the projectile can't hit the hero.</summary>
    private GroundShape? ring;

    private bool isDangerous;

    /// <summary>
    /// Sets whether the projectile can hit the hero. This can change with each flight, because the hero and his enemies may use the same template.
    /// </summary>
    public void SetDangerous(bool value)
    {
        SetRing(value ? WarningMark.CrowdStrength : 0);
        if (isDangerous == value)
            return;
        isDangerous = value;
        foreach (var system in particles)
            system.SortingOrder += isDangerous ? ParticleSystem.OverWarnings : -ParticleSystem.OverWarnings;
        if (isDangerous)
            ring = ST.ContentManager.InstantiatePrefabNonAsync("FoeShotRing", gameObject.Transform.Position, parent: gameObject.Transform)?.Get<GroundShape>();
        else
            ring.OrNull()?.Object.Destroy();
    }

    /// <summary>
    /// Draws a red ring around the projectile, inside its dark outline. In a crowd, it tells projectiles of all elements apart from the hero's own effects.
    /// </summary>
    /// <param name="strength">Share (0 to 1) of the ring's full width.</param>
    private void SetRing(float strength)
    {
        foreach (var system in particles)
            if (system is { IsLocal: true, Ink: not null })
                (system.Band, system.BandWidth) = (WarningMark.Danger, strength * BandWidth);
        foreach (var model in models)
            model.Mark = WarningMark.Danger.WithAlpha(strength);
    }

    /// <summary>Moves the warning ring to the ground below the projectile.</summary>
    /// <param name="floor">Height of the target's feet, which is used where there is no terrain.</param>
    public void KeepRingOnGround(float floor)
    {
        if (!ring.Alive())
            return;
        var position = gameObject.Transform.Position;
        float ground = Terrain.HeightAt(position with { Y = floor });
        // Hide the ring if the projectile has flown into a cliff. Otherwise the ring would climb it.
        ring.Object.Active = position.Y - ground is > -MaxRingDepth and < MaxRingHeight;
        // Where many enemies shoot, the rings must leave the danger zones of stronger attacks visible.
        ring.Alpha = float.Lerp(RingAlpha, CrowdedRingAlpha, CameraRig.Crowding);
        ring.Transform.Position = position with { Y = ground };
    }

    private bool HasOwnTrail => trail.Alive() && !ReferenceEquals(trail.Object, gameObject);

    public void SetTrail(bool emits)
    {
        if (trail.Alive())
            trail.Emits = emits;
    }

    /// <summary>Leaves the trail behind in the world.</summary>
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

/// <summary>The unused projectiles of one template.</summary>
public sealed class ProjectilePool(SceneObject projectilePrefab)
{
    /// <summary>Unused projectiles are destroyed when their pool hasn't been used for at least this many seconds.</summary>
    private const float PoolInactiveThreshold = 300;

    private readonly Queue<PooledProjectile> availableProjectiles = new();
    private float timeSinceLastUsed;

    public PooledProjectile Get()
    {
        timeSinceLastUsed = 0;
        while (availableProjectiles.TryDequeue(out var idle))
        {
            // The object may have been destroyed together with its scene.
            if (!idle.gameObject.Alive())
                continue;
            idle.AttachTrail();
            foreach (var system in idle.particles)
                system.StopAndClear(withChildren: false);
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
