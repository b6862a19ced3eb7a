using System.Numerics;

namespace Game;

// How followers fight for the hero.
public partial class QVFollowerController
{
    private const float SwipeRadius = 4;

    private readonly Collider[] aoeTargets = new Collider[25];
    private readonly DamageInfo defaultDamageInfo = new(
        canCrit: true, canTriggerBloodVfx: true, canLifeSteal: false, canKnockback: false, FloatingTextType.Normal);

    private void AttackTarget(Follower follower, QVActor target, int index)
    {
        var component = follower.followerComponent;
        var position = target.Transform.Position;
        float speed = component.GetMoveToTargetSpeed();
        bool isNear = Vector3.Distance(follower.transform.Position, position) <= component.GetAttackRange();
        if (LootFor(follower) is { } loot)
        {
            if (isNear && !follower.attackOnCooldown)
                StartAttackCooldown(follower, target);
            Go(follower, Raised(follower, loot), speed, 1.75f, ignoreRotate: true);
            if (component.pathfinder is null)
                JustRotateFollower(follower, position, ignoreY: true);
        }
        // Between two attacks, move the follower on to its own position. If it stayed where it first attacked, it would block the others.
        else if (!isNear || component.pathfinder is not null && follower is { attackOnCooldown: true, cantUpdateAnim: false })
            Go(follower, component.pathfinder is null ? position : PositionAround(position, follower, index), speed);
        else if (follower.attackOnCooldown)
            Stop(follower);
        else
        {
            follower.targetPosForTransformMovement = position;
            StartAttackCooldown(follower, target);
        }
    }

    /// <summary>
    /// Returns the position from which a follower attacks. Melee followers spread around the enemy so that all of them are visible, but don't block the hero's
    /// side. Others attack from the side they come from.
    /// </summary>
    private Vector3 PositionAround(Vector3 enemy, Follower follower, int index)
    {
        const float meleeRange = 4, rangeShare = 0.8f, arcDegrees = 250, goldenRatio = 0.618f;
        float range = follower.followerComponent.GetAttackRange();
        var side = range > meleeRange
            ? (follower.transform.Position - enemy).Flat().Unit()
            : Vector3.Transform((enemy - Transform.Position).Flat().Unit(), Rotations.FromEuler(0, (index * goldenRatio % 1 - 0.5f) * arcDegrees, 0));
        // The follower stops slightly short of its position, and must still reach the enemy from there.
        float reserve = follower.followerComponent.pathfinder!.StopDistance + 0.1f;
        return enemy + side * MathF.Min(range * rangeShare, range - reserve);
    }

    private void StartAttackCooldown(Follower follower, QVActor target)
    {
        var component = follower.followerComponent;
        if ((target.Transform.Position - follower.transform.Position).Flat().Unit() is var direction && direction != Vector3.Zero)
            follower.transform.Rotation = Rotations.Look(direction);
        float cooldown = component.GetAttackCooldown();
        var animator = component.actor.OrNull()?.animator.OrNull();
        animator?.PlayAnim("Attack", isSpammable: true);
        follower.cantUpdateAnim = follower.attackOnCooldown = true;
        // After the attack animation, the follower can play other animations until its next attack.
        float attackSeconds = animator?.GetAnimationDurationInSeconds("Attack") ?? 0;
        this.CallAfter(() => follower.cantUpdateAnim = false, MathF.Min(attackSeconds, cooldown - 0.05f));
        component.OnAttackStart.Raise(target);
        this.CallAfter(() =>
        {
            if (!component.Alive())
                return;
            if (component.ownerItem is { } pet && pet.Alive())
                pet.Attack(follower.target);
            else if (component.minionData is { } minion)
                Strike(follower, minion, target);
        }, cooldown * 0.3f);
        this.CallAfter(() => follower.attackOnCooldown = false, cooldown);
    }

    private void Strike(Follower follower, MinionData minion, QVActor target)
    {
        string source = follower.followerComponent.Name;
        switch (minion.minionType)
        {
            case MinionData.MinionType.Melee:
                Swipe(follower, minion.attackPrefab, source);
                break;
            case MinionData.MinionType.Ranged when minion.attackPrefab is null:
                Log.Error("Minion data attack prefab is null for follower: " + source);
                break;
            case MinionData.MinionType.Ranged:
                if (!target.Alive() || target.IsDead)
                    return;
                var start = follower.transform.Position + follower.transform.Forward * 0.5f + Vector3.UnitY * 0.65f;
                ST.ProjectileManager.AddGuidedProjectile(new(isGuided: true, minion.attackPrefab, start, new(owner, target), (actors, _) =>
                {
                    if (actors.receiver.Alive() && !actors.receiver.IsDead)
                        FollowerDealDamage(actors.receiver, DamageOf(follower), source);
                }, travelSpeed: 10));
                break;
            case MinionData.MinionType.JustTriggerAttackEvent:
                break;
            default:
                throw new ArgumentOutOfRangeException(nameof(minion), minion.minionType, null);
        }
    }

    private void Swipe(Follower follower, SceneObject? effect, string source)
    {
        var center = follower.transform.Position + follower.transform.Forward * 0.5f;
        int count = Physics.OverlapSphere(center, SwipeRadius, aoeTargets, GameplayManager.enemyLayerMask);
        effect?.Instantiate(center, follower.transform.Rotation).Destroy(2);
        float damage = DamageOf(follower);
        for (int i = 0; i < count; i++)
            if (aoeTargets[i].Get<Enemy>() is { CanTakeDamage: true } enemy)
                FollowerDealDamage(enemy, damage, source);
    }

    private float DamageOf(Follower follower) => owner.OnGetDamage() * follower.power / 100;

    /// <summary>Deals a follower's damage as the hero's own, with his bonuses and events.</summary>
    public void FollowerDealDamage(QVActor receiver, float damage, string damageSource)
    {
        if (receiver.Alive() && !receiver.IsDead)
            owner.DealDamage(receiver, WithAllyDamage(damage), defaultDamageInfo, damageSource: damageSource);
    }

    public void FollowerDealDot(QVActor receiver, float damage, float duration, float interval, DecayingDamageType type, string damageSource)
    {
        if (receiver.Alive() && !receiver.IsDead)
            receiver.coreAbilities.DecayingDamage(WithAllyDamage(damage), duration, interval - 0.01f, type, owner, damageSource);
    }

    private float WithAllyDamage(float damage) => damage + ST.Percent(damage, MathF.Max(0, owner.stats.GetActualStatCapped(Stat.AllyDamage)));
}
