namespace Game;

public class EnemyScorpion : Enemy
{
    public FlamethrowerController poisonGroundPrefab = null!;

    public override void Die(bool ignoreEvent = false)
    {
        base.Die(ignoreEvent);
        LeavePoison(poisonGroundPrefab, 1.1f, 3.75);
    }
}

public class EnemyScorpionKing : Enemy
{
    public FlamethrowerController poisonGroundPrefab = null!;

    public override void Die(bool ignoreEvent = false)
    {
        base.Die(ignoreEvent);
        // Reduce the damage to that of a normal scorpion's poison. At full strength, the pool would kill the hero right after his victory.
        LeavePoison(poisonGroundPrefab, 1.8f, 3.75, share: 0.4f);
    }
}
