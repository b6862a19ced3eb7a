namespace Game;

/// <summary>A pet or minion that stays with the hero.</summary>
[NotBuilt]
public partial class QVFollower : Component
{
    public QVActor? actor;

    /// <summary>A minion's way to fight; pets have theirs from their item.</summary>
    public MinionData? minionData;

    /// <summary>The pet item that has called it; none for minions.</summary>
    [NotAuthored] public QVPet? ownerItem;

    /// <summary>With the target.</summary>
    [NotAuthored] public Action<QVActor?>? OnAttackStart;
}
