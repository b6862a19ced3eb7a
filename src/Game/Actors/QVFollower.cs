namespace Game;

/// <summary>A pet or minion that stays with the hero.</summary>
public partial class QVFollower : Component
{
    public QVActor? actor;

    /// <summary>A minion's way to fight; pets have theirs from their item.</summary>
    public MinionData? minionData;

    /// <summary>The pet item that has called it; none for minions.</summary>
    [NotAuthored] public QVPet? ownerItem;

    /// <summary>With the target.</summary>
    [NotAuthored] public Action<QVActor?>? OnAttackStart;

    [NotAuthored] public Body? rb;

    /// <summary>None for those that fly straight to their place.</summary>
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

    public MinionData.MinionType? GetMinionType() => ownerItem.Alive() ? null : minionData?.minionType;
}
