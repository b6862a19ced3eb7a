namespace Game;

public class EnemySpiderling : Enemy;

/// <summary>Leaps at its target.</summary>
public class EnemySpider : Enemy
{
    public SceneObject? smashVfx;

    public override void NotifyAttackStart(float castTime, string attackTag)
    {
        if (attackTag == "GenericAttackCaller")
            PrepareLeap(castTime, PositionNearTarget());
    }

    public override void NotifyAttack(string attackTag) => Leap(smashVfx);
}

public class EnemyArachne : Enemy
{
    public SceneObject? projectile;
    public SceneObject? projectileHit;

    public override void NotifyAttackStart(float castTime, string attackTag)
    {
        if (attackTag == "GenericAttackCaller")
            MarkAhead(castTime);
    }

    public override void NotifyAttack(string attackTag)
    {
        if (attackTag == "GenericAttackCaller")
            Spit(Shot(projectile, speed: 2.5f, sqrTouch: 2, sqrHit: 3, projectileHit), count: 5, spread: 4);
    }
}

public class EnemyArachnid : Enemy
{
    public SceneObject? projectile;
    public SceneObject? projectileHit;
    public SceneObject? smashVfx;

    public override void NotifyAttackStart(float castTime, string attackTag)
    {
        if (attackTag == "GenericAttackCaller")
            MarkAhead(castTime);
        else if (attackTag == "GenericAttackCaller2")
            PrepareLeap(castTime, PositionNearTarget());
    }

    public override void NotifyAttack(string attackTag)
    {
        if (attackTag == "GenericAttackCaller")
            Spit(Shot(projectile, speed: 2.75f, sqrTouch: 2, sqrHit: 3, projectileHit), count: 10, spread: 6);
        else if (attackTag == "GenericAttackCaller2")
            Leap(smashVfx);
    }
}
