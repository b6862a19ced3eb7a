using System.Numerics;

namespace Game;

public class EnemySnakelet : Enemy;

public class EnemySnake : Enemy;

public class EnemySnakeNaga : Enemy
{
    public SceneObject? projectile;
    public SceneObject? projectileHit;
    public ParticleSystem? muzzleFlash;

    public override void NotifyAttackStart(float castTime, string attackTag)
    {
        if (attackTag == "SnakeNagaProjectile")
            MarkAhead(castTime);
    }

    public override void NotifyAttack(string attackTag)
    {
        muzzleFlash.OrNull()?.Play();
        turningDisabled = true;
        if (attackTag == "SnakeNagaProjectile")
            FireAround(Shot(projectile, speed: 2.5f, sqrTouch: 2, sqrHit: 5, projectileHit), count: 3, arc: 30, distance: 15, offset: 0.75f);
    }
}

/// <summary>Smashes the ground and leaves a burning pond there.</summary>
public class EnemySnakeKing : Enemy
{
    private const float SmashDelay = 0.75f;

    public FlamethrowerController firePond = null!;
    public SceneObject? projectile;
    public SceneObject? projectileHit;
    public SceneObject? explosion;
    public ParticleSystem? muzzleFlash;

    /// <summary>Position of the smash.</summary>
    [NotAuthored] public Vector3 cachedPosition;

    public override void NotifyAttackStart(float castTime, string attackTag)
    {
        if (attackTag == "SnakeNagaProjectile")
            MarkAhead(castTime);
        else if (attackTag == "SnakeNagaSmash")
            MarkTarget(castTime, SmashDelay, 3, 6, position => cachedPosition = position);
    }

    public override void NotifyAttack(string attackTag)
    {
        muzzleFlash.OrNull()?.Play();
        turningDisabled = true;
        if (attackTag == "SnakeNagaProjectile")
            FireAround(Shot(projectile, speed: 2.5f, sqrTouch: 2, sqrHit: 5, projectileHit), count: 5, arc: 45, distance: 15, offset: 0.75f);
        else if (attackTag == "SnakeNagaSmash")
            StepAfter(SmashDelay, Smash);
    }

    private void Smash()
    {
        var pond = firePond.Object.Instantiate(cachedPosition).Get<FlamethrowerController>()!;
        Explode(cachedPosition, explosion, 9);
        pond.triggerInterval = 0.4f;
        pond.OnTriggersStay += (other, _) => HurtIfHero(other);
        // Scheduled on the pond, so that it also burns out if the snake has died.
        pond.CallAfter(() => pond.disabled = true, 2);
        pond.Object.Destroy(2.5);
    }
}
