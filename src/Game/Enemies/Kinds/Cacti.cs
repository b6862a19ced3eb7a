namespace Game;

/// <summary>Sends a shockwave ahead, and throws needles in the other directions.</summary>
public class EnemyCactuar : Enemy
{
    public SceneObject? projectile;
    public SceneObject? projectileHit;
    public TouchTriggerer shockwaveTriggerer = null!;

    public override void NotifyAttackStart(float castTime, string attackTag)
    {
        if (attackTag != "Shockwave")
            return;
        MarkAhead(castTime, 15, 5);
        StepAfter(castTime * 0.5f, () => turningDisabled = true);
    }

    public override void NotifyAttack(string attackTag)
    {
        turningDisabled = true;
        if (attackTag != "Shockwave")
            return;
        var wave = shockwaveTriggerer.Object.Instantiate(Transform.Position, Transform.Rotation).Get<TouchTriggerer>()!;
        wave.OnTouchTriggered += actor =>
        {
            if (!this.Alive() || !actor.Object.IsHero())
                return;
            wave.isDisabled = true;
            DealDamage(actor);
        };
        wave.CallAfter(() => wave.isDisabled = true, 0.1f);
        wave.Object.Destroy(2);
        FireAround(Shot(projectile, speed: 2.15f, sqrTouch: 2, sqrHit: 5, projectileHit), count: 3, arc: 270, distance: 15, offset: 0.5f, -Transform.Forward);
    }
}

public class EnemyCacti : Enemy;

public class EnemyCactus : Enemy;

public class EnemyCactoss : Enemy;
