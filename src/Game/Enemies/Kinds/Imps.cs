using System.Numerics;

namespace Game;

public class EnemyImpy : Enemy;

/// <summary>Sends a wall of fire ahead.</summary>
public class EnemyDevil : Enemy
{
    public TouchTriggerer fireBeam = null!;

    public override void NotifyAttackStart(float castTime, string attackTag)
    {
        if (attackTag == "GenericAttackCaller")
            MarkAhead(castTime, 4, 6, growing: true);
    }

    public override void NotifyAttack(string attackTag)
    {
        if (attackTag == "GenericAttackCaller")
            SendBeam(fireBeam, Transform.Forward, 3.25, growsFirst: true);
    }
}

/// <summary>Sends walls of fire in four directions, and leaves poison when it dies.</summary>
public class EnemyImpLord : Enemy
{
    public TouchTriggerer fireBeam = null!;
    public FlamethrowerController poisonGroundPrefab = null!;

    public override void NotifyAttackStart(float castTime, string attackTag)
    {
        if (attackTag == "GenericAttackCaller")
            MarkAround(castTime, 4, 8);
    }

    public override void NotifyAttack(string attackTag)
    {
        if (attackTag != "GenericAttackCaller")
            return;
        var (forward, right) = (Transform.Forward, Transform.Right);
        foreach (var direction in (ReadOnlySpan<Vector3>)[forward, -right, right, -forward])
            SendBeam(fireBeam, direction, 5, growsFirst: false);
    }

    public override void Die(bool ignoreEvent = false)
    {
        base.Die(ignoreEvent);
        LeavePoison(poisonGroundPrefab, 1.8f, 2);
    }
}
