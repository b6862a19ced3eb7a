namespace Game;

/// <summary>A pet or summoned minion that fights for the hero.</summary>
public class QVFollower : Component
{
    public QVActor? actor;

    /// <summary>Data for minions. Pets use the data of their item.</summary>
    public MinionData? minionData;

    /// <summary>The pet item that has summoned the follower, or null for minions.</summary>
    [NotAuthored] public QVPet? ownerItem;

    /// <summary>Called when the follower starts an attack. Argument: the target.</summary>
    public Event<QVActor?> OnAttackStart = new();

    [NotAuthored] public Body? rb;

    /// <summary>Null for followers that fly straight to their destination.</summary>
    [NotAuthored] public PathAgent? pathfinder;

    private PetItemData? Pet => ownerItem.OrNull()?.data;

    protected override void Created()
    {
        rb = Get<Body>();
        pathfinder = Get<PathAgent>();
    }

    public bool IsFlying() => Pet?.isFlying ?? minionData?.isFlying ?? false;

    public bool IsLooting() => Pet?.isLooting ?? false;

    public float GetAttackRange() => Pet?.attackRange ?? minionData?.attackRange ?? 0;

    public float GetAttackRangeSquared() => GetAttackRange() * GetAttackRange();

    public float GetMoveToTargetSpeed() => Pet?.moveToJobSpeed ?? minionData?.moveToTargetSpeed ?? 0;

    public float GetAttackCooldown() => Pet?.attackCooldown ?? minionData?.attackCooldown ?? 0;

    /// <summary>Not used by the game.</summary>
    public MinionData.MinionType? GetMinionType() => ownerItem.Alive() ? null : minionData?.minionType;
}
