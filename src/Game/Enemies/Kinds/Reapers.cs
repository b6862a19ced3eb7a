namespace Game;

/// <summary>Causes an explosion around itself.</summary>
public abstract class BlastingEnemy : Enemy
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

public class EnemyGloom : BlastingEnemy;

public class EnemyGrim : BlastingEnemy;

public abstract class ScytheThrower : Enemy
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

    /// <summary>Performs one of two attacks: an explosion that throws scythes in all directions, or a pair of scythes thrown ahead.</summary>
    /// <param name="scythes">Number of scythes thrown by the explosion.</param>
    protected void Throw(string attackTag, int scythes, float speed, float pairSpeed)
    {
        turningDisabled = true;
        if (attackTag == "ExplodeAround")
        {
            Burst(1.3f);
            FireAround(Shot(projectile, speed, sqrTouch: 1.5f, sqrHit: 3, projectileHit), scythes, arc: 360, distance: 15, offset: 2);
        }
        else if (attackTag == "SideWays")
            FirePair(projectile, projectileHit, pairSpeed);
    }
}

public class EnemyWraith : ScytheThrower
{
    public override void NotifyAttack(string attackTag) => Throw(attackTag, scythes: 2, speed: 3, pairSpeed: 3);
}

/// <summary>Throws scythes. Two more circle around it.</summary>
public class EnemyReaper : ScytheThrower
{
    public SceneObject? projectileOrbit;

    protected override void Activated()
    {
        base.Activated();
        AddGuards(projectileOrbit, 2, 6.5f);
    }

    public override void NotifyAttack(string attackTag) => Throw(attackTag, scythes: 5, speed: 2.65f, pairSpeed: 2.75f);
}
