using System.Collections;

namespace Game;

/// <summary>The starting point for a new fight.</summary>
public partial class DefaultBossTemplate : EnemyBoss
{
    public float someField;

    protected override IEnumerator EngagedNormal() => InTurn((static () => { }, 1));

    protected override IEnumerator EngagedBerserk() => InTurn((static () => { }, 1));
}
