using System.Numerics;

namespace Game;

public class EnemyStump : Enemy;

/// <summary>A tree that leaps.</summary>
public abstract class LeapingTree : Enemy
{
    public SceneObject? smashVfx;
}

public class EnemyTreant : LeapingTree
{
    public override void NotifyAttackStart(float castTime, string attackTag)
    {
        if (attackTag == "GenericAttackCaller")
            PrepareLeap(castTime, PositionAhead(5, canBeSideways: true));
    }

    public override void NotifyAttack(string attackTag) => Leap(smashVfx);
}

/// <summary>Leaps, or throws a boulder that splits into smaller ones.</summary>
public class EnemyElderEnt : LeapingTree
{
    private const float ThrowHeight = 1.05f;

    public SceneObject? projectile;
    public SceneObject? projectileHit;
    public SceneObject? projectileScatter;

    public override void NotifyAttackStart(float castTime, string attackTag)
    {
        if (attackTag == "GenericAttackCaller")
            PrepareLeap(castTime, PositionAhead(6));
        else if (attackTag == "GenericAttackCaller2")
        {
            turningDisabled = false;
            MarkAhead(castTime);
        }
    }

    public override void NotifyAttack(string attackTag)
    {
        if (attackTag == "GenericAttackCaller")
            Leap(smashVfx);
        else if (attackTag == "GenericAttackCaller2")
        {
            var start = Transform.Position + Vector3.UnitY * ThrowHeight;
            var aim = activeTarget!.Transform.Position + Transform.Forward * 2;
            FireAt(
                Splitting(Shot(projectile, speed: 3, sqrTouch: 5, sqrHit: 6, projectileHit), projectileScatter, pieces: 3, Generations),
                start, aim.WithY(start.Y));
        }
    }
}

/// <summary>Leaps, and throws stones when it lands.</summary>
public class EnemyAncientEnt : LeapingTree
{
    public SceneObject? projectile;
    public SceneObject? projectileHit;
    public SceneObject? projectileScatter;

    public override void NotifyAttackStart(float castTime, string attackTag)
    {
        if (attackTag == "GenericAttackCaller")
            PrepareLeap(castTime, PositionAhead(6));
    }

    public override void NotifyAttack(string attackTag)
    {
        if (attackTag == "GenericAttackCaller")
            Leap(smashVfx, () => FireAround(
                Splitting(Shot(projectile, speed: 2.5f, sqrTouch: 4, sqrHit: 5, projectileHit), projectileScatter, pieces: 4, Generations),
                count: 4, arc: 270, distance: 10, offset: 0.75f));
    }
}
