namespace Game;

public class EnemyWormling : Enemy;

public class EnemyEarthworm : Enemy;

/// <summary>Attacks with its breath.</summary>
public class EnemyBigWorm : Enemy
{
    public FlamethrowerController breath = null!;

    public override void NotifyAttackStart(float castTime, string attackTag)
    {
        if (attackTag == "Breath")
            MarkAhead(castTime, 9, 2);
        StepAfter(castTime * 0.9f, () => turningDisabled = true);
    }

    public override void NotifyAttack(string attackTag)
    {
        turningDisabled = true;
        if (attackTag == "Breath")
            Breathe(breath, 0.3f);
    }
}

/// <summary>Breathes ahead in three directions, and fires projectiles behind itself.</summary>
public class EnemyWormQueen : Enemy
{
    public SceneObject? projectile;
    public SceneObject? projectileHit;
    public FlamethrowerController breath = null!;

    private static readonly float[] angles = [0, -45, 45];

    public override void NotifyAttackStart(float castTime, string attackTag)
    {
        if (attackTag == "Breath")
            foreach (float angle in angles)
                MarkAhead(castTime, 11.25f, 2.5f, angle: angle);
        StepAfter(castTime * 0.8f, () => turningDisabled = true);
    }

    public override void NotifyAttack(string attackTag)
    {
        turningDisabled = true;
        if (attackTag != "Breath")
            return;
        foreach (float angle in angles)
            Breathe(breath, 0.7f, angle, 1.25f);
        FireAround(Shot(projectile, speed: 3, sqrTouch: 2, sqrHit: 5, projectileHit), count: 5, arc: 180, distance: 15, offset: 0.5f, -Transform.Forward);
    }
}
