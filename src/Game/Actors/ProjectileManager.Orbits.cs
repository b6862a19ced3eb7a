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

    private void Circle(ZavikProjectile body)
    {
        ref var order = ref body.orbitOrder;
        if (!body.pooledProjectile.gameObject.Alive())
        {
            activeOrbitProjectiles.Remove(body);
            return;
        }
        if (body.markedForDeletion || IsOver(body))
        {
            body.markedForDeletion = false;
            DeadProjectile(body);
            return;
        }
        double time = body.timeSinceStarted;
        float angle = order.angleOffset * MathF.PI / 180 + (float)(time * (order.travelSpeed / order.orbitRadius * RadiansPerSpeed) % Math.Tau);
        var (sin, cos) = MathF.SinCos(order.isBackwards ? -angle : angle);
        var outward = new Vector3(cos, 0, sin);
        var center = order.bindingTransform.Position + order.bindingOffset;
        var place = center + outward * (order.orbitRadius + order.sineAmplitudeSideWay * (float)Math.Sin(time * order.sineFrequencySideWay))
            + Vector3.UnitY * (order.sineAmplitude * (float)Math.Sin(time * order.sineFrequency));
        var transform = body.pooledProjectile.gameObject.Transform;
        transform.Position = place;
        if ((center - place).Unit() is var inward && inward != Vector3.Zero)
            transform.Rotation = Rotations.Look(inward);
        body.pooledProjectile.KeepRingOnGround(order.bindingActor.Transform.Position.Y);
        body.pooledProjectile.SetTrail(true);
    }

    private static bool IsOver(ZavikProjectile body)
    {
        ref var order = ref body.orbitOrder;
        if (!order.bindingActor.Alive() || !order.ignoreRemovalOnDeath && order.bindingActor.IsDead || !order.bindingTransform.Alive())
            return true;
        body.timeSinceStarted += Time.Step;
        return order.lifeTime > 0 && body.timeSinceStarted > order.lifeTime;
    }
}
