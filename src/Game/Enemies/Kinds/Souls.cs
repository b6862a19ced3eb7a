namespace Game;

public class EnemySoul : Enemy;

// Large souls leave smaller ones behind when they die: a specter leaves spirits, a spirit leaves a haunt, and a haunt leaves souls.

public class EnemyHaunt : Enemy, ISpawnMinion
{
    public SceneObject? projectileOrbit;
    public EnemyType minionType = EnemyType.Soul;

    public List<EnemyType> MinionType => [minionType];

    protected override void Activated()
    {
        base.Activated();
        AddGuards(projectileOrbit, 1, 3);
    }

    public override void Die(bool ignoreEvent = false)
    {
        CallMinions(minionType, 2, 4);
        base.Die(ignoreEvent);
    }
}

public class EnemySpirit : Enemy, ISpawnMinion
{
    public SceneObject? projectile;
    public SceneObject? projectileHit;
    public EnemyType minionType = EnemyType.Haunt;

    public List<EnemyType> MinionType => [minionType];

    public override void NotifyAttackStart(float castTime, string attackTag)
    {
        if (attackTag == "GenericAttackCaller")
            MarkAhead(castTime);
    }

    public override void NotifyAttack(string attackTag)
    {
        turningDisabled = true;
        if (attackTag == "GenericAttackCaller")
        {
            var shot = Shot(projectile, speed: 2, sqrTouch: 2, sqrHit: 5, projectileHit);
            FireAround(
                shot with { sineFrequency = 1, sineAmplitude = 1, sideArcHeight = Rng.Between(-1.5f, 1.5f) },
                count: 3, arc: 60, distance: 12, offset: 0.75f);
        }
    }

    public override void Die(bool ignoreEvent = false)
    {
        CallMinions(minionType, 1, 6);
        base.Die(ignoreEvent);
    }
}

public class EnemySpecter : Enemy, ISpawnMinion
{
    public SceneObject? projectile;
    public SceneObject? projectileHit;
    public SceneObject? projectileOrbit;
    public EnemyType minionType = EnemyType.Spirit;

    public List<EnemyType> MinionType => [minionType];

    protected override void Activated()
    {
        base.Activated();
        AddGuards(projectileOrbit, 1, 5);
    }

    public override void NotifyAttackStart(float castTime, string attackTag)
    {
        if (attackTag == "GenericAttackCaller")
            MarkAhead(castTime);
    }

    public override void NotifyAttack(string attackTag)
    {
        turningDisabled = true;
        if (attackTag == "GenericAttackCaller")
            FireAround(Curved() with { sineFrequency = 1, sineAmplitude = 1 }, count: 6, arc: 90, distance: 12, offset: 0.75f);
    }

    public override void Die(bool ignoreEvent = false)
    {
        if (activeTarget.Alive())
            FireAround(Curved(), count: 5, arc: 288, distance: 12, offset: 0.75f);
        CallMinions(minionType, 3, 6);
        base.Die(ignoreEvent);
    }

    /// <summary>Returns a projectile with a random curve. All projectiles of one volley share the curve.</summary>
    private ProjectileOrder Curved() => Shot(projectile, speed: 1.5f, sqrTouch: 2, sqrHit: 5, projectileHit) with { sideArcHeight = Rng.Between(-2, 2) };
}
