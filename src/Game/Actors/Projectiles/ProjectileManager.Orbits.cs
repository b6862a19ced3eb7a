using System.Numerics;

namespace Game;

public partial class ProjectileManager
{
    private const float RadiansPerSpeed = 1.5f;

    private void RunOrbitProjectiles()
    {
        for (int i = activeOrbitProjectiles.Count - 1; i >= 0; i--)
            Circle(activeOrbitProjectiles[i]);
    }

    private void Circle(ZavikProjectile projectile)
    {
        ref var order = ref projectile.orbitOrder;
        if (!projectile.pooledProjectile.gameObject.Alive())
        {
            activeOrbitProjectiles.Remove(projectile);
            return;
        }
        if (projectile.markedForDeletion || IsOver(projectile))
        {
            projectile.markedForDeletion = false;
            DeadProjectile(projectile);
            return;
        }
        double time = projectile.timeSinceStarted;
        float angle = order.angleOffset * MathF.PI / 180 + (float)(time * (order.travelSpeed / order.orbitRadius * RadiansPerSpeed) % Math.Tau);
        var (sin, cos) = MathF.SinCos(order.isBackwards ? -angle : angle);
        var outward = new Vector3(cos, 0, sin);
        var center = order.bindingTransform.Position + order.bindingOffset;
        var position = center + outward * (order.orbitRadius + order.sineAmplitudeSideWay * (float)Math.Sin(time * order.sineFrequencySideWay))
            + Vector3.UnitY * (order.sineAmplitude * (float)Math.Sin(time * order.sineFrequency));
        var transform = projectile.pooledProjectile.gameObject.Transform;
        transform.Position = position;
        if ((center - position).Unit() is var inward && inward != Vector3.Zero)
            transform.Rotation = Rotations.Look(inward);
        projectile.pooledProjectile.KeepRingOnGround(order.bindingActor.Transform.Position.Y);
        // Otherwise the trail would be visible before the projectile itself.
        projectile.pooledProjectile.SetTrail(!order.animatedAppear || time > MaxAppearDelay + AppearSeconds);
    }

    private static bool IsOver(ZavikProjectile projectile)
    {
        ref var order = ref projectile.orbitOrder;
        if (!order.bindingActor.Alive() || !order.ignoreRemovalOnDeath && order.bindingActor.IsDead || !order.bindingTransform.Alive())
            return true;
        projectile.timeSinceStarted += Time.Step;
        return order.lifeTime > 0 && projectile.timeSinceStarted > order.lifeTime;
    }
}
