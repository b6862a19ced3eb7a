using System.Collections;

namespace Game;

public partial class CoreAbilities
{
    private const float TurningSpeed = 360;
    private static readonly Color ice = new(0, 1.35f, 7);

    private double freezeEndTime = double.NegativeInfinity;

    /// <summary>Below 0 in the ice.</summary>
    public double SecondsSinceThaw => Time.Now - freezeEndTime;

    /// <summary>Holds the owner in ice. A second one may prolong the first, never shorten it. Bosses do not freeze.</summary>
    public void Freeze(float duration)
    {
        if (!Object.ActiveInHierarchy || owner is EnemyBoss)
            return;
        double end = Time.Now + duration;
        if (owner!.isFrozen)
        {
            freezeEndTime = Math.Max(freezeEndTime, end);
            return;
        }
        freezeEndTime = end;
        Hold(owner, true);
        Run(Thaw());
    }

    /// <summary>Whoever is hidden meanwhile comes back without ice: his routines have ended.</summary>
    protected override void Deactivated()
    {
        if (owner.Alive() && owner.isFrozen)
            Hold(owner, false);
    }

    private IEnumerator Thaw()
    {
        while (!Time.IsDue(freezeEndTime, false))
            yield return null;
        Hold(owner!, false);
        (owner as Enemy)?.WindUpAnew();
    }

    private static void Hold(QVActor actor, bool held)
    {
        actor.isFrozen = held;
        actor.HoldBody(nameof(CoreAbilities), held);
        actor.stats.SetStat(Stat.MovementSpeed, held ? 0 : actor.GetDefaultMovementSpeed());
        if (actor.animator.animatorComponent.Alive())
            actor.animator.animatorComponent.Speed = held ? 0 : 1;
        if (actor.rendererComponent.Alive())
            actor.rendererComponent.EdgeLight = held ? ice : Color.Transparent;
        if (actor is not Enemy enemy)
            return;
        if (enemy.pathfinder.Alive())
            enemy.pathfinder.TurnSpeed = held ? 0 : TurningSpeed;
        if (held)
            enemy.StopMoving();
    }
}
