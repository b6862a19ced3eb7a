namespace Game;

/// <summary>Explodes around itself, and its children come when it dies.</summary>
public partial class EnemyCreepking : Enemy, ISpawnMinion
{
    public EnemyType minionType = EnemyType.Creepster;

    public List<EnemyType> MinionType => [minionType];

    public override void NotifyAttackStart(float castTime, string attackTag)
    {
        if (attackTag == "ExplodeAround")
            MarkAround(castTime);
    }

    public override void NotifyAttack(string attackTag)
    {
        turningDisabled = true;
        if (attackTag == "ExplodeAround")
            Burst();
    }

    public override void Die(bool ignoreEvent = false)
    {
        CallMinions(minionType, 3, 4);
        base.Die(ignoreEvent);
    }
}
