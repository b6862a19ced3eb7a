using System.Collections;

namespace Game;

/// <summary>Starting point for new bosses.</summary>
public class DefaultBossTemplate : EnemyBoss
{
    public float someField;

    protected override IEnumerator EngagedNormal() => InTurn((static () => { }, 1));

    protected override IEnumerator EngagedBerserk() => InTurn((static () => { }, 1));
}
