using System.Numerics;

namespace Game;

public class EnemySpook : Enemy;

public class EnemyGhost : Enemy;

/// <summary>Throws a projectile that splits into smaller ones.</summary>
public class EnemyPhantom : Enemy
{
    public SceneObject? projectile;
    public SceneObject? projectileHit;
    public SceneObject? projectileScatter;

    public override void NotifyAttackStart(float castTime, string attackTag)
    {
        if (attackTag == "GenericAttackCaller")
            MarkAhead(castTime, growing: true);
    }

    public override void NotifyAttack(string attackTag)
    {
        if (attackTag != "GenericAttackCaller")
            return;
        var start = Transform.Position + Vector3.UnitY * 0.5f;
        FireAt(
            Splitting(Shot(projectile, speed: 2.5f, sqrTouch: 3, sqrHit: 4, projectileHit), projectileScatter, pieces: 3),
            start + Transform.Forward * 0.5f, start + Transform.Forward * 10);
    }
}

public class EnemyShade : Enemy
{
    public SceneObject? projectile;
    public SceneObject? projectileHit;
    public SceneObject? projectileScatter;

    public override void NotifyAttackStart(float castTime, string attackTag)
    {
        if (attackTag == "GenericAttackCaller")
            MarkAhead(castTime, growing: true);
    }

    public override void NotifyAttack(string attackTag)
    {
        if (attackTag == "GenericAttackCaller")
            FireAround(
                Splitting(Shot(projectile, speed: 2.5f, sqrTouch: 3, sqrHit: 4, projectileHit), projectileScatter, pieces: 3, generations: 2),
                count: 2, arc: 90, distance: 10, offset: 0.75f);
    }
}

public class EnemyShadow : Enemy
{
    public SceneObject? slash;

    public override void NotifyAttackStart(float castTime, string attackTag)
    {
        turningDisabled = true;
        if (attackTag == "GenericAttackCaller")
            MarkSlash(castTime, 3);
    }

    public override void NotifyAttack(string attackTag)
    {
        turningDisabled = true;
        if (attackTag == "GenericAttackCaller")
            Slash(slash, 3);
    }
}

public class EnemyShadowKing : Enemy
{
    public SceneObject? slash;
    public SceneObject? projectile;
    public SceneObject? projectileHit;

    public override void NotifyAttackStart(float castTime, string attackTag)
    {
        turningDisabled = true;
        if (attackTag == "GenericAttackCaller")
            MarkSlash(castTime, 4);
    }

    public override void NotifyAttack(string attackTag)
    {
        turningDisabled = true;
        if (attackTag != "GenericAttackCaller")
            return;
        Slash(slash, 4);
        FireAround(Shot(projectile, speed: 2, sqrTouch: 2, sqrHit: 5, projectileHit), count: 5, arc: 288, distance: 12, offset: 0.75f);
    }
}
