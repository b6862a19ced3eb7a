using System.Numerics;

namespace Game;

// The hero may stand close to a giant boss without being able to hit it. If he stays there, a text tells the player to come closer.
public partial class EnemyBoss
{
    /// <summary>How long the hero must be out of range before the text appears, and how long until it can appear again, in seconds.</summary>
    private const float HintDelay = 1.5f, HintPause = 6;

    /// <summary>How long the hero has to return to the boss after an attack before the text appears, in seconds.</summary>
    private const float ReturnSeconds = 0.5f;

    /// <summary>
    /// Maximum distance between the hero and the area from which he can hit the boss. If he is farther away, he is probably avoiding the boss, and no text
    /// appears.
    /// </summary>
    private const float MaxGap = 4;

    /// <summary>Seconds needed to read the text. The text isn't shown if the next attack starts sooner.</summary>
    private const float ReadSeconds = 1;

    private double pauseEnd;
    private float outOfRangeSeconds;
    private AnimatedNotification? rangeHint;

    /// <summary>Whether the hero may currently need distance or cover to survive.</summary>
    protected virtual bool IsThreatening => IsBusy || skin is { IsKindled: true } || dangerZones.Exists(static zone => zone.Alive())
        || activeObjectsTiedToBoss.Exists(static created => created.Alive()) || ST.ProjectileManager.HasProjectilesCastFrom(this);

    private void ShowRangeHint()
    {
        if (activeTarget is not PlayerController hero || hero.targeter.OrNull() is not { } aim)
            return;
        bool isInRange = aim.activeTargets.Count > 0, isSafe = !IsThreatening;
        if (isInRange || !isSafe)
            rangeHint.OrNull()?.Object.Destroy();
        // Start over, because the hero is close enough, or couldn't damage the boss from close up either.
        if (isInRange || !CanBeTargeted || !CanTakeDamage)
            outOfRangeSeconds = MathF.Min(outOfRangeSeconds, 0);
        else if (!isSafe)
            outOfRangeSeconds = MathF.Min(outOfRangeSeconds, HintDelay - ReturnSeconds);
        else if (hero is { CanOperate: true, isSteered: false, isWeaponsHolstered: false }
            && Vector3.Distance(hero.Transform.Position, Transform.Position) - MathF.Sqrt(hitboxRadius * hitboxRadius + aim.targetDistance) is > 0 and < MaxGap)
        {
            outOfRangeSeconds += Time.Step;
            if (outOfRangeSeconds < HintDelay || pauseEnd - Time.Now is > 0 and < ReadSeconds)
                return;
            outOfRangeSeconds = HintDelay - HintPause;
            rangeHint = Warn(ST.Text("boss_out_of_reach"));
        }
    }
}
