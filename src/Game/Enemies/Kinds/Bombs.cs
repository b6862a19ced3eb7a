using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>Explodes shortly after it has been killed. Damages the hero if he is still close.</summary>
public class EnemyBomb : Enemy
{
    private const float BlastRadiusSqr = 12;
    private const float FuseSeconds = 1.5f;

    /// <summary>Grows until the explosion.</summary>
    public SceneObject? fuse;

    public SceneObject? explosionVfx;
    public string bombExplosionAnimation = "Explode";

    /// <summary>Colors the bomb red at the event "A", and removes the color at any other event.</summary>
    public override void OnAnimationEvent(string eventString)
    {
        base.OnAnimationEvent(eventString);
        if (isDead || !rendererComponent.Alive())
            return;
        bool isRed = eventString == "A";
        ST.AnimateColor(rendererComponent, isRed ? Color.Red : Color.White, 0.1f, isRed ? 0 : 1);
    }

    public override void Die(bool ignoreEvent = false)
    {
        // In crowds, only half of the bombs explode.
        if (performantMode && Rng.Value < 0.5f)
        {
            base.Die(ignoreEvent);
            return;
        }
        if (isDisabled)
            return;
        if (pathfinder.Alive())
            pathfinder.MayMove = false;
        HoldBody(this, true);
        if (rb.Alive())
            rb.DetectsCollisions = false;
        RemoveHpBar();
        StopAllRoutines();
        outOfPlay.Set(this, true);
        if (Object.ActiveInHierarchy)
            Run(BurnDown());
        else
            base.Die(ignoreEvent);
    }

    private IEnumerator BurnDown()
    {
        if (ST.ContentManager.InstantiatePrefabNonAsync("DangerZoneCircle", Transform.Position + Vector3.UnitY * 0.1f) is { } mark)
        {
            mark.Transform.TweenScale(2 * MathF.Sqrt(BlastRadiusSqr), 1.3).From(1.5f).Ease(Ease.Linear);
            WarningMark.SetSeconds(mark, 1.5f);
            mark.Destroy(1.5);
        }
        yield return Wait.Seconds(0.1);
        if (fuse.Alive())
            fuse.Transform.TweenScale(fuse.Transform.LocalScale * 2, FuseSeconds);
        animator.PlayAnim(bombExplosionAnimation, isUnInterruptable: true, isForced: true);
        yield return Wait.Seconds(FuseSeconds);
        ST.AudioManager.PlaySoundFrom("Bomb", Transform.Position);
        var hero = ST.GameplayManager.player;
        if (hero.Alive() && Vector3.DistanceSquared(hero.Transform.Position, Transform.Position) < BlastRadiusSqr)
            hero.TakeDamage(GetDamage());
        if (explosionVfx is not null)
            ST.GameplayManager.SpawnVfx(explosionVfx, head.Position, explosionVfx.Transform.Rotation, 2);
        if (fuse.Alive())
            fuse.Destroy();
        base.Die();
    }
}

public class EnemyFrostBomb : EnemyBomb;
