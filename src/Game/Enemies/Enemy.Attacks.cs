using System.Numerics;

namespace Game;

public partial class Enemy
{
    /// <summary>The attack whose turn it is.</summary>
    public EnemyAttackDataSetter.EnemyAttackStruct? activeAttackDetail => GetAttackDetail();

    /// <inheritdoc cref="activeAttackDetail"/>
    public EnemyAttackDataSetter.EnemyAttackStruct? GetAttackDetail() => enemyAttackData.OrNull()?.attackSequence.GetValueOrDefault(currentAttackIndex);

    /// <summary>The squared distance within which the next attack begins.</summary>
    public float GetAttackRange() => GetAttackDetail()?.data.attack.squaredRange ?? stats.GetActualStatCapped(Stat.AttackRange);

    /// <summary>Begins the attack whose turn it is.</summary>
    [NotBuilt]
    public void AttackTarget() => NotBuilt.Report();

    /// <summary>The attack clips tell "as" (aim), "ax" (strike) and "ae" (over).</summary>
    [NotBuilt]
    public virtual void OnAnimationEvent(string eventString) => NotBuilt.Report();

    /// <summary>For clips that end an attack by name.</summary>
    [NotBuilt]
    public void EndedAttack() => NotBuilt.Report();

    /// <summary>An attack of the kind's own begins: time for its telegraph.</summary>
    public virtual void NotifyAttackStart(float castTime, string attackTag) { }

    /// <summary>An attack of the kind's own strikes.</summary>
    public virtual void NotifyAttack(string attackTag) { }

    /// <summary>Full damage to the target.</summary>
    [NotBuilt]
    public void MeleeOnHit() => NotBuilt.Report();

    /// <summary>Something of this enemy has landed: full damage to a receiver whose centre is near enough.</summary>
    /// <param name="dangerZone">Its mark on the ground, which goes now.</param>
    [NotBuilt]
    public void ProjectileOnHit(ProjectileActors actors, Vector3 hitPosition, SceneObject? dangerZone, float sqrHitRadius, SceneObject? hitVfx = null) =>
        NotBuilt.Report();
}
