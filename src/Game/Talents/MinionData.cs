namespace Game;

/// <summary>How a called minion moves and strikes.</summary>
[DataFolder("minions")]
public sealed class MinionData : DataAsset
{
    public enum MinionType
    {
        Melee = 0,
        Ranged = 1,

        /// <summary>Its own component strikes.</summary>
        JustTriggerAttackEvent = 2,
    }

    public bool isFlying;

    /// <summary>Seconds from one attack to the next.</summary>
    public float attackCooldown;

    /// <summary>In units.</summary>
    public float attackRange;

    public float moveToTargetSpeed;

    /// <summary>What a swipe shows, or what is shot.</summary>
    public SceneObject? attackPrefab;

    public MinionType minionType;
}
