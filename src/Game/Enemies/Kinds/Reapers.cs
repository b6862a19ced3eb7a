namespace Game;

// Robes and scythes: a blast around them; the great ones throw to both sides.

/// <summary>Blasts whoever stands near it.</summary>
public abstract partial class BlastingEnemy : Enemy
{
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
}

public partial class EnemyGloom : BlastingEnemy;

public partial class EnemyGrim : BlastingEnemy;

public abstract partial class ScytheThrower : Enemy
{
    public SceneObject? projectile;
    public SceneObject? projectileHit;

    public override void NotifyAttackStart(float castTime, string attackTag)
    {
        if (attackTag == "ExplodeAround")
            MarkAround(castTime);
        else if (attackTag == "SideWays")
            MarkPair(castTime);
    }

    /// <summary>With the blast so many scythes fly to all sides.</summary>
    protected void Throw(string attackTag, int scythes, float pace, float pairPace)
    {
        turningDisabled = true;
        if (attackTag == "ExplodeAround")
        {
            Burst(1.3f);
            FireAround(Shot(projectile, pace, 1.5f, 3, projectileHit), scythes, 360, 15, 2);
        }
        else if (attackTag == "SideWays")
            FirePair(projectile, projectileHit, pairPace);
    }
}

public partial class EnemyWraith : ScytheThrower
{
    public override void NotifyAttack(string attackTag) => Throw(attackTag, scythes: 2, pace: 3, pairPace: 3);
}

/// <summary>Two scythes circle around it.</summary>
public partial class EnemyReaper : ScytheThrower
{
    public SceneObject? projectileOrbit;

    protected override void Activated()
    {
        base.Activated();
        AddGuards(projectileOrbit, 2, 6.5f);
    }

    public override void NotifyAttack(string attackTag) => Throw(attackTag, scythes: 5, pace: 2.65f, pairPace: 2.75f);
}
