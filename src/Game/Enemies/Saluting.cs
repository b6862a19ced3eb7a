using System.Numerics;

namespace Game;

/// <summary>Makes an enemy salute once when it sees the hero, before it fights.</summary>
public sealed class Saluting : Component
{
    /// <summary>Distance within which the enemy sees the hero. Greater than the distance from which it would attack.</summary>
    private const float Sight = 19;

    private const string Salute = "Salute";
    private Enemy enemy = null!;
    private double end;

    private bool IsCalm => enemy.state is EnemyState.Idle or EnemyState.Roaming;

    protected override void FirstFrame() => enemy = Object.Get<Enemy>()!;

    protected override void Frame()
    {
        if (ST.Hero is not { } hero || enemy.state == EnemyState.Spawning)
            return;
        if (!IsCalm)
            this.Remove();
        else if (end == 0)
        {
            if (Vector3.Distance(hero.Transform.Position, Transform.Position) < Sight)
                Begin(hero);
        }
        else if (Time.Now >= end)
        {
            enemy.animator.PlayAnim("Idle", isForced: true, isCrossFade: true);
            this.Remove();
        }
    }

    private void Begin(PlayerController hero)
    {
        enemy.StopMoving();
        enemy.SetState(EnemyState.Idle);
        enemy.TurnTo(hero.Transform);
        enemy.animator.PlayAnim(Salute, isForced: true, isCrossFade: true);
        end = Time.Now + enemy.animator.GetAnimationDurationInSeconds(Salute);
    }
}
