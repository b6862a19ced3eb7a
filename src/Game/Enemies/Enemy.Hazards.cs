using System.Numerics;
using System.Runtime.CompilerServices;

namespace Game;

/// <summary>What kinds leave in the world or keep around them. What stands in a kind's own list goes when it dies.</summary>
public partial class Enemy
{
    private const float BreathShare = 0.75f;
    private const float GuardShare = 0.75f;
    private const float BeamDistance = 15;
    private const float BeamHeight = 1.5f;
    private const float BeamLife = 4.1f;

    private bool hasGuards;

    /// <summary>Hurts the target whenever the hero's side stands in it, for two seconds.</summary>
    protected void Breathe(FlamethrowerController template, List<SceneObject> breaths, float height, float angle = 0, float scale = 1)
    {
        var breath = template.Object.Instantiate(Transform.Position + Vector3.UnitY * height, Transform.Rotation * Rotations.FromEuler(0, angle, 0))
            .Get<FlamethrowerController>()!;
        breath.Transform.LocalScale *= scale;
        breath.disabled = true;
        breath.OnTriggersStay += (other, _) => HurtIfHero(other, BreathShare);
        breath.CallAfter(() => breath.disabled = false, 0.1f);
        breath.CallAfter(() => breath.disabled = true, 2);
        breath.Object.Destroy(2.5);
        breaths.Add(breath.Object);
    }

    /// <param name="share">Of the enemy's damage.</param>
    protected void HurtIfHero(Collider other, float share = 1, [CallerMemberName] string blow = "")
    {
        if (this.Alive() && other.Object.IsHero() && activeTarget.Alive())
            DealDamage(activeTarget, share == 1 ? -1 : GetDamage() * share, blow: blow);
    }

    /// <summary>A wall of fire that grows and travels; whom it touches, it burns.</summary>
    /// <param name="seconds">For its way.</param>
    /// <param name="growsFirst">Stands still until it is grown, and shrinks at the end.</param>
    protected void SendBeam(TouchTriggerer template, List<SceneObject> beams, Vector3 direction, double seconds, bool growsFirst)
    {
        const double grow = 0.5;
        var start = Transform.Position + Vector3.UnitY * BeamHeight;
        var beam = template.Object.Instantiate(start, Rotations.Look(direction));
        beam.Get<TouchTriggerer>()!.OnTouchTriggered += actor =>
        {
            if (this.Alive() && actor.team == CharacterTeam.Player)
                DealDamage(actor);
        };
        beam.Transform.TweenScale(1, grow).From(0);
        var way = beam.Transform.TweenPosition(start + direction * BeamDistance, seconds).Ease(Ease.Linear);
        if (growsFirst)
            way.Delay(grow).OnEnd(() => beam.Transform.TweenScale(0.2f, 0.4));
        beam.Destroy(BeamLife);
        beams.Add(beam);
    }

    private const double PoisonPause = 0.25;
    private const float PoisonDelay = 0.8f;

    /// <summary>Pools that overlap hurt him like one.</summary>
    private static double lastPoisoned = -1;

    /// <summary>Poison where it died, as strong as it was. It belongs to nobody and outlasts a change of the scene.</summary>
    /// <param name="share">Of its blow.</param>
    protected void LeavePoison(FlamethrowerController template, float scale, double seconds, float share = 1)
    {
        if (performantMode && Rng.Value < 0.75f)
            return;
        // It strikes again and again: what makes a beginner feel a single blow would kill him here.
        float damage = GetDamage() * share / MathF.Max(1, localBlows);
        var ground = template.Object.Instantiate(Transform.Position, Quaternion.Identity).Get<FlamethrowerController>()!;
        ground.Transform.LocalScale *= scale;
        ground.triggerInterval = 0.3f;
        ground.Object.SurvivesSceneLoads = true;
        ground.OnTriggersStay += (other, _) =>
        {
            if (!other.Object.IsHero() || Time.Now >= lastPoisoned && Time.Now < lastPoisoned + PoisonPause)
                return;
            lastPoisoned = Time.Now;
            other.Get<QVActor>()?.TakeDamage(damage);
        };
        // Whoever has just won has a moment to step out.
        ground.disabled = true;
        ground.CallAfter(() => ground.disabled = false, PoisonDelay);
        ground.Object.Destroy(seconds);
    }

    // Company.

    /// <summary>Bodies that circle around it and hurt the hero's side; they go when it is hidden or dies.</summary>
    /// <param name="share">Of its blow.</param>
    protected void AddGuards(SceneObject? template, int count, float radius, float speed = 2, float firstAngle = 0, float share = GuardShare)
    {
        hasGuards = true;
        for (int i = 0; i < count; i++)
        {
            var guard = ST.ProjectileManager.AddOrbitProjectile(new()
            {
                projectilePrefab = template,
                orbitRadius = radius,
                bindingActor = this,
                bindingOffset = Vector3.UnitY,
                bindingTransform = Transform,
                angleOffset = firstAngle + 360f / count * i,
                travelSpeed = speed,
                animatedAppear = true,
            });
            if (guard?.pooledProjectile.gameObject.Get<TouchTriggerer>() is { } touch)
                touch.OnTouchTriggered += actor =>
                {
                    if (this.Alive() && actor.team == CharacterTeam.Player)
                        DealDamage(actor, GetDamage() * share);
                };
        }
    }

    /// <summary>Others take over its fight.</summary>
    protected void CallMinions(EnemyType minion, int count, float radius)
    {
        if (activeTarget.Alive())
            SummonMinion(minion, Transform.Position, Transform.Rotation, level, count, radius);
    }
}
