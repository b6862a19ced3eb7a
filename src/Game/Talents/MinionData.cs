namespace Game;

/// <summary>Data for a summoned minion.</summary>
[DataFolder("minions")]
public sealed class MinionData : DataAsset
{
    public enum MinionType
    {
        Melee = 0,
        Ranged = 1,

        /// <summary>Another component of the minion deals the damage.</summary>
        JustTriggerAttackEvent = 2,
    }

    public bool isFlying;

    /// <summary>Seconds between attacks.</summary>
    public float attackCooldown;

    /// <summary>Distance from which the minion can attack. Not squared, unlike the range of weapons.</summary>
    public float attackRange;

    public float moveToTargetSpeed;

    /// <summary>The visual effect of a melee attack, or the projectile of a ranged one.</summary>
    public SceneObject? attackPrefab;

    public MinionType minionType;
}
