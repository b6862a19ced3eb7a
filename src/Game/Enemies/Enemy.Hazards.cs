using System.Numerics;
using System.Runtime.CompilerServices;

namespace Game;

// Hazards that enemies leave behind or carry with them. Breaths and walls of fire disappear if the enemy dies or its attack is interrupted.
public partial class Enemy
{
    private const float BreathShare = 0.75f;
    private const float GuardShare = 0.75f;
    private const float BeamDistance = 15;
    private const float BeamHeight = 1.5f;
    private const float BeamSeconds = 4.1f;

    private bool hasGuards;

    /// <summary>Makes the enemy breathe forward for two seconds. The breath damages the hero while he is inside it.</summary>
    protected void Breathe(FlamethrowerController template, float height, float angle = 0, float scale = 1)
    {
        var breath = template.Object.Instantiate(Transform.Position + Vector3.UnitY * height, Transform.Rotation * Rotations.FromEuler(0, angle, 0))
            .Get<FlamethrowerController>()!;
        breath.Transform.LocalScale *= scale;
        breath.disabled = true;
        breath.OnTriggersStay += (other, _) => HurtIfHero(other, BreathShare);
        breath.CallAfter(() => breath.disabled = false, 0.1f);
        breath.CallAfter(() => breath.disabled = true, 2);
        breath.Object.Destroy(2.5);
        dangerZones.Add(breath.Object);
    }

    /// <summary>Damages the target if the collider belongs to the hero.</summary>
    /// <param name="share">Factor for the enemy's damage.</param>
    protected void HurtIfHero(Collider other, float share = 1, [CallerMemberName] string attackName = "")
    {
        if (this.Alive() && other.Object.IsHero() && activeTarget.Alive())
            DealDamage(activeTarget, share == 1 ? -1 : GetDamage() * share, attackName: attackName);
    }

    /// <summary>Sends out a wall of fire that damages the hero on contact.</summary>
    /// <param name="seconds">How long the wall takes to reach the end of its path, in seconds.</param>
    /// <param name="growsFirst">Whether the wall is fully grown before it moves, and shrinks at the end.</param>
    protected void SendBeam(TouchTriggerer template, Vector3 direction, double seconds, bool growsFirst)
    {
        const double growSeconds = 0.5;
        var start = Transform.Position + Vector3.UnitY * BeamHeight;
        var beam = template.Object.Instantiate(start, Rotations.Look(direction));
        beam.Get<TouchTriggerer>()!.OnTouchTriggered += actor =>
        {
            if (this.Alive() && actor.team == CharacterTeam.Player)
                DealDamage(actor);
        };
        beam.Transform.TweenScale(1, growSeconds).From(0);
        var movement = beam.Transform.TweenPosition(start + direction * BeamDistance, seconds).Ease(Ease.Linear);
        if (growsFirst)
            movement.Delay(growSeconds).OnEnd(() => beam.Transform.TweenScale(0.2f, 0.4));
        beam.Destroy(BeamSeconds);
        dangerZones.Add(beam);
    }

    private const double PoisonInterval = 0.25;
    private const float PoisonDelay = 0.8f;

    /// <summary>Game time at which a poison pool last damaged the hero. Shared by all pools, so that overlapping ones don't add up.</summary>
    private static double lastPoisoned = -1;

    /// <summary>Leaves a poison pool where the enemy died. It isn't tied to the enemy and remains when the scene changes.</summary>
    /// <param name="share">Factor for the enemy's damage.</param>
    protected void LeavePoison(FlamethrowerController template, float scale, double seconds, float share = 1)
    {
        if (performantMode && Rng.Value < 0.75f)
            return;
        // Leave out `localDamage`, which makes individual hits dangerous for beginners. A pool hits repeatedly and would kill them.
        float damage = GetDamage() * share / MathF.Max(1, localDamage);
        var pool = template.Object.Instantiate(Transform.Position, Quaternion.Identity).Get<FlamethrowerController>()!;
        pool.Transform.LocalScale *= scale;
        pool.triggerInterval = 0.3f;
        pool.Object.SurvivesSceneLoads = true;
        pool.OnTriggersStay += (other, _) =>
        {
            if (!other.Object.IsHero() || Time.Now >= lastPoisoned && Time.Now < lastPoisoned + PoisonInterval)
                return;
            lastPoisoned = Time.Now;
            other.Get<QVActor>()?.TakeDamage(damage);
        };
        // Give the hero a moment to step out.
        pool.disabled = true;
        pool.CallAfter(() => pool.disabled = false, PoisonDelay);
        pool.Object.Destroy(seconds);
    }

    /// <summary>Adds objects that circle around the enemy and damage the hero on contact. They disappear when the enemy is hidden or dies.</summary>
    /// <param name="share">Factor for the enemy's damage.</param>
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

    /// <summary>Summons minions that continue the fight, if there is a target.</summary>
    protected void CallMinions(EnemyType minion, int count, float radius)
    {
        if (activeTarget.Alive())
            SummonMinion(minion, Transform.Position, Transform.Rotation, level, count, radius);
    }
}
