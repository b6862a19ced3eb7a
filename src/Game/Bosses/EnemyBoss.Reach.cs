using System.Numerics;

namespace Game;

/// <summary>A giant's body is wider than what can be struck: whoever waits beside it for his own blows is told why none comes.</summary>
public partial class EnemyBoss
{
    /// <summary>Seconds for which the hero waits out of reach before he is told, and from then until he is told again.</summary>
    private const float ReachPatience = 1.5f, ReachPause = 6;

    /// <summary>Seconds that he has to come back after he has kept clear of an attack.</summary>
    private const float Breath = 0.5f;

    /// <summary>If he is farther out of reach than this he has other plans, and is told nothing.</summary>
    private const float FewSteps = 4;

    /// <summary>Seconds that it takes to read what he is told.</summary>
    private const float Readable = 1;

    private double restsUntil;
    private float waitedInVain;
    private AnimatedNotification? reachCall;

    /// <summary>Distance or cover may be what saves the hero now.</summary>
    protected virtual bool IsThreatening => IsBusy || skin is { IsKindled: true } || dangerZones.Exists(static mark => mark.Alive())
        || activeObjectsTiedToBoss.Exists(static thing => thing.Alive()) || ST.ProjectileManager.HasProjectilesCastFrom(this);

    private void TellOfReach()
    {
        if (activeTarget is not PlayerController hero || hero.targeter.OrNull() is not { } aim)
            return;
        bool isReached = aim.activeTargets.Count > 0, isSafe = !IsThreatening;
        if (isReached || !isSafe)
            reachCall.OrNull()?.Object.Destroy();
        // Behind a shield it has other work for the hero.
        if (isReached || !CanBeTargeted || !CanTakeDamage)
            waitedInVain = MathF.Min(waitedInVain, 0);
        else if (!isSafe)
            waitedInVain = MathF.Min(waitedInVain, ReachPatience - Breath);
        else if (hero is { CanOperate: true, isSteered: false, isWeaponsHolstered: false }
            && Vector3.Distance(hero.Transform.Position, Transform.Position) - MathF.Sqrt(hitboxRadius * hitboxRadius + aim.targetDistance) is > 0 and < FewSteps)
        {
            waitedInVain += Time.Step;
            if (waitedInVain < ReachPatience || restsUntil - Time.Now is > 0 and < Readable)
                return;
            waitedInVain = ReachPatience - ReachPause;
            reachCall = Warn(ST.Text("boss_out_of_reach"));
        }
    }
}
