using System.Numerics;

namespace Game;

public class EnemyGazy : Enemy;

/// <summary>Causes an explosion at the target's position.</summary>
public class EnemyGazer : Enemy
{
    private const float Delay = 0.75f;

    public SceneObject? arcaneExplosion;
    public float radius = 5;

    /// <summary>Position of the target at the end of the wind-up.</summary>
    [NotAuthored] public Vector3 cachedPosition;

    public override void NotifyAttackStart(float castTime, string attackTag)
    {
        if (attackTag == "ExplodeTarget")
            MarkTarget(castTime, Delay, radius, radius * 2, position => cachedPosition = position);
    }

    public override void NotifyAttack(string attackTag)
    {
        turningDisabled = true;
        if (attackTag == "ExplodeTarget")
            StepAfter(Delay, () => Explode(cachedPosition, arcaneExplosion, radius * radius));
    }
}

/// <summary>Attacks with a beam that slowly follows the target.</summary>
public class EnemyGazmos : Enemy
{
    private const float BeamSeconds = 2.25f;
    private const float TurnRate = 0.75f;

    /// <summary>Active only during the attack.</summary>
    public FlamethrowerController beam = null!;

    [NotAuthored] public bool shouldTrackPlayer;

    protected override void Created()
    {
        base.Created();
        beam.triggerInterval = 0.3f;
        beam.OnTriggersStay += Stare;
    }

    private void Stare(Collider other, FlamethrowerController _) => HurtIfHero(other);

    public override void NotifyAttackStart(float castTime, string attackTag)
    {
        if (attackTag == "GenericAttackCaller")
            MarkAhead(castTime);
    }

    public override void NotifyAttack(string attackTag)
    {
        turningDisabled = true;
        if (attackTag != "GenericAttackCaller")
            return;
        beam.Object.Active = shouldTrackPlayer = true;
        StepAfter(BeamSeconds, StopBeam);
    }

    public override void InterruptAttack()
    {
        base.InterruptAttack();
        if (shouldTrackPlayer)
            StopBeam();
    }

    private void StopBeam() => beam.Object.Active = shouldTrackPlayer = turningDisabled = false;

    protected override void Frame()
    {
        base.Frame();
        if (!shouldTrackPlayer || !activeTarget.Alive() || !CanOperate)
            return;
        turningDisabled = true;
        var direction = activeTarget.Transform.Position - Transform.Position;
        if (direction != Vector3.Zero)
            Transform.Rotation = Quaternion.Slerp(Transform.Rotation, Rotations.Look(direction), MathF.Min(1, Time.Step * TurnRate));
    }
}

/// <summary>Causes two explosions: one ahead of the target and one behind it.</summary>
public class EnemyGazmoth : Enemy
{
    private const float Delay = 0.75f;

    /// <summary>Extra seconds that the danger zones stay, because the animation and slow frames can delay the explosions.</summary>
    private const float ExtraSeconds = 0.4f;

    /// <summary>Speed above which the target counts as moving.</summary>
    private const float MovingSpeed = 1;

    private const float ChaseRate = 3;

    public SceneObject? arcaneExplosion;
    public SceneObject? projectile;
    public SceneObject? projectileHit;
    public float radius = 3;

    /// <summary>Whether the danger zones still follow the target.</summary>
    [NotAuthored] public bool moveZones;

    public override void NotifyAttackStart(float castTime, string attackTag)
    {
        dangerZones.DestroyAll();
        moveZones = true;
        if (attackTag != "ExplodeTarget")
            return;
        for (int i = 0; i < 2; i++)
        {
            var position = activeTarget!.Transform.Position + new Vector3(Rng.Between(-radius, radius), 0.1f, Rng.Between(-radius, radius));
            var mark = ShowDangerZoneCircle(position, castTime + Delay + ExtraSeconds, initialVal: radius * 0.5f, finalVal: radius * 2);
            WarningMark.SetSeconds(mark, castTime + Delay);
        }
        StepAfter(castTime, () => moveZones = false);
    }

    protected override void Frame()
    {
        base.Frame();
        if (!moveZones || dangerZones.Count == 0 || !activeTarget.Alive() || !CanOperate)
            return;
        var speed = activeTarget.rb.OrNull()?.Velocity ?? default;
        bool isMoving = speed.Length() > MovingSpeed;
        var direction = (isMoving ? speed : activeTarget.Transform.Forward).Unit();
        if (direction == Vector3.Zero)
            direction = Vector3.UnitZ;
        float distanceAhead = isMoving ? 5.5f : 5, distanceBehind = isMoving ? 6 : 5;
        var middle = activeTarget.Transform.Position + Vector3.UnitY * 0.1f;
        for (int i = 0; i < dangerZones.Count; i++)
        {
            if (!dangerZones[i].Alive())
                continue;
            var goal = middle + direction * (i == 0 ? distanceAhead : -distanceBehind);
            var mark = dangerZones[i].Transform;
            mark.Position = Vector3.Lerp(mark.Position, goal, Math.Clamp(Time.Step * ChaseRate, 0, 1));
        }
    }

    public override void NotifyAttack(string attackTag)
    {
        turningDisabled = true;
        if (attackTag == "ExplodeTarget")
            StepAfter(Delay, ExplodeZones);
    }

    private void ExplodeZones()
    {
        foreach (var mark in dangerZones)
            if (mark.Alive())
                Explode(mark.Transform.Position, arcaneExplosion, radius * radius);
        dangerZones.DestroyAll();
        if (activeTarget.Alive())
            FireAround(Shot(projectile, speed: 2.5f, sqrTouch: 2, sqrHit: 5, projectileHit), count: 4, arc: 90, distance: 15, offset: 0.75f);
    }
}
