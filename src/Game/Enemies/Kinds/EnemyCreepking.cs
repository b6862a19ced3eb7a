namespace Game;

/// <summary>Summons minions when it dies.</summary>
public class EnemyCreepking : BlastingEnemy, ISpawnMinion
{
    public EnemyType minionType = EnemyType.Creepster;

    public List<EnemyType> MinionType => [minionType];

    public override void Die(bool ignoreEvent = false)
    {
        CallMinions(minionType, 3, 4);
        base.Die(ignoreEvent);
    }
}
