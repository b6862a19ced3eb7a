namespace Game;

// Robes and scythes: a blast around them; the great ones throw to both sides.

public partial class EnemyGloom : Enemy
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

public partial class EnemyGrim : Enemy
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

public partial class EnemyWraith : Enemy
{
    public SceneObject? projectile;
    public SceneObject? projectileHit;

    public override void NotifyAttackStart(float castTime, string attackTag)
    {
        if (attackTag == "ExplodeAround")
            MarkAround(castTime);
        else if (attackTag == "SideWays")
            MarkAhead(castTime);
    }

    public override void NotifyAttack(string attackTag)
    {
        turningDisabled = true;
        if (attackTag == "ExplodeAround")
        {
            Burst(1.3f);
            FireAround(Shot(projectile, 3, 1.5f, 3, projectileHit), 2, 360, 15, 2);
        }
        else if (attackTag == "SideWays")
            FirePair(projectile, projectileHit, 3);
    }
}

/// <summary>Two scythes circle around it.</summary>
public partial class EnemyReaper : Enemy
{
    public SceneObject? projectile;
    public SceneObject? projectileHit;
    public SceneObject? projectileOrbit;

    protected override void Activated()
    {
        base.Activated();
        AddGuards(projectileOrbit, 2, 6.5f);
    }

    protected override void Deactivated()
    {
        base.Deactivated();
        ST.ProjectileManager.OrNull()?.KillOrbitsCastFrom(this);
    }

    public override void NotifyAttackStart(float castTime, string attackTag)
    {
        if (attackTag == "ExplodeAround")
            MarkAround(castTime);
        else if (attackTag == "SideWays")
            MarkAhead(castTime);
    }

    public override void NotifyAttack(string attackTag)
    {
        turningDisabled = true;
        if (attackTag == "ExplodeAround")
        {
            Burst(1.3f);
            FireAround(Shot(projectile, 2.65f, 1.5f, 3, projectileHit), 5, 360, 15, 2);
        }
        else if (attackTag == "SideWays")
            FirePair(projectile, projectileHit, 2.75f);
    }
}
