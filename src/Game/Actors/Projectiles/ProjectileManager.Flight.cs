using System.Numerics;

namespace Game;

public partial class ProjectileManager
{
    /// <summary>Units that a projectile flies per second of flight time at a travel speed of 1.</summary>
    private const float UnitsPerSpeed = 2.5f;

    /// <summary>
    /// Seconds of flight time per second of game time. At any frame rate, projectiles advance by one physics step every thirtieth of a second.
    /// </summary>
    private const float Pace = Time.FixedStep * 30;

    private const float RicochetRange = 85;

    // Fractions (0 to 1) of the distance: `Arrived` ends the flight, `Turned` is where the projectile stops turning, and its trail is visible from `TrailFrom`
    // to `TrailTo`.
    private const float Arrived = 0.95f;
    private const float Turned = 0.975f;
    private const float TrailFrom = 0.075f;
    private const float TrailTo = 0.9f;

    /// <summary>Returns the seconds that a projectile needs at constant speed. Used for danger zones, which show when it will land.</summary>
    /// <param name="touch">Distance from the destination at which the projectile already hits actors who are standing there.</param>
    public static float SecondsOfFlight(Vector3 from, Vector3 to, float travelSpeed, float touch = 0)
    {
        float distance = Vector3.Distance(from, to);
        return Math.Clamp(distance - touch, 0, Arrived * distance) / (travelSpeed * UnitsPerSpeed * Pace);
    }

    private void RunGuidedProjectiles(float seconds)
    {
        // Iterate backward, because projectiles that end are removed from the list, and new ones are added at its end.
        for (int i = activeProjectiles.Count - 1; i >= 0; i--)
            Advance(activeProjectiles[i], seconds);
    }

    private void Advance(ZavikProjectile projectile, float seconds)
    {
        var body = projectile.pooledProjectile.gameObject;
        if (!body.Alive())
        {
            Log.Error($"A projectile of the template {projectile.order.projectilePrefab?.Name} was destroyed during its flight.");
            activeProjectiles.Remove(projectile);
            return;
        }
        var position = body.Transform.Position;
        if (projectile.markedForDeletion)
        {
            projectile.markedForDeletion = false;
            ProjectileEnd(projectile, position, ignoreRicochet: true);
            return;
        }
        ref var order = ref projectile.order;
        var (caster, receiver) = order.actors;
        bool isReceiverThere = receiver.Alive();
        if (order.isGuided && isReceiverThere)
            projectile.targetPosition = order.useTransformPositionForTargetPos
                ? receiver.Transform.Position + order.useTransformPositionForTargetPosOffset
                : receiver.centerTransform.Position;
        projectile.timeSinceStarted += seconds;
        if (order.isGuided && order.lifeTime > 0 && projectile.timeSinceStarted > order.lifeTime)
        {
            ProjectileEnd(projectile, position, ignoreRicochet: true);
            return;
        }

        var target = projectile.targetPosition;
        float progress = (float)projectile.timeSinceStarted / (Vector3.Distance(projectile.startPosition, target) / (order.travelSpeed * UnitsPerSpeed));
        if (order.easingMagnitude != 1)
            progress = ST.ApplyEasing(order.easing, progress, order.easingMagnitude);
        var next = PositionAt(projectile, progress);
        if (float.IsNaN(next.X + next.Y + next.Z))
        {
            ProjectileEnd(projectile, position, ignoreRicochet: true);
            return;
        }
        body.Transform.Position = next;
        if (progress < Turned && Vector3.DistanceSquared(next, position) > 0.0001f)
            body.Transform.Rotation = Rotations.Look(next - position);
        projectile.pooledProjectile.KeepRingOnGround((isReceiverThere ? receiver.Transform.Position : target).Y);
        projectile.pooledProjectile.SetTrail(progress is > TrailFrom and < TrailTo);

        if (!caster.Alive() || caster.IsDead)
        {
            ProjectileEnd(projectile, next, ignoreRicochet: true);
            return;
        }
        var aim = isReceiverThere ? receiver.centerTransform.Position : target;
        if (Vector3.DistanceSquared(next, aim) < MathF.Max(order.projectileHitRadiusSqr, 1))
            ProjectileEnd(projectile, order.isGuided ? target : next, ignoreRicochet: !order.isGuided);
        else if (progress is >= Arrived or < 0)
            ProjectileEnd(projectile, target);
    }

    private static Vector3 PositionAt(ZavikProjectile projectile, float progress)
    {
        ref var order = ref projectile.order;
        var toTarget = projectile.targetPosition - projectile.startPosition;
        var position = projectile.startPosition + toTarget * Maths.Clamp01(progress);
        float arc = MathF.Sin(progress * MathF.PI);
        if (order.arcHeight != 0)
            position.Y += arc * order.arcHeight;
        if (order.sideArcHeight == 0 && order.sineAmplitude == 0)
            return position;
        var right = Vector3.Cross(Vector3.UnitY, toTarget.Unit()).Unit();
        if (order.sideArcHeight != 0)
            position += right * (arc * order.sideArcHeight);
        if (order.sineAmplitude != 0)
            position -= right * (MathF.Sin((float)projectile.timeSinceStarted * order.sineFrequency * MathF.Tau) * order.sineAmplitude);
        return position;
    }

    private void ProjectileEnd(ZavikProjectile projectile, Vector3 position, bool ignoreRicochet = false)
    {
        ref var order = ref projectile.order;
        try
        {
            order.actionOnHit?.Invoke(order.actors, position);
        }
        catch (Exception e)
        {
            // Continue, so that this projectile is removed and the others keep flying.
            Log.Exception(e, this);
        }
        if (order.scatterCount > 0)
            ScatterProjectiles(projectile, position);
        else if (!ignoreRicochet && order.ricochet > 0 && order.actors.caster.team == CharacterTeam.Player
            && ST.PickNonObscuredEnemy(position, RicochetRange, exception: order.actors.receiver) is { } next)
            AddGuidedProjectile(new(
                isGuided: true, order.projectilePrefab, position, new(order.actors.caster, next), order.actionOnHit, order.travelSpeed, order.arcHeight,
                order.sideArcHeight, sineFrequency: order.sineFrequency, sineAmplitude: order.sineAmplitude, easing: order.easing,
                easingMagnitude: order.easingMagnitude, ricochet: order.ricochet - 1, projectileHitRadiusSqr: order.projectileHitRadiusSqr));
        DeadProjectile(projectile);
    }

    /// <summary>
    /// Splits a projectile: launches smaller ones, which fly outward from a ring around it. The first one starts on the right side of the old projectile.
    /// </summary>
    private void ScatterProjectiles(ZavikProjectile parent, Vector3 position)
    {
        var order = parent.order;
        if (!order.actors.caster.Alive() || order.actors.caster.IsDead)
            return;
        var right = Rotations.Look(parent.pooledProjectile.gameObject.Transform.Forward) * Rotations.FromEuler(0, 90, 0);
        for (int i = 0; i < order.scatterProjectileCount; i++)
        {
            var offset = order.scatterType == ScatterType.Circular
                ? Vector3.Transform(Vector3.UnitZ * order.scatterStartRadius, right * Rotations.FromEuler(0, 360f / order.scatterProjectileCount * i, 0))
                : Vector3.Zero;
            var start = position + offset;
            AddGuidedProjectile(order with
            {
                isGuided = false,
                projectilePrefab = order.scatterPrefab,
                projectileSpawnPosition = start,
                nonGuidedTargetPosition = (start + offset.Unit() * order.scatterProjectileDistance).WithY(position.Y),
                travelSpeed = order.scatterSpeed,
                scatterCount = order.scatterCount - 1,
                lifeTime = 0,
                animatedAppear = false,
                useTransformPositionForTargetPos = false,
                useTransformPositionForTargetPosOffset = default,
            });
        }
    }
}
