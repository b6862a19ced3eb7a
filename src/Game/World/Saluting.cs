using System.Numerics;

namespace Game;

/// <summary>An enemy with manners: he salutes when the hero comes in sight, once, and fights only then.</summary>
public sealed class Saluting : Component
{
    /// <summary>Farther than he would attack from.</summary>
    private const float Sight = 19;

    private const string Salute = "Salute";
    private Enemy enemy = null!;
    private double end;

    private bool IsAtEase => enemy.state is EnemyState.Idle or EnemyState.Roaming;

    protected override void Started() => enemy = Object.Get<Enemy>()!;

    protected override void Frame()
    {
        if (ST.Hero is not { } hero || enemy.state == EnemyState.Spawning)
            return;
        if (!IsAtEase)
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
