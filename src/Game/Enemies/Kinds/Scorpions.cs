namespace Game;

public partial class EnemyScorpion : Enemy
{
    public FlamethrowerController poisonGroundPrefab = null!;

    public override void Die(bool ignoreEvent = false)
    {
        base.Die(ignoreEvent);
        LeavePoison(poisonGroundPrefab, 1.1f, 3.75);
    }
}

public partial class EnemyScorpionKing : Enemy
{
    public FlamethrowerController poisonGroundPrefab = null!;

    public override void Die(bool ignoreEvent = false)
    {
        base.Die(ignoreEvent);
        // As strong as that of a scorpion: a king's full blow, several times a second, killed whoever had just beaten him.
        LeavePoison(poisonGroundPrefab, 1.8f, 3.75, share: 0.4f);
    }
}
