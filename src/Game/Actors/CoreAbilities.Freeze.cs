using System.Collections;

namespace Game;

public partial class CoreAbilities
{
    private const float TurningSpeed = 360;
    private static readonly Color ice = new(0, 1.35f, 7);

    private double freezeEndTime = double.NegativeInfinity;

    /// <summary>Seconds since the last freeze was due to end. Negative before that, and infinite if there was no freeze.</summary>
    public double SecondsSinceThaw => Time.Now - freezeEndTime;

    /// <summary>Freezes the owner. Another freeze can extend the first one, but not shorten it. Bosses are immune.</summary>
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
        SetFrozen(owner, true);
        Run(Thaw());
    }

    // Deactivation stops the routine that thaws the owner. Without this, he would still be frozen when he reappears.
    protected override void Deactivated()
    {
        if (owner.Alive() && owner.isFrozen)
            SetFrozen(owner, false);
    }

    private IEnumerator Thaw()
    {
        while (!Time.IsDue(freezeEndTime, realTime: false))
            yield return null;
        SetFrozen(owner!, false);
        (owner as Enemy)?.RestartWindUp();
    }

    private static void SetFrozen(QVActor actor, bool isFrozen)
    {
        actor.isFrozen = isFrozen;
        actor.HoldBody(nameof(CoreAbilities), isFrozen);
        actor.stats.SetStat(Stat.MovementSpeed, isFrozen ? 0 : actor.GetDefaultMovementSpeed());
        if (actor.animator.animatorComponent.Alive())
            actor.animator.animatorComponent.Speed = isFrozen ? 0 : 1;
        if (actor.rendererComponent.Alive())
            actor.rendererComponent.EdgeLight = isFrozen ? ice : Color.Transparent;
        if (actor is not Enemy enemy)
            return;
        if (enemy.pathfinder.Alive())
            enemy.pathfinder.TurnSpeed = isFrozen ? 0 : TurningSpeed;
        if (!isFrozen)
            return;
        enemy.StopMoving();
        enemy.InterruptAttack();
    }
}
